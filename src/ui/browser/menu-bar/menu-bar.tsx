import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState, type KeyboardEvent, type PointerEvent, type ReactNode } from 'react';
import type { MenuEntry, MenuItem as MenuItemModel, MenuModel } from '../../../platform/common/windows/menu.ts';
import { formatKeys } from '../../../platform/common/windows/menu-keys.ts';
import { classNames } from '../class-names.ts';
import { Menu, MenuItem, MenuSeparator } from '../menu/menu.tsx';
import { isTextField, isTextSelected } from './edit-text.ts';
import './menu-bar.css';

export interface MenuBarProps {
    menus: MenuModel;
    isMac: boolean;
    /** False for an item that would do nothing now; read as observable state. */
    isAvailable: (item: MenuItemModel) => boolean;
    onChoose: (item: MenuItemModel) => void;
}

/**
 * The application's menu. A press opens a menu and the pointer then moves between them. Alt or F10 go to the bar, Alt with
 * a menu's first letter opens it, and the arrow keys move on from there. Escape gives the focus back.
 */
export const MenuBar = observer(function MenuBar({ menus, isMac, isAvailable, onChoose }: MenuBarProps) {
    const bar = useRef<HTMLDivElement>(null);
    const [open, setOpen] = useState<number>();
    const [showsLetters, setShowsLetters] = useState(false);
    const focus = useFocusReturn(bar);
    const titles = () => [...bar.current!.querySelectorAll<HTMLElement>('.menu-bar-title')];

    const enter = (index: number) => {
        focus.keep();
        titles()[index]?.focus();
        setShowsLetters(true);
    };
    const leave = () => {
        setOpen(undefined);
        setShowsLetters(false);
        focus.giveBack();
    };
    const step = (from: number, by: number) => (from + by + menus.length) % menus.length;

    useBarKeys({
        isFree: () => bar.current!.closest('[inert]') === null,
        isEntered: () => open !== undefined || bar.current!.contains(document.activeElement),
        enter: () => enter(0),
        leave,
        openByLetter: letter => {
            const index = menus.findIndex(({ label }) => label[0]!.toLowerCase() === letter);
            if (index < 0) return false;
            enter(index);
            setOpen(index);
            return true;
        },
        stepMenu: by => open !== undefined && setOpen(step(open, by))
    });

    const onKeyDown = (event: KeyboardEvent, index: number) => {
        const move = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
        if (move) titles()[step(index, move)]?.focus();
        else if (['ArrowDown', 'Enter', ' '].includes(event.key)) setOpen(index);
        else if (event.key === 'Escape' || event.key === 'Tab') leave();
        else return;
        event.preventDefault();
        event.stopPropagation();
    };
    /** The press that opened a menu closes it when it comes again. By then the open menu has closed itself. */
    const closedByPress = useRef<number>(undefined);
    const close = () => {
        closedByPress.current = open;
        setTimeout(() => (closedByPress.current = undefined));
        setOpen(undefined);
    };
    const press = (event: PointerEvent, index: number) => {
        if (event.button !== 0) return;
        // The text field that is being edited keeps its focus.
        event.preventDefault();
        focus.keep();
        if (closedByPress.current !== index) setOpen(index);
    };

    const isEnabled = (item: MenuItemModel) => {
        const isForText = item.edit && (isTextField(focus.previous()) || (item.edit === 'Copy' && isTextSelected()));
        return item.submenu ? item.submenu.length > 0 : isForText || (!item.isDisabled && isAvailable(item));
    };
    const choose = (item: MenuItemModel) => {
        leave();
        onChoose(item);
    };
    const renderEntries = (entries: readonly MenuEntry[]): ReactNode =>
        entries.map((entry, index) => {
            if (entry === 'separator') return <MenuSeparator key={index} />;
            const { label, keys, submenu } = entry;
            return (
                <MenuItem key={index} text={label} shortcut={keys && formatKeys(keys, isMac)} disabled={!isEnabled(entry)} onClick={() => choose(entry)}>
                    {submenu && submenu.length > 0 && renderEntries(submenu)}
                </MenuItem>
            );
        });

    return (
        <div ref={bar} role="menubar" className={classNames('menu-bar', showsLetters && 'menu-bar-letters')}>
            {menus.map(({ label, entries }, index) => (
                <button
                    key={label}
                    type="button"
                    role="menuitem"
                    aria-haspopup="menu"
                    aria-expanded={open === index}
                    tabIndex={-1}
                    className="menu-bar-title"
                    onPointerDown={event => press(event, index)}
                    onPointerEnter={() => open !== undefined && setOpen(index)}
                    onKeyDown={event => onKeyDown(event, index)}
                >
                    <span className="menu-bar-letter">{label[0]}</span>
                    {label.slice(1)}
                </button>
            ))}
            {open !== undefined && (
                <Menu key={open} anchor={() => titles()[open]!.getBoundingClientRect()} onClose={close}>
                    {renderEntries(menus[open]!.entries)}
                </Menu>
            )}
        </div>
    );
});

