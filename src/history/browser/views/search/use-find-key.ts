import { type RefObject, useEffect } from 'react';
import { flushSync } from 'react-dom';
import { isWithinReach } from '../../../../ui/browser/popover/modality.ts';
import type { SideDockComponent2 } from '../../../../ui/browser/side-dock/side-dock.tsx';

/** Ctrl+F leads to the search box beside the history that is shown; `content` is what the side dock stands beside. */
export function useFindKey(content: RefObject<HTMLElement | null>, dock: RefObject<SideDockComponent2 | null>): void {
    useEffect(() => {
        const onKeyDown = (event: KeyboardEvent) => {
            const { ctrlKey, metaKey, shiftKey, altKey, key } = event;
            if (key.toLowerCase() !== 'f' || !(ctrlKey || metaKey) || shiftKey || altKey) return;
            const view = content.current;
            if (!dock.current || !view || !isWithinReach(view)) return;
            if (!dock.current.isOpen) flushSync(() => dock.current!.toggleIsOpen());
            const box = view.closest('.side-dock')!.querySelector<HTMLInputElement>('.side-dock-header input')!;
            box.focus();
            box.select();
        };
        // A shortcut of the user that has these keys ends the event's way before.
        window.addEventListener('keydown', onKeyDown);
        return () => window.removeEventListener('keydown', onKeyDown);
    }, [content, dock]);
}
