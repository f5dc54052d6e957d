import type { CSSProperties, ReactNode } from 'react';
import './panel.css';

interface PanelProps {
    /** A text, or a view that stands in its place. */
    title: ReactNode;
    buttons?: ReactNode;
    style?: CSSProperties | undefined;
    tabIndex?: number | undefined;
    onFocus?: (() => void) | undefined;
    children: ReactNode;
}

/** A head with a title and buttons, and the body below it. It fills its tab. */
export const Panel = ({ title, buttons, children, ...container }: PanelProps) => (
    <div className="panel" {...container}>
        <header className="panel-head">
            {typeof title === 'string' ? <strong title={title}>{title}</strong> : title}
            <div className="panel-buttons">{buttons}</div>
        </header>
        {children}
    </div>
);
