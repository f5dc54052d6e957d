/*
 * Hands the flows that run in this page their access to the main process, to dialogs, clipboard,
 * sound and scripts, and to the instruments with their history. Importing it is enough: the three
 * provide calls run at load. The code in the common folder thus gets these functions without
 * importing browser modules itself.
 */
import { createElement } from 'react';
import { log } from '../../history/browser/model/history-rows.ts';
import { activityLogStore } from '../../history/common/activity-log-store.ts';
import { findInstrumentByUuid, instruments, instrumentsReady } from '../../instrument/browser/instruments.ts';
import { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import { selectInstrument } from '../../instrument/browser/select-instrument.tsx';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { loadFunction } from '../../platform/browser/scripts/run-script.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { showMessageBox } from '../../ui/browser/dialog/message-box.tsx';
import { showOpenDialog, showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { settingsController } from '../../ui/browser/settings/settings-controller.ts';
import { provideFlowInstruments } from '../common/instruments/instrument-value.ts';
import { provideMainProcess } from '../common/outside/main-process.ts';
import { providePageAccess } from '../common/outside/page-access.ts';

/* Lets the flows that run in this page reach what lies outside of it. */

provideMainProcess(mainProcess);

providePageAccess({
    showOpenDialog,
    showSaveDialog,
    showMessageBox,
    makeRefreshButton: (title, onClick) => createElement(IconAction, { icon: 'material:refresh', iconSize: 18, title, onClick }),
    // A function, so that a changed setting counts at the next call. Undefined means that no path
    // of the user's own is set.
    pythonPath: () => (settingsController.pythonUseCustomPath ? settingsController.pythonCustomPath : undefined),
    pathSeparator: () => mirror(applicationInfo).pathSeparator,
    writeClipboard,
    playSound,
    // The script's body is given one name to use, "values".
    loadScript: body => loadFunction(body, ['values'])
});

provideFlowInstruments({
    find: id => instruments.get(id),
    findByUuid: findInstrumentByUuid,
    ready: instrumentsReady,
    choose: selectInstrument,
    // The instrument has to be among the known ones still; the lookup is not checked.
    openTalk: ({ id }, user) => new IpcConnection(instruments.get(id)!, user),
    // Stands after the row's own fields, so it wins over a "temporary" in the row.
    addToHistory: (oid, row) => log(activityLogStore, { oid, ...row, temporary: false }),
    // The answer must be an object with the id of its history entry, which is deleted for good.
    forgetAnswer: answer => activityLogStore.deleteObject({ id: (answer as { id: string }).id }, { deletePermanently: true })
});

/**
 * Text is written as it is. Bytes must be a picture that the browser can decode, else the promise
 * is rejected.
 */
async function writeClipboard(data: string | Uint8Array): Promise<void> {
    if (typeof data === 'string') return navigator.clipboard.writeText(data);
    // The clipboard takes pictures in this form only.
    const picture = await createImageBitmap(new Blob([data as Uint8Array<ArrayBuffer>]));
    // The canvas has the picture's own size, so the conversion to PNG doesn't scale it.
    const canvas = new OffscreenCanvas(picture.width, picture.height);
    canvas.getContext('2d')!.drawImage(picture, 0, 0);
    await navigator.clipboard.write([new ClipboardItem({ 'image/png': await canvas.convertToBlob({ type: 'image/png' }) })]);
}

/**
 * Resolves when the sound starts, not when it ends.
 */
async function playSound(bytes: Uint8Array): Promise<void> {
    const output = new AudioContext();
    const source = output.createBufferSource();
    // Decoding detaches the buffer it is given, so it gets a copy. The copy also holds just these
    // bytes, where the array may be a view of a larger buffer.
    source.buffer = await output.decodeAudioData((bytes as Uint8Array<ArrayBuffer>).slice().buffer);
    source.connect(output.destination);
    // Frees the audio device once the sound has played to its end.
    source.onended = () => void output.close();
    source.start();
}
