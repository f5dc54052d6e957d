import type { MouseEvent, ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import type { IconDescription } from '../icon/icon.tsx';
import { Menu, MenuItem, MenuSeparator } from './menu.tsx';

/** One entry of a context menu; 'separator' is a line. */
export type ContextMenuEntry =
    | 'separator'
    | {
          text: string;
          icon?: IconDescription | undefined;
          shortcut?: string | undefined;
          checked?: boolean | undefined;
          disabled?: boolean | undefined;
          onClick?: (() => void) | undefined;
          submenu?: readonly ContextMenuEntry[] | undefined;
      };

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

/**
 * Opens a menu at the pointer, or under the target when the event came from the keyboard. Takes the event from its
 * default handling. Without entries no menu opens.
 */
export function showContextMenu(event: MouseEvent | globalThis.MouseEvent, entries: readonly ContextMenuEntry[]): void {
    event.preventDefault();
    event.stopPropagation();
    if (entries.length === 0) return;
    const { clientX: x, clientY: y } = event;
    const target = event.target as Element;
    const anchor = x || y ? { left: x, top: y, right: x, bottom: y } : target.getBoundingClientRect();
    const root = createRoot(document.createElement('div'));
    const close = () => root.render(null);
    root.render(
        <Menu anchor={() => anchor} onClose={close}>
            {render(entries)}
        </Menu>
    );
}
