import { autorun } from 'mobx';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { isApplicationWindow } from '../../platform/browser/messages/window-address.ts';
import { noticesMirror } from '../../platform/common/notices.ts';
import { dismiss, error, info, warn } from '../../ui/browser/toast/toast.tsx';
import type { ToastId } from '../../ui/browser/toast/toasts.ts';

/** Shows what the main process has to tell. A notice stays until it is closed or its matter is settled. */
export function showNotices(): void {
    const show = { info, warning: warn, error };
    const shown = new Map<string, { text: string; toast: ToastId }>();
    autorun(() => {
        const { notices } = mirror(noticesMirror);
        for (const [matter, { text, toast }] of shown) {
            if (notices[matter]?.text === text) continue;
            dismiss(toast);
            shown.delete(matter);
        }
        for (const [matter, { kind, text }] of Object.entries(notices))
            if (!shown.has(matter)) shown.set(matter, { text, toast: show[kind](text, { autoClose: false }) });
    });
}

/** A page whose main process is gone looks alive, and keeps nothing. */
export function noticeDisconnection(): void {
    const remedy = isApplicationWindow ? 'Reload the window.' : 'Open the address that it prints when it starts again.';
    mainProcess.onDisconnect(() => error(`This page has lost its connection to Brivon, and keeps nothing any more. ${remedy}`, { autoClose: false }));
}
