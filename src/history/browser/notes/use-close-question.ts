import { useEffect, useRef } from 'react';
import { onBeforeClose } from '../../../platform/browser/windows/before-close.ts';
import { confirmPromise } from '../../../ui/browser/dialog/message-box.tsx';

/** Asks before the window closes while a dialog holds something that isn't stored. */
export function useCloseQuestion(isUnsaved: () => boolean, question: string): void {
    const ask = useRef(isUnsaved);
    ask.current = isUnsaved;
    useEffect(() => {
        const release = onBeforeClose(() => !ask.current() || confirmPromise(question));
        return () => void release();
    }, [question]);
}
