/*
 * Builds the whole menu of one window as plain data from a context, without keeping or changing
 * anything between calls. One function for each menu puts together its entries, leaving out those
 * that don't fit the active tab, the system or the number of windows. An entry carries its action
 * only as a description: a command for the window's page or one for the main process. When
 * something in the context changes, the menu has to be built anew.
 */
import { type EditRole, type MenuEntry, type MenuItem, type MenuModel, toApplication, toWindow } from './menu.ts';
import type { WindowCommandName } from './window-commands.ts';
import { INITIAL_CONTENT_STATE, type WindowContentState } from './windows-service.ts';

/** All that the menu of one window depends on. */
export interface MenuContext {
    /**
     * Decides which menus there are and some of the keys. Other keys stay as "CmdOrCtrl" in the
     * model and are resolved when they are matched or shown.
     */
    isMac: boolean;
    isDev: boolean;
    /** "project", "run-project", "instrument", or the id of another tab. */
    activeTabType?: string | undefined;
    /**
     * Without it, undo and redo go to the database and the entries for debug info to save and for
     * extensions are left out.
     */
    state?: WindowContentState;
    /** Whether more windows than this one are open. */
    hasOtherWindows: boolean;
    /**
     * Shown in the given order. The path is both the label and the argument of the command.
     */
    recentFiles: readonly string[];
    /**
     * Changes only the label of the theme entry; its command is the same either way.
     */
    isDarkTheme: boolean;
    showComponentsPalette: boolean;
    /** Changes of the database that can be undone and redone. */
    transactions: { canUndo: boolean; canRedo: boolean };
}

/**
 * A Mac gets no "Help" menu: "About Brivon" stands in its application menu instead, and
 * "Documentation" with F1 isn't offered there, even with `isDev`.
 */
export function buildMenu(context: MenuContext): MenuModel {
    const menus: MenuModel = [
        { label: 'File', entries: fileMenu(context) },
        { label: 'Edit', entries: editMenu(context) },
        { label: 'View', entries: viewMenu(context) }
    ];
    return context.isMac
        ? [{ label: 'Brivon', entries: applicationMenu }, ...menus, { label: 'Window', entries: windowMenu }]
        : [...menus, { label: 'Help', entries: helpMenu(context) }];
}

/**
 * Gives entries to spread into a list, or none. The arguments are evaluated even when the
 * condition is false, so whatever builds them must cope with any context, such as one without a
 * state.
 */
const when = (condition: boolean, ...entries: MenuEntry[]): MenuEntry[] => (condition ? entries : []);

/**
 * Built once and shared by all menus made for a Mac, as is the window menu below, so whoever
 * receives a model must not change these entries in place. "Command" is enough in the keys, as
 * this menu exists only on a Mac.
 */
const applicationMenu: MenuEntry[] = [
    { label: 'About Brivon', action: toWindow('show-about-box') },
    'separator',
    { label: 'Services', submenu: [] },
    'separator',
    { label: 'Hide Brivon', keys: 'Command+H', action: toApplication('hide') },
    { label: 'Hide Others', keys: 'Command+Alt+H', action: toApplication('hide-others') },
    { label: 'Show All', action: toApplication('show-all') },
    'separator',
    { label: 'Quit', keys: 'Command+Q', action: toApplication('quit') }
];

/**
 * "Close" is here even for the last window, unlike "Close Window" in the "File" menu, which needs
 * another window beside it.
 */
const windowMenu: MenuEntry[] = [
    { label: 'Minimize', keys: 'CmdOrCtrl+M', action: toApplication('minimize') },
    { label: 'Close', keys: 'CmdOrCtrl+W', action: toApplication('close-window') },
    'separator',
    { label: 'Bring All to Front', action: toApplication('show-all') }
];

