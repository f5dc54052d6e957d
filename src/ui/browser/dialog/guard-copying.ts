import { onBeforeClose } from '../../../platform/browser/windows/before-close.ts';
import { confirmPromise } from './message-box.tsx';

const COPYING = ['Something is still being copied.', 'It may remain unfinished.'] as const;

/** For copies that the user relies on: asks before the window closes while they are being made. What is going on can be told better at each moment. */
export async function guardCopying<Result>(copy: () => Promise<Result>, describe?: () => readonly [what: string, risk: string] | undefined): Promise<Result> {
    const ask = () => {
        const [what, risk] = describe?.() ?? COPYING;
        return confirmPromise(what, `${risk} Do you want to close all the same?`);
    };
    const release = onBeforeClose(ask, () => true);
    try {
        return await copy();
    } finally {
        release();
    }
}
