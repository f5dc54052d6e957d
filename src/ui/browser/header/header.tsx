import type { CSSProperties, MouseEventHandler, ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import './header.css';

interface LayoutProps {
    className?: string | undefined;
    style?: CSSProperties | undefined;
    children?: ReactNode;
}

/** A header above a body; takes the space that its parent gives. */
export const VerticalHeaderWithBody = ({ className, ...props }: LayoutProps & { onContextMenu?: MouseEventHandler | undefined }) => (
    <div {...props} className={classNames('vertical-layout', className)} />
);

/** A header beside a body. */
export const HorizontalHeaderWithBody = ({ className, children }: LayoutProps) => (
    <div className={classNames('horizontal-layout', className)}>{children}</div>
);

/** Keeps its natural size. */
export const Header = ({ className, children }: LayoutProps) => <div className={classNames('header', className)}>{children}</div>;

/** A header that is a toolbar too, with its items at the far end. */
export const ToolbarHeader = ({ className, ...props }: LayoutProps) => (
    <div role="toolbar" {...props} className={classNames('header toolbar-header', className)} />
);

interface BodyProps extends LayoutProps {
    tabIndex?: number | undefined;
    onClick?: MouseEventHandler | undefined;
    /** False hides the body. */
    visible?: boolean | undefined;
}

/** Takes the remaining space and scrolls. */
export const Body = ({ className, visible, ...props }: BodyProps) => (
    <div {...props} hidden={visible === false} className={classNames('body', className)} />
);

/** A row of buttons, selectors and groups of them. */
export const Toolbar = ({ className, ...props }: LayoutProps) => <div role="toolbar" {...props} className={classNames('toolbar', className)} />;
