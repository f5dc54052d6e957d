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
        const after = (places.current = new Map(elements.map(element => [element.dataset.element!, element.offsetTop])));
        // Only a change of the order is shown: rows that fold or grow must not swim.
        if (!before || [...before.keys()].join() === [...after.keys()].join() || matchMedia('(prefers-reduced-motion)').matches) return;
        const { top } = list.current!.getBoundingClientRect();
        const isNear = (place: number) => Math.abs(top + place) < innerHeight;
        // Nothing is measured from here on: each animation would have the whole list laid out anew for that.
        for (const element of elements) {
            const [from, to] = [before.get(element.dataset.element!), after.get(element.dataset.element!)!];
            if (from === to || !(isNear(to) || (from !== undefined && isNear(from)))) continue;
            if (from === undefined) element.animate({ opacity: [0, 1] }, TIME);
            else element.animate({ transform: [`translateY(${from - to}px)`, 'none'] }, { duration: TIME, easing: 'ease-out' });
        }
    });
}
