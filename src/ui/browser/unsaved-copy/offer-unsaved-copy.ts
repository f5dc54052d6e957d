import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import { showMessageBox } from '../dialog/message-box.tsx';
import { tellFailure } from '../toast/tell-failure.ts';
import { unsavedCopies } from './unsaved-copy.ts';

/** What a copy of a text holds. */
interface CopyOf<Content> {
    /** When it was written. */
    time: number;
    content: Content;
}

export const toCopy = <Content>(content: Content): string[] => [JSON.stringify({ time: Date.now(), content } satisfies CopyOf<Content>)];

/** Calls back with what was not saved when a window ended unexpectedly, if the user wants it. `message` tells him what it is. */
export async function offerUnsavedCopy<Content>(name: string, message: string, restore: (content: Content) => void): Promise<void> {
    const path = await unsavedCopies.find(name);
    if (!path) return;
    await tellFailure(async () => {
        const { time, content } = JSON.parse(await mainProcess.client(filesService).readText(path)) as CopyOf<Content>;
        const detail = `They are from ${formatDateTimeLong(new Date(time))}, when the window ended unexpectedly.`;
        const buttons = ['Discard Them', 'Restore Them'];
        const answer = await showMessageBox({ type: 'warning', message, detail, buttons, defaultId: 1, cancelId: 1 });
        if (answer === 0) await unsavedCopies.drop(name);
        else restore(content);
    });
}
