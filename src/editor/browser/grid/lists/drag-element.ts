/*
 * Lets the user drag an element of a list to another index. All siblings are measured once at the
 * start; each move then shifts them with CSS transforms and works out the new index. The order in
 * the document stays as it is during the drag: only at the end is the caller's `move` asked to
 * change the list.
 */
import { type RefObject, useEffect, useRef } from 'react';
import { Draggable } from '../../../../ui/browser/drag/draggable.ts';

/** So far the pointer goes before an element moves: a press alone is none. */
const START = 4;

interface Drag {
    element: HTMLElement;
    /**
     * Layout positions from the start of the drag, which the transforms don't alter.
     */
    siblings: { element: HTMLElement; top: number; height: number }[];
    from: number;
    to: number;
}

/** Drags an element of a list by its handle. The others make room; a drag that is cancelled changes nothing. */
export function useElementDrag(handle: RefObject<HTMLElement | null>, move: (to: number) => void, isEnabled: boolean): void {
    // The ref lets a running drag call the newest `move`, without attaching the handle again on
    // each drawing.
    const latest = useRef(move);
    latest.current = move;
    useEffect(() => {
        if (!isEnabled) return;
        const draggable = new Draggable<Drag>({ onDragStart: () => startDrag(handle.current!), onDragMove: (_event, _dx, dy, drag) => moveDrag(drag, dy), onDragEnd });
        function onDragEnd(_event: unknown, isCancelled: boolean, drag: Drag) {
            // The styles go first, also after a cancelled drag, so that no element stays shifted
            // once the list has its new order.
            for (const { element } of drag.siblings) element.style.transform = element.style.transition = '';
            drag.element.classList.remove('property-element-dragged');
            if (!isCancelled && drag.to !== drag.from) latest.current(drag.to);
        }
        draggable.cursor = 'grabbing';
        draggable.attach(handle.current);
        return () => draggable.attach(null);
    }, [handle, isEnabled]);
}

function startDrag(handle: HTMLElement): Drag {
    const element = handle.closest<HTMLElement>('[data-element]')!;
    // All children of the parent count, so it may hold nothing but elements: the index found here
    // is used as an index in the list.
    const siblings = ([...element.parentElement!.children] as HTMLElement[]).map(element => ({ element, top: element.offsetTop, height: element.offsetHeight }));
    const from = siblings.findIndex(sibling => sibling.element === element);
    return { element, siblings, from, to: from };
}

function moveDrag(drag: Drag, dy: number): void {
    const { element, siblings, from } = drag;
    // Small distances still count once another place was reached; otherwise the siblings wouldn't
    // close up when the pointer returns.
    if (Math.abs(dy) < START && drag.to === from) return;
    element.classList.add('property-element-dragged');
    element.style.transform = `translateY(${dy}px)`;
    const own = siblings[from]!;
    // With heights of 20 and tops 0, 24 and 48, dragging the first by 30 puts its middle at 40.
    // That is below the end of the first (20) but above that of the second (44), so the new index
    // is 1. Past the last end nothing is found, which means the last place.
    const middle = own.top + own.height / 2 + dy;
    const under = siblings.findIndex(({ top, height }) => middle < top + height);
    drag.to = under < 0 ? siblings.length - 1 : under;
    siblings.forEach((sibling, index) => {
        if (index === from) return;
        // Those between the old and the new place move by the dragged height, up when it goes down
        // and down when it goes up.
        const gives = index > from && index <= drag.to ? -own.height : index < from && index >= drag.to ? own.height : 0;
        sibling.element.style.transition = 'transform var(--fast)';
        sibling.element.style.transform = gives ? `translateY(${gives}px)` : '';
    });
}
