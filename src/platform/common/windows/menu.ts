import type { WindowCommand, WindowCommandName, WindowCommands } from './window-commands.ts';

/** What the main process itself carries out. */
export const APPLICATION_COMMANDS = [
    'new-window',
    'close-window',
    'quit',
    'undo-transaction',
    'redo-transaction',
    'toggle-full-screen',
    'toggle-developer-tools',
    'zoom-in',
    'zoom-out',
    'reset-zoom',
    'minimize',
    'hide',
    'hide-others',
    'show-all'
] as const;

export type ApplicationCommand = (typeof APPLICATION_COMMANDS)[number];

/** What a text field does with an entry of the "Edit" menu while it has the focus. */
export type EditRole = 'Undo' | 'Redo' | 'Cut' | 'Copy' | 'Paste' | 'Delete' | 'SelectAll';

export interface MenuItem {
    label: string;
    /** Such as "CmdOrCtrl+Shift+N". */
    keys?: string;
    /** The keys work but are not reserved: a view may use them for itself. */
    areKeysFree?: boolean;
    isDisabled?: boolean;
    /** Carried out by the window's page (`window`) or by the main process (`application`). */
    action?: WindowCommand | { application: ApplicationCommand };
    edit?: EditRole;
    submenu?: MenuEntry[];
}

export type MenuEntry = MenuItem | 'separator';

/** The menus of the bar, from the left. */
export type MenuModel = { label: string; entries: MenuEntry[] }[];

export const toWindow = <Name extends WindowCommandName>(window: Name, ...args: WindowCommands[Name]): MenuItem['action'] =>
    args.length ? ({ window, args } as WindowCommand) : { window };

export const toApplication = (application: ApplicationCommand): MenuItem['action'] => ({ application });
