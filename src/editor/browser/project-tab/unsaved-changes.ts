import { reaction } from 'mobx';
import { joinBytes } from '../../../base/common/bytes.ts';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { choose } from '../../../project/common/dialogs/project-dialogs.ts';
import { encodeInSlices } from '../../../project/common/project/project-text.ts';
import type { FileVersion } from '../../../project/common/store/file-version.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { unsavedCopiesService } from '../../../project/common/store/unsaved-copies-service.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';

/* A page that breaks must not take with it what wasn't saved: a copy of the changed project lies in the user's data. */

const copies = mainProcess.client(unsavedCopiesService);

/** Stands before the project's text, in a line of its own. */
interface Head {
    /** When the copy was written. */
    time: number;
    /** What the project's file held then. */
    version?: FileVersion | undefined;
}

/** A copy is written at the latest five seconds after a change: while the user does nothing, if he soon does nothing. */
const DELAY = 2000;
const PATIENCE = 1500;
/** Who doesn't save closes the window. One that is still there then was kept after all. */
const TIME_TO_CLOSE = 60_000;

/** Keeps the copy of a project that is being edited. */
export class UnsavedChanges {
    private timer: ReturnType<typeof setTimeout> | undefined;
    private lastStep: Promise<unknown> = Promise.resolve();
    private copiedPath: string | undefined;
    private readonly stopFollowing: () => void;

    constructor(private readonly store: ProjectStore) {
        // What was restored just now is still there.
        if (store.isModified) this.copiedPath = store.filePath;
        this.stopFollowing = reaction(
            () => store.isModified && store.lastRevision,
            isChanged => {
                if (!isChanged) this.drop();
                else this.timer ??= setTimeout(this.writeWhenIdle, DELAY);
            },
            { fireImmediately: true }
        );
    }

    /** The user doesn't want the changes any more, and is about to close the project. */
    giveUp(): void {
        this.drop();
        this.timer = setTimeout(this.writeWhenIdle, TIME_TO_CLOSE);
    }

    /** Everything that was asked for is done: the window may go. */
    async settle(): Promise<void> {
        await this.lastStep;
    }

    /** The project was closed in order. */
    end(): void {
        this.stopFollowing();
        this.drop();
    }

    private drop(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
        this.inTurn(async () => {
            if (this.copiedPath) await copies.drop(this.copiedPath);
            this.copiedPath = undefined;
        });
    }

    private readonly writeWhenIdle = (): void => {
        requestIdleCallback(() => this.inTurn(() => this.write()), { timeout: PATIENCE });
    };

    private async write(): Promise<void> {
        const { store } = this;
        // Dropped meanwhile.
        if (this.timer === undefined) return;
        this.timer = undefined;
        if (!store.isModified || !store.filePath) return;
        // What the copy of the old file holds was saved under the new name.
        if (this.copiedPath && this.copiedPath !== store.filePath) await copies.drop(this.copiedPath);
        this.copiedPath = store.filePath;
        const head: Head = { time: Date.now(), version: await store.fileVersion.get() };
        const line = new TextEncoder().encode(`${JSON.stringify(head)}\n`);
        await projectFiles().write(await copies.prepare(store.filePath), joinBytes([line, ...(await encodeInSlices(store))]));
    }

    private inTurn(step: () => Promise<void>): void {
        this.lastStep = this.lastStep.then(step).catch(error => console.warn('The copy of the unsaved changes:', error));
    }
}

/** Offers what was not saved when a window ended unexpectedly. The project is there already, and no view of it. */
export async function offerUnsavedChanges(store: ProjectStore): Promise<void> {
    const path = store.filePath!;
    const copy = await copies.find(path);
    if (!copy) return;
    await tellFailure(async () => {
        const text = new TextDecoder().decode(await projectFiles().read(copy));
        const end = text.indexOf('\n');
        const { time, version } = JSON.parse(text.slice(0, end)) as Head;
        const isOther = version !== undefined && (await projectFiles().findVersion?.(path, true))?.digest !== version.digest;
        const answer = await choose(
            `"${store.title}" has changes that were not saved.`,
            `They are from ${formatDateTimeLong(new Date(time))}, when the window ended unexpectedly.${isOther ? ' Since then another program has changed the file: what it has written is not among them.' : ''}`,
            ['Discard Them', 'Restore Them']
        );
        if (answer === 'Restore Them') await store.restore(text.slice(end + 1), version);
        else await copies.drop(path);
    });
}
