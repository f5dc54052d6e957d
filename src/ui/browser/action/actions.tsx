import type { CSSProperties, MouseEvent, ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import { Icon, type IconDescription } from '../icon/icon.tsx';
import { showKeys } from '../keys-and-buttons.ts';
import { Loader } from '../loader/loader.tsx';
import { buttonClass } from './button.tsx';
import './action.css';

export interface ActionProps {
    /** Tooltip, and the name that assistive technology reads on an action without text. */
    title: string;
    enabled?: boolean | undefined;
    selected?: boolean | undefined;
    /** What does the same, as menus write it, such as "CmdOrCtrl+S". The tooltip tells it. */
    keys?: string | undefined;
    onClick?: ((event: MouseEvent<HTMLButtonElement>) => void) | undefined;
    className?: string | undefined;
    style?: CSSProperties | undefined;
    /** -1 where keys reach the same another way: Tab passes it by. */
    tabIndex?: -1 | undefined;
}

/** Among the rows of a table, keys go on from the row. */
function leave(button: HTMLElement): void {
    const table = button.closest<HTMLElement>('table[tabindex]');
    if (table) table.focus({ preventScroll: true });
    else button.blur();
}

/** The button of every action. The click is the action's own: a row or panel around it does not see it. */
function ActionButton({ title, keys, enabled, selected, onClick, className, style, tabIndex, children }: ActionProps & { children: ReactNode }) {
    const click = (event: MouseEvent<HTMLButtonElement>) => {
        // After a press with the pointer, Enter and Space go elsewhere; whoever came by keyboard stays in place.
        if (event.detail > 0) leave(event.currentTarget);
        if (!onClick) return;
        event.preventDefault();
        event.stopPropagation();
        onClick(event);
    };
    return (
        <button
            type="button"
            title={keys ? `${title} (${showKeys(keys)})` : title}
            aria-label={keys && title}
            aria-pressed={selected === true || undefined}
            disabled={enabled === false}
            className={className}
            style={style}
            tabIndex={tabIndex}
            onClick={click}
        >
            {children}
        </button>
    );
}

export interface IconActionProps extends ActionProps {
    icon: IconDescription;
    iconSize?: number | undefined;
    color?: string | undefined;
    overlayText?: string | undefined;
    attention?: boolean | undefined;
}

/** An icon alone. */
export function IconAction({ icon, iconSize = 20, color, overlayText, attention, className, style, ...action }: IconActionProps) {
    const colored = color && action.enabled !== false ? { color, ...style } : style;
    return (
        <ActionButton {...action} className={classNames('action', className)} style={colored}>
            <Icon icon={icon} size={iconSize} overlayText={overlayText} attention={attention} />
        </ActionButton>
    );
}

export interface TextActionProps extends ActionProps {
    text: string;
    icon?: IconDescription | undefined;
    iconSize?: number | undefined;
}

/** A link-coloured text with an optional icon. */
export function TextAction({ text, icon, iconSize = 18, className, ...action }: TextActionProps) {
    return (
        <ActionButton {...action} className={classNames('action action-text', className)}>
            {icon && <Icon icon={icon} size={iconSize} />}
            {icon && ' '}
            {text}
        </ActionButton>
    );
}

export interface ButtonActionProps extends ActionProps {
    text: ReactNode;
    icon?: IconDescription | undefined;
    iconSize?: number | undefined;
    iconStyle?: CSSProperties | undefined;
    attention?: boolean | undefined;
    /** Shows a spinner after the text. */
    loader?: boolean | undefined;
}

/** A regular button with an optional icon. */
export function ButtonAction({ text, icon, iconSize = 18, iconStyle, attention, loader, className, ...action }: ButtonActionProps) {
    return (
        <ActionButton {...action} className={buttonClass(undefined, undefined, className)}>
            {icon && <Icon icon={icon} size={iconSize} style={iconStyle} attention={attention} />}
            <span className="button-text">{text}</span>
            {loader && <Loader size={20} />}
        </ActionButton>
    );
}
