import { mainProcess } from '../messages/main-process.ts';

/** Answers whether the window may close; what it has to save is saved by then. */
type Ask = () => boolean | Promise<boolean>;

/** The parts of the page that are asked, and how to see at once whether they hold something that would be lost. */
const asked = new Map<Ask, (() => boolean) | undefined>();
let asking: Promise<boolean> | undefined;
let isLeaving = false;

/**
 * Lets a part of the page be asked before the window closes or loads its page again. A page in the user's own browser can't
 * wait for answers: there the browser asks, if the part `isUnsaved`.
 */
export function onBeforeClose(ask: Ask, isUnsaved?: () => boolean): () => void {
    asked.set(ask, isUnsaved);
    return () => asked.delete(ask);
}

/** Asks one after the other, the first that refuses ends it. Who asks meanwhile gets the same answer. */
export function mayClose(): Promise<boolean> {
    asking ??= askAll().finally(() => (asking = undefined));
    return asking;
}

async function askAll(): Promise<boolean> {
    blurAll();
    for (const ask of [...asked.keys()]) if (!(await ask())) return false;
    return true;
}

const closing = new Set<() => void>();

/** For what a window leaves to the next start: after it has agreed to close, another one may still refuse, and then all stay. */
export const onClosing = (leave: () => void): void => void closing.add(leave);

export function windowCloses(): void {
    isLeaving = true;
    closing.forEach(leave => leave());
}

/**
 * For what must be done when the page goes, and can be done without waiting: requests still leave, answers don't come. Told whether the
 * page was asked before; a tab of the user's own browser isn't.
 */
export const onLeave = (leave: (wasAsked: boolean) => void): void => addEventListener('pagehide', () => leave(isLeaving));

const keepers = new Set<() => Promise<void>>();

/** For what can be kept without the main process: a page that has lost its connection can save nothing any more. */
export const onLoss = (keep: () => Promise<void>): void => void keepers.add(keep);

/** Completes when the page can be loaded again without a loss. */
export async function keepWithoutConnection(): Promise<void> {
    await Promise.all([...keepers].map(keep => keep()));
}

/** Loads the page again, if nothing in it objects. Without a connection nothing can: what isn't saved comes back in the new page. */
export async function reloadWindow(): Promise<void> {
    if (mainProcess.isLost) {
        blurAll();
        await keepWithoutConnection();
    } else if (!(await mayClose())) return;
    reloadAtOnce();
}

export function reloadAtOnce(): void {
    isLeaving = true;
    location.reload();
}

/** Keeps the browser from leaving the page by itself; a window that is to close is asked properly then. */
export function guardPage(mayLeaveFreely: () => boolean): void {
    addEventListener('beforeunload', event => {
        if (isLeaving) return;
        if (!mayLeaveFreely() || [...asked.values()].some(isUnsaved => isUnsaved?.())) event.preventDefault();
    });
}

/** Takes the focus from every element, so that fields that take their value over when they lose it do so now. */
export function blurAll(): void {
    const field = document.createElement('input');
    field.style.position = 'fixed';
    field.style.opacity = '0';
    document.body.append(field);
    field.focus({ preventScroll: true });
    field.remove();
}

/** The same for the field alone in which the user is, and who stays there. */
export function takeOverField(): void {
    const field = document.activeElement;
    if (!(field instanceof HTMLInputElement)) return;
    field.blur();
    field.focus({ preventScroll: true });
}
