import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import { showMessageBox } from '../dialog/message-box.tsx';
import { tellFailure } from '../toast/tell-failure.ts';
import { findUnsavedCopy, unsavedCopies } from './unsaved-copy.ts';

/** What a copy of a text holds. */
interface CopyOf<Content> {
    /** When it was written. */
    time: number;
    /** Of what it is, as the user knows that. Older copies don't say it. */
    title?: string;
    content: Content;
}

export const toCopy = <Content>(title: string, content: Content): string[] => [JSON.stringify({ time: Date.now(), title, content } satisfies CopyOf<Content>)];

interface OfferedWork {
    name: string;
    title: string;
    /** Tells the user what it is. */
    message: string;
}

/** Calls back with what was not saved when a window ended unexpectedly, if the user wants it. */
export async function offerUnsavedCopy<Content>(work: OfferedWork, restore: (content: Content) => void): Promise<void> {
    const { name, message } = work;
    const path = await findUnsavedCopy(name);
    if (!path) return;
    await tellFailure(async () => {
        const { time, title = work.title, content } = JSON.parse(await mainProcess.client(filesService).readText(path)) as CopyOf<Content>;
        // After a backup has taken the place of the database, another record may have its id.
        if (title !== work.title) return;
        const detail = `They are from ${formatDateTimeLong(new Date(time))}, when the window ended unexpectedly.`;
        const buttons = ['Discard Them', 'Restore Them'];
        const answer = await showMessageBox({ type: 'warning', message, detail, buttons, defaultId: 1, cancelId: 1 });
        if (answer === 0) await unsavedCopies.drop(name);
        else restore(content);
    });
}
