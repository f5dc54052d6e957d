/*
 * Draws a row of menu titles with at most one open menu, and turns presses and keys into a chosen
 * item. The index in `open` decides which menu is mounted; the titles, the window-wide keys from
 * `useBarKeys` and the menu's own closing all change it. Entering by key or press first records
 * the focused element through `useFocusReturn`, because both the state of the editing items and
 * the return of the focus depend on it. A choice leaves the bar first and is then handed to
 * `onChoose`.
 */
import { observer } from 'mobx-react-lite';
import { useRef, useState, type KeyboardEvent, type PointerEvent, type ReactNode } from 'react';
import type { MenuEntry, MenuItem as MenuItemModel, MenuModel } from '../../../platform/common/windows/menu.ts';
import { classNames } from '../class-names.ts';
import { Menu, MenuItem, MenuSeparator } from '../menu/menu.tsx';
import { isTextField } from '../text-field.ts';
import { isTextSelected } from './edit-text.ts';
import { useBarKeys } from './use-bar-keys.ts';
import { useFocusReturn } from './use-focus-return.ts';
import './menu-bar.css';

export interface MenuBarProps {
    menus: MenuModel;
    /** False for an item that would do nothing now; read as observable state. */
    isAvailable: (item: MenuItemModel) => boolean;
    onChoose: (item: MenuItemModel) => void;
}

/**
 * The application's menu. A press opens a menu and the pointer then moves between them. Alt or F10 go to the bar, Alt with
 * a menu's first letter opens it, and the arrow keys move on from there. Escape gives the focus back.
 */
export const MenuBar = observer(function MenuBar({ menus, isAvailable, onChoose }: MenuBarProps) {
    const bar = useRef<HTMLDivElement>(null);
    // Index into `menus`, undefined while none is open. The first menu is 0, so test against
    // undefined, not for truth.
    const [open, setOpen] = useState<number>();
    const [showsLetters, setShowsLetters] = useState(false);
    const focus = useFocusReturn(bar);
    const titleOf = (index: number) => bar.current!.querySelectorAll<HTMLElement>('.menu-bar-title')[index];

    // The focus must be recorded before the title takes it: `keep` ignores elements inside the
    // bar, so afterwards the old place would be lost.
    const enter = (index: number) => {
        focus.keep();
        titleOf(index)?.focus();
        setShowsLetters(true);
    };
    const leave = () => {
        setOpen(undefined);
        setShowsLetters(false);
        focus.giveBack();
    };
    // Wraps at both ends; adding the length keeps the sum from going negative. With three menus, a
    // step of -1 from 0 gives (0 - 1 + 3) % 3 = 2.
    const step = (from: number, by: number) => (from + by + menus.length) % menus.length;

    useBarKeys({
        isFree: () => bar.current!.closest('[inert]') === null,
        // Both tests are needed: a title can have the focus with no menu open, and the focus can
        // be in an open menu instead of on a title.
        isEntered: () => open !== undefined || bar.current!.contains(document.activeElement),
        enter: () => enter(0),
        leave,
        openByLetter: letter => {
            // The first match wins, so of two labels with the same first letter only the earlier
            // opens this way. Labels must not be empty.
            const index = menus.findIndex(({ label }) => label[0]!.toLowerCase() === letter);
            // False tells `useBarKeys` that the key was not used, so it goes on to other
            // listeners.
            if (index < 0) return false;
            enter(index);
            setOpen(index);
            return true;
        },
        stepMenu: by => open !== undefined && setOpen(step(open, by))
    });

    const onKeyDown = (event: KeyboardEvent, index: number) => {
        // Any other key gives undefined here and falls through to the tests below. The arrows only
        // move the focus between titles; they open nothing.
        const move = { ArrowRight: 1, ArrowLeft: -1 }[event.key];
        if (move) titleOf(step(index, move))?.focus();
        else if (['ArrowDown', 'Enter', ' '].includes(event.key)) setOpen(index);
        else if (event.key === 'Escape' || event.key === 'Tab') leave();
        else return;
        // Only handled keys get this far. They stop here so that key listeners further out don't
        // act on them a second time.
        event.preventDefault();
        event.stopPropagation();
    };
    const press = (event: PointerEvent, index: number) => {
        if (event.button !== 0) return;
        // The text field that is being edited keeps its focus.
        event.preventDefault();
        // The menu takes the focus when it mounts, so the old place is recorded before `open`
        // changes.
        focus.keep();
        // A second press on the same title closes its menu. The menu gets that title as `toggle`,
        // so its own listener for outside presses leaves this press alone.
        setOpen(open === index ? undefined : index);
    };

    const isEnabled = (item: MenuItemModel) => {
        // The focus is in the menu by now, so the remembered element is asked, not the active one.
        // A text field enables every editing item, even one marked as disabled; selected text
        // outside a field enables only Copy.
        const isForText = item.edit && (isTextField(focus.previous()) || (item.edit === 'Copy' && isTextSelected()));
        return item.submenu ? item.submenu.length > 0 : isForText || (!item.isDisabled && isAvailable(item));
    };
    const choose = (item: MenuItemModel) => {
        // Leaving comes first so that the action finds the focus back in its old place.
        leave();
        onChoose(item);
    };

    return (
        <div ref={bar} role="menubar" className={classNames('menu-bar', showsLetters && 'menu-bar-letters')}>
            {menus.map(({ label }, index) => (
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
                <Menu key={open} anchor={() => titleOf(open)!.getBoundingClientRect()} toggle={() => titleOf(open)!} onClose={() => setOpen(undefined)}>
                    {renderEntries(menus[open]!.entries, { isEnabled, choose })}
                </Menu>
            )}
        </div>
    );
});

interface EntryActions {
    isEnabled: (item: MenuItemModel) => boolean;
    choose: (item: MenuItemModel) => void;
}

/** A part of the bar's own drawing, which follows what `isEnabled` reads. */
function renderEntries(entries: readonly MenuEntry[], actions: EntryActions): ReactNode {
    const { isEnabled, choose } = actions;
    return entries.map((entry, index) => {
        // Entries carry no id, so their position is the key.
        if (entry === 'separator') return <MenuSeparator key={index} />;
        const { label, keys, submenu, action } = entry;
        const isPath = action && 'window' in action && action.window === 'open-recent';
        // An empty submenu passes no children, which makes a plain entry that `isEnabled` has
        // disabled. With children, `MenuItem` opens the submenu and doesn't call `onClick`.
        return (
            <MenuItem key={index} text={isPath ? <PathText path={label} /> : label} shortcut={keys} disabled={!isEnabled(entry)} onClick={() => choose(entry)}>
                {submenu && submenu.length > 0 && renderEntries(submenu, actions)}
            </MenuItem>
        );
    });
}

/** The end of a path tells files apart: one that is too long is cut at its beginning. */
const PathText = ({ path }: { path: string }) => (
    <span className="menu-bar-path">
        <bdi dir="ltr">{path}</bdi>
    </span>
);
