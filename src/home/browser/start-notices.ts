import type { StartNotice } from '../../platform/common/application-info.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { isApplicationWindow } from '../../platform/browser/windows/window-address.ts';
import { error, info, warn } from '../../ui/browser/toast/toast.tsx';

/** Tells what went differently at this start; a notice stays until it is closed. */
export function showStartNotices(notices: readonly StartNotice[]): void {
    const show = { info, warning: warn, error };
    for (const { kind, text } of notices) show[kind](text, { autoClose: false });
}

/** A page whose main process is gone looks alive, and keeps nothing. */
export function noticeDisconnection(): void {
    const remedy = isApplicationWindow ? 'Reload the window.' : 'Open the address that it prints when it starts again.';
    mainProcess.onDisconnect(() => error(`This page has lost its connection to Brivon, and keeps nothing any more. ${remedy}`, { autoClose: false }));
}
