import { reaction } from 'mobx';
import { describeWriteError } from '../../../base/common/file-errors.ts';
import { saveFile } from '../../../platform/browser/files/file-path.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { onLoss } from '../../../platform/browser/windows/before-close.ts';
import { unsavedCopiesService } from '../../../platform/common/files/unsaved-copies-service.ts';
import { settle, warn } from '../toast/toast.tsx';
import { keepInBrowser, takeFromBrowser } from './browser-copies.ts';

/* A page that breaks must not take with it what wasn't saved: a copy lies in the user's data. */

export const unsavedCopies = mainProcess.client(unsavedCopiesService);

/** Where the copy of something is, if there is one that no other page goes on with. */
export async function findUnsavedCopy(name: string): Promise<string | undefined> {
    const kept = await takeFromBrowser(name);
    if (kept) await saveFile(kept, await unsavedCopies.prepare(name));
    return unsavedCopies.find(name);
}

/** All that is being edited in this page. */
const all = new Set<UnsavedCopy>();

onLoss(async () => void (await Promise.all([...all].map(copy => copy.keep()))));

/** What isn't saved, as files that the user can keep himself. */
export const listUnsavedFiles = (): Promise<File[]> => Promise.all([...all].flatMap(copy => copy.makeFile() ?? []));

/** What is being edited. */
export interface EditedWork {
    /** Its name among all that is edited, such as the path of a file; nothing while it has none. */
    readonly name: string | undefined;
    /** As the user knows it. */
    readonly title: string;
    /** Observable: another value after each change, and false when all is saved. */
    readonly unsaved: unknown;
    getContent(): Promise<(string | Uint8Array)[]>;
    /** The same as saving would write it. */
    makeFile?(): Promise<File>;
}

/** A copy is written at the latest five seconds after a change: while the user does nothing, if he soon does nothing. */
const DELAY = 2000;
const PATIENCE = 1500;
/** Nothing else keeps the changes of a page without a connection, and it may be loaded again at any time. */
const DELAY_WHEN_LOST = 200;
/** There may be room on the disk again. */
const RETRY_DELAY = 5000;
/** Who doesn't save closes the window. One that is still there then was kept after all. */
const TIME_TO_CLOSE = 60_000;

/** Keeps the copy while there are changes that aren't saved. */
export class UnsavedCopy {
    private timer: ReturnType<typeof setTimeout> | undefined;
    private lastStep: Promise<unknown> = Promise.resolve();
    private copied: string | undefined;
    private failure: string | undefined;
    private readonly stopFollowing: () => void;

    constructor(private readonly work: EditedWork) {
        all.add(this);
        this.stopFollowing = reaction(
            () => work.unsaved,
            unsaved => {
                if (!unsaved) return this.drop();
                // The copy from which the changes were restored is still there.
                this.copied ??= work.name;
                this.timer ??= setTimeout(this.writeWhenIdle, mainProcess.isLost ? DELAY_WHEN_LOST : DELAY);
            },
            { fireImmediately: true }
        );
    }

    /** The user doesn't want the changes any more, and is about to close what he edits. */
    giveUp(): void {
        this.drop();
        this.timer = setTimeout(this.writeWhenIdle, TIME_TO_CLOSE);
    }

    /** Completes when there is a copy of what has been changed. */
    async keep(): Promise<void> {
        if (!this.work.unsaved) return;
        clearTimeout(this.timer);
        // It stands for this writing, as long as the changes aren't dropped.
        const timer = (this.timer = setTimeout(() => {}));
        this.inTurn(() => this.write(timer));
        await this.settle();
    }

    makeFile(): Promise<File> | undefined {
        return this.work.unsaved ? this.work.makeFile?.() : undefined;
    }

    /** Everything that was asked for is done: the window may go. */
    async settle(): Promise<void> {
        await this.lastStep;
    }

    /** What was edited was closed in order. */
    end(): void {
        all.delete(this);
        this.stopFollowing();
        this.drop();
    }

    private drop(): void {
        clearTimeout(this.timer);
        this.timer = undefined;
        this.inTurn(async () => {
            this.tell(undefined);
            const { copied } = this;
            this.copied = undefined;
            if (copied) await (mainProcess.isLost ? takeFromBrowser(copied) : unsavedCopies.drop(copied));
        });
    }

    private readonly writeWhenIdle = (): void => {
        const { timer } = this;
        requestIdleCallback(() => this.inTurn(() => this.write(timer)), { timeout: PATIENCE });
    };

    private async write(timer: typeof this.timer): Promise<void> {
        const { name, unsaved } = this.work;
        // Dropped meanwhile.
        if (this.timer !== timer) return;
        this.timer = undefined;
        if (!unsaved || !name) return;
        try {
            const content = new Blob((await this.work.getContent()) as BlobPart[]);
            await this.store(name, content);
            this.tell(undefined);
        } catch (error) {
            this.timer ??= setTimeout(this.writeWhenIdle, RETRY_DELAY);
            this.tell(`"${this.work.title}" has changes that are not saved, and no copy of them can be kept. ${describeWriteError(error)}`);
        }
    }

    private async store(name: string, content: Blob): Promise<void> {
        try {
            // What the copy of the old name holds was saved under the new one.
            if (this.copied && this.copied !== name) await unsavedCopies.drop(this.copied);
            this.copied = name;
            await saveFile(content, await unsavedCopies.prepare(name));
        } catch (error) {
            if (!mainProcess.isLost) throw error;
            this.copied = name;
            await keepInBrowser(name, content);
        }
    }

    /** Once, until it isn't true any more. */
    private tell(failure: string | undefined): void {
        if (failure === this.failure) return;
        if (this.failure !== undefined) settle(this.failure);
        this.failure = failure;
        if (failure !== undefined) warn(failure, { autoClose: false, matter: failure });
    }

    private inTurn(step: () => Promise<void>): void {
        this.lastStep = this.lastStep.then(step).catch(error => console.warn('The copy of unsaved changes:', error));
    }
}
