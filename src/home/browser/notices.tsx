import { autorun } from 'mobx';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { isApplicationWindow } from '../../platform/browser/messages/window-address.ts';
import { keepWithoutConnection, reloadWindow } from '../../platform/browser/windows/before-close.ts';
import { noticesMirror } from '../../platform/common/notices.ts';
import { Button } from '../../ui/browser/action/button.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { dismiss, error, info, warn } from '../../ui/browser/toast/toast.tsx';
import type { ToastId } from '../../ui/browser/toast/toasts.ts';
import { listUnsavedFiles } from '../../ui/browser/unsaved-copy/unsaved-copy.ts';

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

/** A page whose main process is out of reach looks alive, and can save nothing. */
export function noticeDisconnection(): void {
    mainProcess.onDisconnect(async () => {
        await keepWithoutConnection();
        error(<Disconnection isGone={!isApplicationWindow && !(await isServed())} />, { autoClose: false, closeOnClick: false });
    });
}

const isServed = (): Promise<boolean> =>
    fetch('/').then(
        ({ ok }) => ok,
        () => false
    );

/** In the user's own browser, each start of the application has a place of its own for what a page leaves. */
const Disconnection = ({ isGone }: { isGone: boolean }) =>
    isGone ? (
        <>
            <p>This page has lost its connection to Brivon, and can save nothing any more. Open the address that it prints when it starts again.</p>
            <Button size="small" className="toast-button" onClick={() => void tellFailure(downloadUnsaved)}>
                Download What Is Not Saved
            </Button>
        </>
    ) : (
        <>
            <p>This page has lost its connection to Brivon. Load it again to go on: what you have not saved comes back then.</p>
            <Button size="small" className="toast-button" onClick={() => void reloadWindow()}>
                Reload
            </Button>
        </>
    );

async function downloadUnsaved(): Promise<void> {
    const files = await listUnsavedFiles();
    if (files.length === 0) info('There is nothing that is not saved.');
    for (const file of files) {
        const address = URL.createObjectURL(file);
        Object.assign(document.createElement('a'), { href: address, download: file.name }).click();
        // By then the browser has it.
        setTimeout(() => URL.revokeObjectURL(address), 60_000);
    }
}
