import { type RefObject, useLayoutEffect, useRef } from 'react';

const TIME = 150;

/** Lets what has moved in a list slide to its new place, and what is new appear. The change itself never waits for it. */
export function useListMotion(list: RefObject<HTMLElement | null>, isComplete: boolean): void {
    const places = useRef<Map<string, number>>(undefined);
    useLayoutEffect(() => {
        const before = places.current;
        places.current = undefined;
        if (!isComplete) return;
        const elements = [...(list.current?.children ?? [])] as HTMLElement[];
        places.current = new Map(elements.map(element => [element.dataset.element!, element.offsetTop]));
        // Only a change of the order is shown: rows that fold or grow must not swim.
        if (!before || [...before.keys()].join() === [...places.current.keys()].join() || matchMedia('(prefers-reduced-motion)').matches) return;
        for (const element of elements) {
            const top = before.get(element.dataset.element!);
            if (top === undefined) element.animate({ opacity: [0, 1] }, TIME);
            else if (top !== element.offsetTop) element.animate({ transform: [`translateY(${top - element.offsetTop}px)`, 'none'] }, { duration: TIME, easing: 'ease-out' });
        }
    });
}
