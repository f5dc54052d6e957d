/*
 * Prepares a page in which tests drive the shortcuts of an instrument through the global `tab`.
 * Toasts are rendered first, then the stores are built once the instruments are there, and `tab`
 * is published last, so its presence tells a test that all this is done.
 */
import '../../../ui/browser/theme/tokens.css';
import '../../../ui/browser/theme/base.css';
import { when } from 'mobx';
import { createRoot } from 'react-dom/client';
import { instruments, instrumentsReady } from '../../../instrument/browser/instruments.ts';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { container as toasts } from '../../../ui/browser/toast/toast.tsx';
import { executeShortcut, isShorcutRunning, stopActiveShortcut } from '../scripts/execute-shortcut.ts';
import { GroupsStore } from '../shortcuts/groups-store.ts';
import { ShortcutsStore } from '../shortcuts/shortcuts-store.ts';
import { shortcutsToolbarRegistry } from '../shortcuts/shortcuts-toolbar-registry.ts';

/** What tests do in the page: the shortcuts of the first instrument, in a tab without views. */
async function createTestTab() {
    await instrumentsReady;
    // At least one instrument must exist before the page opens, since the stores are built for it.
    const instrument = [...instruments.values()][0]!;
    const tab = { instrument, shortcutsStore: new ShortcutsStore({ instrument }), groupsStore: new GroupsStore({ instrument }) };
    const run = async (action: IShortcut['action'], more: Partial<IShortcut> = {}) => {
        // `more` is spread last and so wins over each default.
        const shortcut = { id: '', name: 'Test', keybinding: '', groupName: '', showInToolbar: false, requiresConfirmation: false, action, ...more };
        const id = await tab.shortcutsStore.addShortcut(shortcut);
        // The id can be known before the store's map has the shortcut, and the next line reads it
        // from there.
        await when(() => tab.shortcutsStore.shortcuts.has(id));
        await executeShortcut(tab, tab.shortcutsStore.shortcuts.get(id)!);
    };
    return { ...tab, run, isShorcutRunning, stopActiveShortcut, shortcutsToolbarRegistry };
}

export type TestTab = Awaited<ReturnType<typeof createTestTab>>;

createRoot(document.getElementById('Brivon_Content')!).render(toasts);
// The top-level `await` needs the page to be an ES module.
Object.assign(globalThis, { tab: await createTestTab() });
