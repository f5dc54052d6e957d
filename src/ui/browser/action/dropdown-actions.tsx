/*
 * Buttons that open a menu below one shared toggle. The button variant and the icon variant build
 * just their content and class, and hand the rest to MenuToggle, which holds the open state and
 * draws the menu while it is open. The children given to either variant travel on unchanged and
 * become the entries of that menu. The menu asks for its closing through onClose, and the toggle
 * then takes it away.
 */
import { useRef, useState, type MouseEvent, type ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import { Icon, type IconDescription } from '../icon/icon.tsx';
import { Menu, MenuItem } from '../menu/menu.tsx';
import type { Placement } from '../popover/place.ts';
import type { ActionProps } from './actions.tsx';
import { buttonClass } from './button.tsx';
import './action.css';

/**
 * Content is what the button itself shows; children are what the menu shows.
 */
interface ToggleProps extends ActionProps {
    content: ReactNode;
    placement?: Placement;
    children: ReactNode;
}

/** A button that opens and closes a menu of its children; arrow down opens it too. */
export function MenuToggle({ content, placement, children, title, enabled, selected, onClick, className, style }: ToggleProps) {
    // The menu exists only while this is true, so its entries are mounted anew at each opening.
    const [open, setOpen] = useState(false);
    // Read through functions when the menu asks, so it gets the button's place at that moment and
    // not the one at the time of drawing.
    const button = useRef<HTMLButtonElement>(null);
    const click = (event: MouseEvent<HTMLButtonElement>) => {
        // Keeps a row or panel around the button from taking the click as its own.
        event.stopPropagation();
        // The caller's handler runs first, while the menu is still in its old state, and cannot
        // prevent the toggling.
        onClick?.(event);
        setOpen(!open);
    };
    return (
        <>
            <button
                ref={button}
                type="button"
                title={title}
                aria-haspopup="menu"
                aria-expanded={open}
                aria-pressed={selected === true || undefined}
                disabled={enabled === false}
                className={className}
                style={style}
                onClick={click}
                onKeyDown={event => {
                    // Other keys keep their usual effect: Enter and Space reach the click handler
                    // as on any button.
                    if (event.key !== 'ArrowDown') return;
                    // Otherwise the arrow would scroll what lies around the button as well.
                    event.preventDefault();
                    // Sets and does not toggle, so a second arrow down leaves an open menu open.
                    setOpen(true);
                }}
            >
                {content}
            </button>
            {open && (
                <Menu anchor={() => button.current!.getBoundingClientRect()} toggle={() => button.current} placement={placement} onClose={() => setOpen(false)}>
                    {children}
                </Menu>
            )}
        </>
    );
}

export interface DropdownButtonActionProps extends ActionProps {
    text: string;
    icon?: IconDescription | undefined;
    iconSize?: number | undefined;
    children: ReactNode;
}

export function DropdownButtonAction({ text, icon, iconSize = 18, className, ...toggle }: DropdownButtonActionProps) {
    const content = (
        <>
            {icon && <Icon icon={icon} size={iconSize} style={{ marginRight: 10 }} />}
            <span className="button-text">{text}</span>
            <Icon icon="material:expand_more" size={16} style={{ marginLeft: 4, marginRight: -4 }} />
        </>
    );
    // Without a colour or size, this has the look of a plain button, the same as ButtonAction.
    return <MenuToggle {...toggle} className={buttonClass(undefined, undefined, className)} content={content} />;
}

export interface DropdownIconActionProps extends ActionProps {
    icon: IconDescription;
    iconSize?: number | undefined;
    /** Tells by an arrow that there is more than one thing to do. */
    hasArrow?: boolean | undefined;
    children: ReactNode;
}

export function DropdownIconAction({ icon, iconSize = 20, hasArrow, className, ...toggle }: DropdownIconActionProps) {
    const content = (
        <>
            <Icon icon={icon} size={iconSize} />
            {hasArrow && <Icon icon="material:arrow_drop_down" size={14} />}
        </>
    );
    // Takes the class of IconAction, so that both can stand in one row.
    return <MenuToggle {...toggle} className={classNames('action', className)} content={content} />;
}

export interface DropdownItemProps {
    text: string;
    title?: string | undefined;
    onClick?: (() => void) | undefined;
    disabled?: boolean | undefined;
}

/** One entry of a dropdown action's menu. */
export const DropdownItem = (props: DropdownItemProps) => <MenuItem {...props} />;
