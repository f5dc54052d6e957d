import type { MouseEvent, ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import type { MenuEntry } from '../../common/menu-entry.ts';
import type { IconDescription } from '../icon/icon.tsx';
import { Menu, MenuItem, MenuSeparator } from './menu.tsx';

export type ContextMenuEntry = MenuEntry<IconDescription>;

const render = (entries: readonly ContextMenuEntry[]): ReactNode =>
    entries.map((entry, index) => {
        if (entry === 'separator') return <MenuSeparator key={index} />;
        const { submenu, ...item } = entry;
        return (
            <MenuItem key={index} {...item}>
                {submenu && render(submenu)}
            </MenuItem>
        );
    });

type MenuEvent = MouseEvent | globalThis.MouseEvent;

/** Whether a menu was asked for by a key. The browser then names a place in the middle of what has the focus. */
export const isFromKeyboard = (event: MenuEvent): boolean => event.button < 0 || (event.clientX === 0 && event.clientY === 0);

/** What a key refers to: the row that is chosen in what has the focus, or that itself. */
function activeElement({ target }: MenuEvent): Element {
    const id = (target as Element).getAttribute('aria-activedescendant');
    return (id && document.getElementById(id)) || (target as Element);
}

/**
 * Opens a menu at the pointer, or at the chosen row when the event came from the keyboard. Takes the event from its
 * default handling. Without entries no menu opens.
 */
export function showContextMenu(event: MenuEvent, entries: readonly ContextMenuEntry[]): void {
    event.preventDefault();
    event.stopPropagation();
    if (entries.length === 0) return;
    const { clientX: x, clientY: y } = event;
    const anchor = isFromKeyboard(event) ? activeElement(event).getBoundingClientRect() : { left: x, top: y, right: x, bottom: y };
    const root = createRoot(document.createElement('div'));
    const close = () => root.render(null);
    root.render(
        <Menu anchor={() => anchor} onClose={close}>
            {render(entries)}
        </Menu>
    );
}
