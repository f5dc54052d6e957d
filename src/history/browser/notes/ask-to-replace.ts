import { confirmPromise } from '../../../ui/browser/dialog/message-box.tsx';

/**
 * Asks before a note is stored that was edited from an older one: somebody has changed it in another window. Fails when the
 * user doesn't want to replace that, and the dialog still has his text.
 */
export async function askToReplace({ before, now, text }: { before: string; now: string; text: string }): Promise<void> {
    if (now === before || now === text) return;
    if (await confirmPromise('The note has been changed in another window meanwhile.', 'Do you want to replace it by what you have written?')) return;
    throw new Error('The note was not stored. It stays as it was changed in the other window.');
}
