/*
 * Checks the menu model of a window and how its key combinations are matched, reserved and
 * written, with no window or main process running. Small helpers lay a case's differences over one
 * default context, build the menu from it and reduce it to labels or a single item, which tables
 * of cases compare with literal values. The order of entries and keys is compared too.
 */
import { expect, test } from 'vitest';
import { buildMenu, type MenuContext } from './build-menu.ts';
import type { MenuItem } from './menu.ts';
import { formatKeys, isPressed, itemsOf, reservedKeybindings } from './menu-keys.ts';
import { INITIAL_CONTENT_STATE } from './windows-service.ts';

/**
 * A window on no Mac, with no active tab and no content state. The later spread wins, so a case
 * names only what differs.
 */
const context = (more: Partial<MenuContext> = {}): MenuContext => ({
    isMac: false,
    isDev: false,
    hasOtherWindows: false,
    recentFiles: [],
    isDarkTheme: false,
    showComponentsPalette: true,
    transactions: { canUndo: false, canRedo: false },
    ...more
});
const entriesOf = (menu: string, more: Partial<MenuContext>) =>
    buildMenu(context(more))
        .find(({ label }) => label === menu)!
        .entries.map(entry => (entry === 'separator' ? '-' : entry.label));
/**
 * Looks into submenus too and takes the first item with this label.
 */
const find = (label: string, more: Partial<MenuContext>): MenuItem => [...itemsOf(buildMenu(context(more)))].find(item => item.label === label)!;
const state = (more: object) => ({ state: { ...INITIAL_CONTENT_STATE, ...more } });

/**
 * Ctrl+S and the zoom keys are missing: Save isn't offered without a fitting tab, and the zoom
 * items leave their keys free. Ctrl+Z stays although Undo is disabled here, because reserving
 * doesn't look at that.
 */
const RESERVED = 'Ctrl+N Ctrl+Alt+N Ctrl+Shift+N Ctrl+O Ctrl+Z Ctrl+Y Ctrl+X Ctrl+C Ctrl+V Delete Ctrl+A F11 Ctrl+Shift+I Ctrl+Shift+T Ctrl+Tab Ctrl+Shift+Tab Ctrl+R';

// Ctrl+W follows Ctrl+O because "Close Window" is the next entry with keys in the "File" menu.
test.each([
    ['one window', {}, RESERVED],
    ['two windows', { hasOtherWindows: true }, RESERVED.replace('Ctrl+O', 'Ctrl+O Ctrl+W')]
])('the menu of %s reserves its keys', (_, more, keys) => {
    expect(reservedKeybindings(buildMenu(context(more)), false).join(' ')).toBe(keys);
});

/**
 * The first six entries are there for any tab, hence the slices below.
 */
const PROJECT = ['New Project...', 'Add Instrument...', 'New Window', '-', 'Open...', 'Open Recent', '-', 'Reload Project', '-', 'Load Debug Info...'];
const IMPORT = ['-', 'Import Instrument Definition...'];

test.each([
    ['an instrument', { activeTabType: 'instrument' }, [...PROJECT.slice(0, 6), ...IMPORT, '-', 'Save', '-', 'Exit']],
    ['a running project', { activeTabType: 'run-project' }, [...PROJECT, ...IMPORT, '-', 'Exit']],
    [
        'a running project with a debugger',
        { activeTabType: 'run-project', ...state({ isDebuggerActive: true }) },
        [...PROJECT, 'Save Debug Info...', ...IMPORT, '-', 'Exit']
    ],
    [
        'an edited project with extensions',
        { activeTabType: 'project', ...state({ hasExtensionDefinitions: true }) },
        [...PROJECT, ...IMPORT, '-', 'Save', 'Save As', '-', 'Check', 'Build', 'Build Extensions', 'Build and Install Extensions', '-', 'Exit']
    ],
    ['the home page beside another window', { activeTabType: 'home', hasOtherWindows: true }, [...PROJECT.slice(0, 6), ...IMPORT, '-', 'Close Window', '-', 'Exit']]
])('"File" offers what fits %s', (_, more, labels) => {
    expect(entriesOf('File', more)).toEqual(labels);
});

// An enabled item has no `isDisabled` at all, so undefined is expected and not false.
test.each([
    ['no undo of its own and nothing changed', {}, true, { application: 'undo-transaction' }],
    ['no undo of its own after a change of the database', { transactions: { canUndo: true, canRedo: false } }, undefined, { application: 'undo-transaction' }],
    ['nothing to undo', { ...state({ undo: false }), transactions: { canUndo: true, canRedo: false } }, true, { window: 'undo' }],
    ['a step to undo', state({ undo: 'Move' }), undefined, { window: 'undo' }]
])('"Undo" in a window with %s', (_, more, isDisabled, action) => {
    expect(find('Undo', more)).toMatchObject({ action });
    expect(find('Undo', more).isDisabled).toBe(isDisabled);
});

/**
 * Each letter in `held` is a modifier: "cs" holds Ctrl and Shift.
 */
const press = (key: string, held = '', code = '') => ({
    key,
    code,
    ctrlKey: held.includes('c'),
    shiftKey: held.includes('s'),
    altKey: held.includes('a'),
    metaKey: held.includes('m')
});

// Shift must match exactly, except for the plus sign. "ы" isn't Latin, so its place "KeyS" decides
// and gives "S".
test.each([
    ['CmdOrCtrl+S', press('s', 'c'), false, true],
    ['CmdOrCtrl+S', press('S', 'cs'), false, false],
    ['CmdOrCtrl+S', press('s', 'm'), true, true],
    ['CmdOrCtrl+S', press('ы', 'c', 'KeyS'), false, true],
    ['Ctrl+Command+F', press('f', 'cm'), true, true],
    ['CmdOrCtrl+Plus', press('+', 'cs'), false, true],
    ['Delete', press('Delete'), false, true],
    ['Delete', press('Backspace'), false, false],
    ['Delete', press('Backspace'), true, true],
    ['F1', press('F11'), false, false]
])('%s with %o', (keys, pressed, isMac, expected) => {
    expect(isPressed(keys, pressed, isMac)).toBe(expected);
});

// A Mac's signs have their own order: Shift comes before Command, though the keys name it second.
test('keys are shown the way each system writes them', () => {
    expect(formatKeys('CmdOrCtrl+Shift+S', false)).toBe('Ctrl+Shift+S');
    expect(formatKeys('CmdOrCtrl+Shift+S', true)).toBe('⇧⌘S');
    expect(formatKeys('Delete', true)).toBe('⌫');
});
