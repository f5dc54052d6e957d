import { defineMirror } from '../messages/contract.ts';
import type { MenuModel } from './menu.ts';

export interface MenuState {
    /** The menu of each open window, by the window's id. */
    byWindow: Record<string, MenuModel>;
    /** The menu's key combinations ("Ctrl+N"), which shortcuts of the user can't have. */
    reservedKeybindings: string[];
}

export const menuMirror = defineMirror<MenuState>('menu', { byWindow: {}, reservedKeybindings: [] });
