import { useCallback, useEffect, useRef } from 'react';
import { onBeforeClose } from '../../../platform/browser/windows/before-close.ts';
import { confirmPromise } from './message-box.tsx';

/**
 * For a dialog that may hold something that isn't stored: asks before the window closes. Given to the dialog as its
 * `mayDismiss`, the answer asks before that closes too. `giveUp` is called when the user agrees.
 */
export function useCloseQuestion(isUnsaved: () => boolean, question: string, giveUp: () => unknown = () => {}): () => Promise<boolean> {
    const latest = useRef({ isUnsaved, giveUp });
    latest.current = { isUnsaved, giveUp };
    const mayClose = useCallback(async () => {
        if (!latest.current.isUnsaved()) return true;
        if (!(await confirmPromise(question))) return false;
        await latest.current.giveUp();
        return true;
    }, [question]);
    useEffect(() => onBeforeClose(mayClose, () => latest.current.isUnsaved()), [mayClose]);
    return mayClose;
}
