import { type RefObject, useEffect } from 'react';
import { isWithinReach } from '../../../ui/browser/popover/modality.ts';

/** What has the focus after a click, though letters do nothing there. */
const WITHOUT_LETTERS = 'body, button, [type=checkbox], .history-list';

/** Whoever begins to type where letters do nothing, such as in the history, means this field. */
export function useTyping(field: RefObject<HTMLInputElement | null>): void {
    useEffect(() => {
        const onKeyDown = ({ key, ctrlKey, altKey, metaKey, isComposing }: KeyboardEvent) => {
            const isLetter = key.length === 1 && key !== ' ' && !ctrlKey && !altKey && !metaKey && !isComposing;
            if (!isLetter || !document.activeElement?.matches(WITHOUT_LETTERS)) return;
            const { current } = field;
            if (current && isWithinReach(current)) current.focus();
        };
        // A shortcut of the user that has this key ends the event's way before.
        window.addEventListener('keydown', onKeyDown);
        return () => window.removeEventListener('keydown', onKeyDown);
    }, [field]);
}
