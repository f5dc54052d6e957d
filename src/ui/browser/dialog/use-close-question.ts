import { type RefObject, useEffect, useRef, useState } from 'react';
import { onBeforeClose } from '../../../platform/browser/windows/before-close.ts';
import { confirmPromise } from './message-box.tsx';

/**
 * For a dialog that may hold something that isn't stored: asks before Escape closes it, and before the window closes.
 * `content` is an element in the dialog; `open` is the dialog's own property.
 */
export function useCloseQuestion(isUnsaved: () => boolean, question: string): { content: RefObject<HTMLDivElement | null>; open: boolean } {
    const content = useRef<HTMLDivElement>(null);
    const [open, setOpen] = useState(true);
    const latest = useRef(isUnsaved);
    latest.current = isUnsaved;
    useEffect(() => {
        const mayClose = async () => !latest.current() || confirmPromise(question);
        const release = onBeforeClose(mayClose, () => latest.current());
        const form = content.current!.closest('form')!;
        const onKey = async (event: KeyboardEvent) => {
            // In the field for a link it leaves only that, and code editors take the first one.
            if (event.key !== 'Escape' || event.defaultPrevented || (event.target as Element).closest('.rich-text-link') || !latest.current()) return;
            event.preventDefault();
            if (await mayClose()) setOpen(false);
        };
        form.addEventListener('keydown', onKey);
        return () => {
            release();
            form.removeEventListener('keydown', onKey);
        };
    }, [question]);
    return { content, open };
}
