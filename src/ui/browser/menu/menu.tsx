import { createContext, useContext, useEffect, useId, useRef, useState, type KeyboardEvent, type ReactNode, type RefObject } from 'react';
import { flushSync } from 'react-dom';
import { Icon, type IconDescription } from '../icon/icon.tsx';
import { showKeys } from '../keys-and-buttons.ts';
import { Floating } from '../popover/floating.tsx';
import type { Box, Placement } from '../popover/place.ts';
import './menu.css';

interface Surroundings {
    /** Closes the whole menu, submenus included, and puts the focus back where it came from. */
    closeAll: () => void;
    /** The entry that has the focus, itself or through its submenu. */
    active: string | null;
    enter: (entry: string) => void;
}

const MenuContext = createContext<Surroundings>({ closeAll: () => {}, active: null, enter: () => {} });

const itemsOf = (menu: HTMLElement) => [...menu.querySelectorAll<HTMLElement>('[role^=menuitem]')];

function moveFocus(menu: HTMLElement, key: string): boolean {
    const items = itemsOf(menu);
    const at = items.indexOf(document.activeElement as HTMLElement);
    const step = { ArrowDown: at + 1, ArrowUp: at < 0 ? -1 : at - 1, Home: 0, End: -1 }[key];
    if (step !== undefined) {
        items.at(step % Math.max(items.length, 1))?.focus();
        return true;
    }
    if (key.length !== 1 || key === ' ') return false;
    const rotated = [...items.slice(at + 1), ...items.slice(0, at + 1)];
    rotated.find(item => item.textContent!.trim().toLowerCase().startsWith(key.toLowerCase()))?.focus();
    return true;
}

interface MenuProps {
    anchor: () => Box;
    placement?: Placement | undefined;
    /** The menu asks to be closed. */
    onClose: () => void;
    /** The button that opened the menu, which closes it too. */
    toggle?: () => Element | null;
    /** A submenu's way to close the menus above it too. */
    closeAll?: () => void;
    children: ReactNode;
}

/** Closes the menu at a press or a turn of the wheel outside of every menu, and returns the focus at the end. */
function useMenuLife(menu: RefObject<HTMLElement | null>, onClose: () => void, toggle?: () => Element | null) {
    const close = useRef(onClose);
    close.current = onClose;
    useEffect(() => {
        const previous = document.activeElement as HTMLElement | null;
        // Whoever opens a menu with a field types in it at once.
        (menu.current?.querySelector('input') ?? menu.current)?.focus({ preventScroll: true });
        const onPress = (event: Event) => {
            const target = event.target as Element;
            if (!target.closest?.('.menu') && !toggle?.()?.contains(target)) close.current();
        };
        const leave = () => close.current();
        addEventListener('pointerdown', onPress, true);
        // What the menu belongs to scrolls away from it.
        addEventListener('wheel', onPress, { capture: true, passive: true });
        addEventListener('blur', leave);
        return () => {
            removeEventListener('pointerdown', onPress, true);
            removeEventListener('wheel', onPress, true);
            removeEventListener('blur', leave);
            if (document.activeElement === document.body) previous?.focus({ preventScroll: true });
        };
    }, []);
}

/** A menu over the page. Arrow keys, Home, End and first letters move; Escape, Tab and a press outside close it. */
export function Menu({ anchor, placement = 'below-start', onClose, toggle, closeAll = onClose, children }: MenuProps) {
    const menu = useRef<HTMLDivElement>(null);
    const [active, enter] = useState<string | null>(null);
    useMenuLife(menu, onClose, toggle);
    const onKeyDown = (event: KeyboardEvent) => {
        const leaves = event.key === 'Escape' || event.key === 'Tab' || (event.key === 'ArrowLeft' && closeAll !== onClose);
        if (leaves) onClose();
        else if (!moveFocus(menu.current!, event.key)) return;
        event.preventDefault();
        event.stopPropagation();
    };
    return (
        <Floating anchor={anchor} placement={placement} gap={placement === 'beside' ? 0 : 2}>
            <div ref={menu} role="menu" tabIndex={-1} className="menu" onKeyDown={onKeyDown} onContextMenu={event => event.preventDefault()}>
                <MenuContext value={{ closeAll, active, enter }}>{children}</MenuContext>
            </div>
        </Floating>
    );
}

export interface MenuItemProps {
    text: ReactNode;
    title?: string | undefined;
    icon?: IconDescription | undefined;
    /** Such as "CmdOrCtrl+S". Shown at the right; the key itself is handled elsewhere. */
    shortcut?: string | undefined;
    /** Given: the entry is a check mark that is on or off. */
    checked?: boolean | undefined;
    /** Others are wanted too: the menu is closed by the user. */
    staysOpen?: boolean | undefined;
    disabled?: boolean | undefined;
    onClick?: (() => void) | undefined;
    /** The entries of a submenu. */
    children?: ReactNode;
}

export function MenuItem({ text, title, icon, shortcut, checked, staysOpen, disabled, onClick, children }: MenuItemProps) {
    const { closeAll, active, enter } = useContext(MenuContext);
    const [opened, setOpened] = useState(false);
    const item = useRef<HTMLDivElement>(null);
    const id = useId();
    const open = opened && active === id;
    const choose = () => {
        if (disabled) return;
        if (children) return setOpened(true);
        // The focus is back in its old place before the action looks at it.
        if (!staysOpen) flushSync(closeAll);
        onClick?.();
    };
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key !== 'Enter' && event.key !== ' ' && !(event.key === 'ArrowRight' && children)) return;
        event.preventDefault();
        event.stopPropagation();
        choose();
    };
    const onPointerMove = () => {
        if (!open) item.current!.focus({ preventScroll: true });
        if (children && !disabled) setOpened(true);
    };
    const mark = checked ? 'material:check' : icon;
    return (
        <>
            <div
                ref={item}
                role={checked === undefined ? 'menuitem' : 'menuitemcheckbox'}
                aria-checked={checked}
                aria-disabled={disabled || undefined}
                aria-haspopup={children ? 'menu' : undefined}
                aria-expanded={children ? open : undefined}
                tabIndex={-1}
                title={title}
                className="menu-item"
                onFocus={() => enter(id)}
                onPointerMove={onPointerMove}
                onClick={choose}
                onKeyDown={onKeyDown}
            >
                <span className="menu-item-mark">{mark && <Icon icon={mark} size={16} />}</span>
                <span className="menu-item-text">{text}</span>
                {shortcut && <span className="menu-item-shortcut">{showKeys(shortcut)}</span>}
                {children && <Icon icon="material:chevron_right" size={16} />}
            </div>
            {open && (
                <Menu anchor={() => item.current!.getBoundingClientRect()} placement="beside" onClose={() => setOpened(false)} closeAll={closeAll}>
                    {children}
                </Menu>
            )}
        </>
    );
}

export const MenuSeparator = () => <div role="separator" className="menu-separator" />;
