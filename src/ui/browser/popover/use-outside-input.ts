import { type RefObject, useEffect, useRef } from 'react';

export interface OutsideInput {
    /** At a press anywhere but in the box. */
    onPress: (event: Event) => void;
    /** By the names of keys, wherever they are pressed: they do nothing else then. */
    keys: Record<string, (() => void) | undefined>;
}

/** What the user does reaches a box over the page before everything else. */
export function useOutsideInput(box: RefObject<HTMLElement | null>, input: OutsideInput): void {
    const current = useRef(input);
    current.current = input;
    useEffect(() => {
        const onPress = (event: Event) => {
            if (!box.current!.contains(event.target as Node)) current.current.onPress(event);
        };
        const onKeyDown = (event: KeyboardEvent) => {
            const act = current.current.keys[event.key];
            if (!act) return;
            event.preventDefault();
            event.stopPropagation();
            act();
        };
        addEventListener('pointerdown', onPress, true);
        addEventListener('keydown', onKeyDown, true);
        return () => {
            removeEventListener('pointerdown', onPress, true);
            removeEventListener('keydown', onKeyDown, true);
        };
    }, []);
}