function fileMenu(context: MenuContext): MenuEntry[] {
    // A running project has the type "run-project" and isn't meant here, so it gets no "Save",
    // "Check" or "Build".
    const isProject = context.activeTabType === 'project';
    // Used in two places below, but a tab has one type, so at most one of them appears. Its keys
    // are free: they work, but aren't among the reserved ones.
    const save: MenuItem = { label: 'Save', keys: 'CmdOrCtrl+S', areKeysFree: true, action: toWindow('save') };
    // Each optional group brings its own leading separator, so that a group left out leaves no
    // double line and none at the end.
    return [
        { label: 'New Project...', keys: 'CmdOrCtrl+N', action: toWindow('new-project') },
        { label: 'Add Instrument...', keys: 'CmdOrCtrl+Alt+N', action: toWindow('add-instrument') },
        { label: 'New Window', keys: 'CmdOrCtrl+Shift+N', action: toApplication('new-window') },
        'separator',
        { label: 'Open...', keys: 'CmdOrCtrl+O', action: toWindow('choose-project') },
        { label: 'Open Recent', submenu: context.recentFiles.map(path => ({ label: path, action: toWindow('open-recent', path) })) },
        ...when(isProject || context.activeTabType === 'run-project', ...openProjectEntries(context)),
        'separator',
        { label: 'Import Instrument Definition...', action: toWindow('choose-instrument-definition') },
        ...when(isProject, 'separator', save, ...editedProjectEntries(context)),
        ...when(context.activeTabType === 'instrument', 'separator', save),
        ...when(context.hasOtherWindows, 'separator', { label: 'Close Window', keys: 'CmdOrCtrl+W', action: toApplication('close-window') }),
        ...when(!context.isMac, 'separator', { label: 'Exit', action: toApplication('quit') })
    ];
}

/**
 * For edited and running projects alike. It ends without a separator because the fixed one before
 * the import entry follows.
 */
const openProjectEntries = ({ state }: MenuContext): MenuEntry[] => [
    'separator',
    { label: 'Reload Project', action: toWindow('reload-project') },
    'separator',
    { label: 'Load Debug Info...', action: toWindow('choose-debug-info') },
    ...when(state?.isDebuggerActive === true, { label: 'Save Debug Info...', action: toWindow('save-debug-info') })
];

/**
 * Follows "Save" directly in the same group, so it begins without a separator.
 */
const editedProjectEntries = ({ state }: MenuContext): MenuEntry[] => [
    { label: 'Save As', keys: 'CmdOrCtrl+Shift+S', action: toWindow('saveAs') },
    'separator',
    { label: 'Check', keys: 'CmdOrCtrl+K', action: toWindow('check') },
    { label: 'Build', keys: 'CmdOrCtrl+B', action: toWindow('build') },
    ...when(
        state?.hasExtensionDefinitions === true,
        { label: 'Build Extensions', action: toWindow('build-extensions') },
        { label: 'Build and Install Extensions', action: toWindow('build-and-install-extensions') }
    )
];

/**
 * The default state has null for undo and redo, so a window that hasn't told its state offers the
 * database's steps.
 */
function editMenu({ isMac, activeTabType, state = INITIAL_CONTENT_STATE, transactions }: MenuContext): MenuEntry[] {
    // The role tells what a text field does with the entry while it has the focus; the action is
    // for the window otherwise.
    const edit = (label: string, keys: string, edit: EditRole, command: WindowCommandName): MenuItem => ({
        label,
        keys,
        edit,
        action: { window: command }
    });
    /** A window with an undo of its own undoes there; for any other, the last change of the database is undone. */
    const step = (item: MenuItem, own: string | boolean | null, transaction: 'undo-transaction' | 'redo-transaction', isPossible: boolean) => ({
        ...item,
        ...(own === null && { action: toApplication(transaction) }),
        ...(!(own === null ? isPossible : own !== false) && { isDisabled: true })
    });
    // With `undo` "Move" or true the window's own command stays and is enabled. With false it is
    // disabled, even if the database could undo something. With null the action becomes
    // "undo-transaction", and `canUndo` decides whether it is enabled. Redo works the same way
    // with its own values.
    return [
        step(edit('Undo', 'CmdOrCtrl+Z', 'Undo', 'undo'), state.undo, 'undo-transaction', transactions.canUndo),
        step(edit('Redo', isMac ? 'CmdOrCtrl+Shift+Z' : 'CmdOrCtrl+Y', 'Redo', 'redo'), state.redo, 'redo-transaction', transactions.canRedo),
        'separator',
        edit('Cut', 'CmdOrCtrl+X', 'Cut', 'cut'),
        edit('Copy', 'CmdOrCtrl+C', 'Copy', 'copy'),
        edit('Paste', 'CmdOrCtrl+V', 'Paste', 'paste'),
        edit('Delete', 'Delete', 'Delete', 'delete'),
        'separator',
        edit('Select All', 'CmdOrCtrl+A', 'SelectAll', 'select-all'),
        ...when(activeTabType === 'project', 'separator', {
            label: 'Find Project Component',
            keys: 'CmdOrCtrl+Shift+F',
            action: toWindow('findProjectComponent')
        })
    ];
}

