import { observable, runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';
import { ScriptError } from '../../../platform/browser/scripts/run-script.ts';
import { showShortcutDialog } from '../../../shortcuts/browser/shortcut-dialog.tsx';
import { getShortcutChanges, type IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { confirmPromise, error as showErrorBox, info as showInfoBox } from '../../../ui/browser/dialog/message-box.tsx';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { GroupsStore } from '../shortcuts/groups-store.ts';
import type { ShortcutsStore } from '../shortcuts/shortcuts-store.ts';
import { runCommands, runScpi } from './run-commands.ts';
import { runJavaScript } from './run-java-script.ts';
import type { ShortcutSession } from './shortcut-session.ts';

/** What running a shortcut needs of the instrument's tab. */
export interface ShortcutsTab {
    readonly instrument: InstrumentObject;
    readonly shortcutsStore: ShortcutsStore;
    readonly groupsStore: GroupsStore;
}

const activeShortcut = observable.box<ShortcutSession | undefined>(undefined, { deep: false });

/** One shortcut runs at a time in this window, whatever instrument it belongs to. */
export const isShorcutRunning = (): boolean => activeShortcut.get() !== undefined;

/** Asks the running script to end; commands that are being sent go on. */
export const stopActiveShortcut = (): void => activeShortcut.get()?._stop();

const setActive = (session: ShortcutSession | undefined): void => runInAction(() => activeShortcut.set(session));

/** Runs a shortcut on the tab's instrument, unless something speaks against it, and tells the user how it went. */
export async function executeShortcut(tab: ShortcutsTab, shortcut: IShortcut): Promise<void> {
    const { name, action, requiresConfirmation } = shortcut;
    if (action.type === 'micropython') return;
    if (isShorcutRunning()) return showErrorBox('Shortcut is running!');
    if (!tab.instrument.isConnected) return showInfoBox('Not connected to the instrument.');
    if (requiresConfirmation && !(await confirmPromise(`Do you want to execute "${name}" shortcut?`))) return;
    if (isShorcutRunning()) return showErrorBox('Shortcut is running!');
    setActive({ _stop() {} });
    try {
        await run(tab, shortcut);
        console.log('Script execution done!');
    } catch (error) {
        if (error instanceof ScriptError) showScriptError(tab, shortcut, error);
        else showFailure(error);
    } finally {
        setActive(undefined);
    }
}

async function run({ instrument }: ShortcutsTab, shortcut: IShortcut): Promise<void> {
    const { type, data } = shortcut.action;
    if (type === 'javascript') return runJavaScript(instrument, shortcut, setActive);
    await (type === 'commands' ? runCommands : runScpi)(data, new IpcConnection(instrument));
}

/** Opens the script at the place of its error, ready to be mended. One that was edited or deleted while it ran has no such place. */
function showScriptError({ shortcutsStore, groupsStore }: ShortcutsTab, { id, action }: IShortcut, error: ScriptError): void {
    const shortcut = shortcutsStore.shortcuts.get(id);
    if (shortcut?.action.data !== action.data) return showFailure(error);
    console.error(error);
    const { message, lineNumber, columnNumber } = error;
    const save = (edited: IShortcut) => shortcutsStore.updateShortcut(getShortcutChanges(shortcut, edited));
    showShortcutDialog(shortcutsStore, groupsStore, shortcut, save, message, lineNumber || undefined, columnNumber || undefined);
}
