/*
 * Runs a long task of the main process behind a toast that goes from a loading state to success,
 * failure or nothing. The caller's function gets a number for its work and passes it to the
 * service, whose progress events carry it back. Errors end here: they are logged and told in the
 * toast, and the caller sees undefined.
 */
import type { ReactNode } from 'react';
import { messageOf } from '../../base/common/error-message.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { Button } from '../../ui/browser/action/button.tsx';
import { guardCopying } from '../../ui/browser/dialog/guard-copying.ts';
import { dismiss, info, update } from '../../ui/browser/toast/toast.tsx';
import { ERROR, SUCCESS } from '../../ui/browser/toast/toasts.ts';
import { type NotebookProgress, notebookProgressEvent } from '../common/notebooks-service.ts';
import './show-work.css';

interface WorkTexts<Result> {
    start: string;
    /** What is being done now. */
    describe?: (progress: NotebookProgress) => string;
    /** Nothing: there is nothing to tell. */
    end: (result: Result) => ReactNode;
    /**
     * Gets the message of the error and answers the whole text of the toast.
     */
    fail: (reason: string) => string;
}

/**
 * Counts up within this window, so that works running side by side have different numbers.
 */
let lastWork = 0;

/** Does what takes long, with a toast that tells how far it is and how it ended. Answers nothing when it has failed. */
export async function showWork<Result>(run: (work: number) => Promise<Result>, { start, describe, end, fail }: WorkTexts<Result>): Promise<Result | undefined> {
    const work = ++lastWork;
    const toast = info(start, { autoClose: false, closeButton: false, closeOnClick: false, isLoading: true, hideProgressBar: false, progress: 0 });
    // Watched before the task starts, so the first progress isn't missed. The event arrives for
    // every work: with 1 and 2 under way, the toast of 2 skips what belongs to 1.
    const unwatch = mainProcess.on(notebookProgressEvent, progress => {
        if (progress.work === work) update(toast, { progress: progress.done, ...(describe && { render: describe(progress) }) });
    });
    // Undoes what the loading toast had set, so that the user can close it again.
    const ended = { isLoading: false, closeButton: true, closeOnClick: true, hideProgressBar: true };
    try {
        const result = await guardCopying(() => run(work));
        const render = end(result);
        // Since this runs inside the try, an error thrown by end is told as a failure too.
        if (render) update(toast, { ...ended, type: SUCCESS, render, autoClose: 8000 });
        else dismiss(toast);
        return result;
    } catch (error) {
        console.error(error);
        update(toast, { ...ended, type: ERROR, render: fail(messageOf(error)), autoClose: 5000 });
        return undefined;
    } finally {
        // Runs after success and failure alike; without it each work would leave a listener
        // behind.
        unwatch();
    }
}

/** A text, and what the user may want next. */
export const WorkDone = ({ text, next, onNext }: { text: string; next: string; onNext: () => void }) => (
    <div className="work-done">
        {text}
        <Button size="small" onClick={onNext}>
            {next}
        </Button>
    </div>
);
