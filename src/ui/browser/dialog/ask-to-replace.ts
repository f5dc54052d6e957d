import { confirmPromise } from './message-box.tsx';

/**
 * Asks before something is stored that was edited from an older state: somebody has changed it in another window. Fails when the
 * user doesn't want to replace that, and whoever asked still has his text.
 */
export async function askToReplace(what: string, { before, now, text }: { before: string; now: string; text?: string }): Promise<void> {
    if (now === before || now === text) return;
    if (await confirmPromise(`The ${what} has been changed in another window meanwhile.`, 'Do you want to replace it by what you have written?')) return;
    throw new Error(`The ${what} was not stored. It stays as it was changed in the other window.`);
}