/** Remembers what had the focus before the bar took it. */
function useFocusReturn(bar: { current: HTMLElement | null }) {
    const element = useRef<HTMLElement>(null);
    return {
        keep: () => {
            const active = document.activeElement as HTMLElement | null;
            if (active && !bar.current!.contains(active) && !active.closest('.menu')) element.current = active;
        },
        previous: () => element.current,
        giveBack: () => {
            const active = document.activeElement as HTMLElement | null;
            if (!element.current?.isConnected || element.current === document.body) active?.blur();
            else if (active !== element.current) element.current.focus({ preventScroll: true });
        }
    };
}

interface BarKeys {
    isFree: () => boolean;
    isEntered: () => boolean;
    enter: () => void;
    leave: () => void;
    openByLetter: (letter: string) => boolean;
    stepMenu: (by: number) => void;
}

/** The keys that reach the bar from anywhere in the window. */
function useBarKeys(keys: BarKeys) {
    const current = useRef(keys);
    current.current = keys;
    useEffect(() => {
        let isAltAlone = false;
        const down = (event: globalThis.KeyboardEvent) => {
            const { key, altKey, ctrlKey, metaKey, shiftKey } = event;
            const hasOther = ctrlKey || metaKey || shiftKey;
            isAltAlone = key === 'Alt' && !hasOther && !event.repeat;
            if (!current.current.isFree() || hasOther) return;
            const isTaken = key === 'F10' ? toggle() : altKey && key.length === 1 ? current.current.openByLetter(key.toLowerCase()) : moveBetweenMenus(key);
            if (!isTaken) return;
            event.preventDefault();
            event.stopImmediatePropagation();
        };
        const up = (event: globalThis.KeyboardEvent) => {
            if (event.key !== 'Alt' || !isAltAlone || !current.current.isFree()) return;
            event.preventDefault();
            toggle();
        };
        const toggle = () => {
            if (current.current.isEntered()) current.current.leave();
            else current.current.enter();
            return true;
        };
        /** Inside a submenu, and on an item that has one, the arrow keys are the menu's own. */
        const moveBetweenMenus = (key: string) => {
            const by = { ArrowRight: 1, ArrowLeft: -1 }[key];
            const menus = document.querySelectorAll('.menu');
            if (!by || menus.length === 0 || !current.current.isEntered()) return false;
            const isInSubmenu = menus.length > 1;
            if (by > 0 ? document.activeElement?.getAttribute('aria-haspopup') : isInSubmenu) return false;
            current.current.stepMenu(by);
            return true;
        };
        const cancel = () => (isAltAlone = false);
        addEventListener('keydown', down, true);
        addEventListener('keyup', up, true);
        addEventListener('pointerdown', cancel, true);
        // Alt may have been pressed to change to another window.
        addEventListener('blur', cancel);
        return () => {
            removeEventListener('keydown', down, true);
            removeEventListener('keyup', up, true);
            removeEventListener('pointerdown', cancel, true);
            removeEventListener('blur', cancel);
        };
    }, []);
}
