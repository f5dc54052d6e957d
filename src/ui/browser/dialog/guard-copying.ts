import { onBeforeClose } from '../../../platform/browser/windows/before-close.ts';
import { confirmPromise } from './message-box.tsx';

/** For copies that the user relies on: asks before the window closes while they are being made. */
export async function guardCopying<Result>(copy: () => Promise<Result>): Promise<Result> {
    const ask = () => confirmPromise('Something is still being copied.', 'It may remain unfinished. Do you want to close all the same?');
    const release = onBeforeClose(ask, () => true);
    try {
        return await copy();
    } finally {
        release();
    }
}