/**
 * The labels for theme and palette name what the command will bring about, not what holds now.
 */
function viewMenu({ isMac, isDarkTheme, activeTabType, showComponentsPalette }: MenuContext): MenuEntry[] {
    const tab = (label: string, id: string): MenuItem => ({ label, action: toWindow('openTab', id) });
    // The plus key is written "Plus" because "+" separates the parts of a combination. The tab
    // keys say "Ctrl" and not "CmdOrCtrl", so they stay on Ctrl on a Mac too. The palette group
    // ends with a separator of its own, since one already stands before it.
    return [
        tab('Home', 'home'),
        tab('History', 'history'),
        tab('Shortcuts and Groups', 'shortcutsAndGroups'),
        tab('Notebooks', 'homeSection_notebooks'),
        tab('Extensions', 'extensions'),
        tab('Settings', 'settings'),
        'separator',
        { label: 'Scrapbook for Project Editor', action: toWindow('showScrapbookManager') },
        'separator',
        { label: 'Toggle Full Screen', keys: isMac ? 'Ctrl+Command+F' : 'F11', action: toApplication('toggle-full-screen') },
        { label: 'Toggle Developer Tools', keys: isMac ? 'Alt+Command+I' : 'Ctrl+Shift+I', action: toApplication('toggle-developer-tools') },
        { label: isDarkTheme ? 'Switch to Light Theme' : 'Switch to Dark Theme', keys: isMac ? 'Alt+Command+T' : 'Ctrl+Shift+T', action: toWindow('switch-theme') },
        'separator',
        { label: 'Zoom In', keys: 'CmdOrCtrl+Plus', areKeysFree: true, action: toApplication('zoom-in') },
        { label: 'Zoom Out', keys: 'CmdOrCtrl+-', areKeysFree: true, action: toApplication('zoom-out') },
        { label: 'Reset Zoom', keys: 'CmdOrCtrl+0', areKeysFree: true, action: toApplication('reset-zoom') },
        'separator',
        ...when(
            activeTabType === 'project',
            { label: showComponentsPalette ? 'Hide Components Palette' : 'Show Components Palette', action: toWindow('toggleComponentsPalette') },
            { label: 'Reset Layout', action: toWindow('resetLayoutModels') },
            'separator'
        ),
        { label: 'Next Tab', keys: 'Ctrl+Tab', action: toWindow('show-next-tab') },
        { label: 'Previous Tab', keys: 'Ctrl+Shift+Tab', action: toWindow('show-previous-tab') },
        'separator',
        { label: 'Reload', keys: 'CmdOrCtrl+R', action: toWindow('reload') }
    ];
}

/**
 * F1 is reserved only with `isDev`, since otherwise no entry has it.
 */
const helpMenu = ({ isDev }: MenuContext): MenuEntry[] => [
    ...when(isDev, { label: 'Documentation', keys: 'F1', action: toWindow('show-documentation-browser') }, 'separator'),
    { label: 'About', action: toWindow('show-about-box') }
];
