import { observable, runInAction } from 'mobx';
import type { InstrumentObject } from '../../../instrument/browser/instrument-object.ts';
import { IpcConnection } from '../../../instrument/browser/ipc-connection.ts';
import { isQuestion } from '../../../instrument/common/scpi/command-line.ts';
import { nextRequest } from '../../../instrument/common/send-options.ts';
import { ScriptError } from '../../../platform/browser/scripts/run-script.ts';
import { agreeToShortcut } from '../../../shortcuts/browser/agree-to-shortcut.ts';
import { showShortcutDialog } from '../../../shortcuts/browser/shortcut-dialog.tsx';
import { getShortcutChanges, type IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { confirmPromise, error as showErrorBox, info as showInfoBox } from '../../../ui/browser/dialog/message-box.tsx';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { explainFailure } from '../explain-failure.ts';
import type { GroupsStore } from '../shortcuts/groups-store.ts';
import type { ShortcutsStore } from '../shortcuts/shortcuts-store.ts';
import type { ScriptFailure } from './scripts-model.ts';
import { runCommands } from './run-commands.ts';
import { runJavaScript } from './run-java-script.ts';
import { RunningShortcut, STOPPED } from './running-shortcut.ts';

/** What running a shortcut needs of the instrument's tab. */
export interface ShortcutsTab {
    readonly instrument: InstrumentObject;
    readonly shortcutsStore: ShortcutsStore;
    readonly groupsStore: GroupsStore;
    /** Shows a script at the place of its error; without it, a dialog does. */
    showScriptFailure?(failure: ScriptFailure): void;
}

const activeShortcut = observable.box<RunningShortcut | undefined>(undefined, { deep: false });

/** One shortcut runs at a time in this window, whatever instrument it belongs to. */
export const getRunningShortcut = (): RunningShortcut | undefined => activeShortcut.get();

export const isShorcutRunning = (): boolean => getRunningShortcut() !== undefined;

/** Ends what is running: a script that doesn't look whether it should loses its connection. */
export const stopActiveShortcut = (): void => getRunningShortcut()?.stop();

/** Runs a shortcut on the tab's instrument, unless something speaks against it, and tells the user how it went. */
export async function executeShortcut(tab: ShortcutsTab, shortcut: IShortcut): Promise<void> {
    const { instrument } = tab;
    const { name, action, requiresConfirmation } = shortcut;
    if (action.type === 'micropython') return;
    const urgent = findUrgentCommand(action);
    if (urgent === undefined && isShorcutRunning()) return tellWhatRuns();
    if (!instrument.isConnected) return showInfoBox('Not connected to the instrument.');
    if (!(await agreeToShortcut(shortcut))) return;
    if (requiresConfirmation && !(await confirmPromise(`Do you want to execute "${name}" shortcut?`))) return;
    if (urgent !== undefined) return void new IpcConnection(instrument).give(urgent).catch(error => tellWhyNotSent(shortcut, error));
    if (isShorcutRunning()) return tellWhatRuns();
    const running = new RunningShortcut(instrument, shortcut);
    runInAction(() => activeShortcut.set(running));
    try {
        await run(running, shortcut);
        console.log('Script execution done!');
    } catch (error) {
        if (running.isStopping && (error as Error).message === STOPPED) console.log('The script was stopped');
        // There is nothing to mend in a script whose connection has ended.
        else if (error instanceof ScriptError && instrument.isConnected) showScriptError(tab, shortcut, error);
        else if (action.type === 'javascript') showFailure(error);
        else tellWhyNotSent(shortcut, (error as Error).message === 'timeout' ? new Error(await new IpcConnection(instrument).describeBusy()) : (error as Error));
    } finally {
        runInAction(() => activeShortcut.set(undefined));
    }
}

/** What such a shortcut does is done in a moment, and must not wait for a script: "output off". */
function findUrgentCommand({ type, data }: IShortcut['action']): string | undefined {
    const isCommand = type === 'scpi-commands' || (type === 'commands' && !data.includes('\n'));
    if (!isCommand || isQuestion(data)) return undefined;
    return type === 'commands' ? data.trim() : data;
}

const tellWhyNotSent = ({ name }: IShortcut, error: Error): void => showFailure(new Error(`${name}: ${explainFailure(error)}`, { cause: error }));

function tellWhatRuns(): Promise<void> {
    const { name, instrument } = getRunningShortcut()!;
    return showErrorBox('Shortcut is running!', `"${name}" can be stopped in the tab of ${instrument.name}.`);
}

async function run(running: RunningShortcut, shortcut: IShortcut): Promise<void> {
    const { type, data } = shortcut.action;
    if (type === 'javascript') return runJavaScript(running, shortcut);
    const connection = new IpcConnection(running.instrument, `the shortcut "${shortcut.name}"`);
    const request = nextRequest();
    running.onStop = () => void (type === 'commands' ? connection.giveUp() : connection.giveUpRequest(request));
    await (type === 'commands' ? runCommands(data, connection, () => running.isStopping) : connection.give(data, { request }));
}

/** Opens the script at the place of its error, ready to be mended. One that was edited or deleted while it ran has no such place. */
function showScriptError(tab: ShortcutsTab, { id, action }: IShortcut, error: ScriptError): void {
    const { shortcutsStore, groupsStore } = tab;
    const shortcut = shortcutsStore.shortcuts.get(id);
    if (shortcut?.action.data !== action.data) return showFailure(error);
    console.error(error);
    const { message, lineNumber, columnNumber } = error;
    const failure = { scriptId: id, message, lineNumber: lineNumber || undefined, columnNumber: columnNumber || undefined };
    if (tab.showScriptFailure) return tab.showScriptFailure(failure);
    const save = (edited: IShortcut) => shortcutsStore.updateShortcut(getShortcutChanges(shortcut, edited));
    showShortcutDialog(shortcutsStore, groupsStore, shortcut, save, message, failure.lineNumber, failure.columnNumber);
}
