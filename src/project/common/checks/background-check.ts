import { reaction } from 'mobx';
import type { Message } from '../model/message.ts';
import { Section } from '../messages/output-sections.ts';
import type { ProjectStore } from '../store/project-store.ts';
import { workInSlices } from '../work-in-slices.ts';
import { checkObject } from './check-object.ts';

/** How long after a change a check begins, in milliseconds. */
const CHECK_DELAY = 100;

/** Keeps the Checks section true while the project changes. The answer ends that. */
export function startBackgroundCheck(store: ProjectStore): () => void {
    let stop = () => {};
    const disposeReaction = reaction(
        // Also when another project has changed that this one uses.
        () => (store.backgroundCheckEnabled && store.project ? [store.lastRevision, store.openProjectsManager.openProjects] : undefined),
        isWanted => {
            stop();
            if (isWanted) stop = checkLater(store);
            else store.outputSectionsStore.setLoading(Section.CHECKS, false);
        },
        { fireImmediately: true }
    );
    return () => {
        disposeReaction();
        stop();
    };
}

function checkLater(store: ProjectStore): () => void {
    const abort = new AbortController();
    store.outputSectionsStore.setLoading(Section.CHECKS, true);
    const timer = setTimeout(() => void backgroundCheck(store, abort.signal), CHECK_DELAY);
    return () => {
        clearTimeout(timer);
        abort.abort();
    };
}

/** Checks the whole project in slices and shows what it finds. When it is aborted the section stays as it was. */
export async function backgroundCheck(store: ProjectStore, signal?: AbortSignal): Promise<void> {
    const sections = store.outputSectionsStore;
    sections.setLoading(Section.CHECKS, true);
    store.fileFacts.forget();
    let messages: Message[];
    let known: number;
    // Files are looked up while the check runs, for it or for one before; what it took for granted is looked at again.
    do {
        known = store.fileFacts.revision;
        messages = await checkInSlices(store, signal);
        await store.fileFacts.settled();
    } while (!signal?.aborted && known !== store.fileFacts.revision);
    if (signal?.aborted) return;
    sections.setMessages(Section.CHECKS, messages);
    sections.setLoading(Section.CHECKS, false);
}

function checkInSlices(store: ProjectStore, signal: AbortSignal | undefined): Promise<Message[]> {
    return new Promise(resolve => {
        const messages: Message[] = [];
        const stop = workInSlices(collect(store, messages), () => resolve(messages));
        signal?.addEventListener('abort', () => {
            stop();
            resolve(messages);
        });
    });
}

function* collect(store: ProjectStore, messages: Message[]): Generator<void> {
    if (!store.project) return;
    const root = yield* checkObject(store.project);
    // The project itself gets no group.
    messages.push(...(root?.messages ?? []));
}
