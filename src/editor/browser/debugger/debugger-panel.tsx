import type { ReactNode } from 'react';
import './debugger-panel.css';

/** A panel of the debugger: a line of controls over what it shows. */
export function DebuggerPanel({ title, controls, children }: { title?: ReactNode; controls: ReactNode; children: ReactNode }) {
    return (
        <div className="debugger-panel">
            <header>
                {title !== undefined && <span className="debugger-panel-title">{title}</span>}
                {controls}
            </header>
            <div className="debugger-panel-body">{children}</div>
        </div>
    );
}
