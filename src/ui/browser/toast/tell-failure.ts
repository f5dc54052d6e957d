import { FailureOf, messageOf } from '../../../base/common/error-message.ts';
import { error as showError } from './toast.tsx';

/** Does what the user asked for; if that fails, a toast says why. A dialog that he cancels fails without a reason. Answers whether it was done. */
export async function tellFailure(work: () => unknown): Promise<boolean> {
    try {
        await work();
        return true;
    } catch (error) {
        if (error !== undefined) showFailure(error);
        return false;
    }
}

/** Tells the user why something has failed, and the console where. */
export function showFailure(error: unknown): void {
    console.error(error);
    showError(messageOf(error), ...(error instanceof FailureOf ? [{ matter: error.matter }] : []));
}
