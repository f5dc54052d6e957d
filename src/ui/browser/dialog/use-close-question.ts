import { useCallback, useEffect, useRef } from 'react';
import { onBeforeClose } from '../../../platform/browser/windows/before-close.ts';
import { confirmPromise } from './message-box.tsx';

/**
 * For a dialog that may hold something that isn't stored: asks before the window closes. Given to the dialog as its
 * `mayDismiss`, the answer asks before that closes too.
 */
export function useCloseQuestion(isUnsaved: () => boolean, question: string): () => Promise<boolean> {
    const latest = useRef(isUnsaved);
    latest.current = isUnsaved;
    const mayClose = useCallback(async () => !latest.current() || confirmPromise(question), [question]);
    useEffect(() => onBeforeClose(mayClose, () => latest.current()), [mayClose]);
    return mayClose;
}
