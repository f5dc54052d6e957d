/*
 * Lets the pointer drag the view of a canvas and hands wheel turns to a ViewWheel. At the start of
 * a drag, press decides whether it moves the view; a right press that stays short ends in
 * openMenu. The listeners are attached once per element and reach the caller's functions through a
 * ref.
 */
import { type RefObject, useEffect, useRef } from 'react';
import type { Transform } from '../../../pages/common/drawing/transform.ts';
import { Draggable } from '../../../ui/browser/drag/draggable.ts';
import { buttonsOf, MIDDLE_BUTTON, RIGHT_BUTTON } from '../../../ui/browser/keys-and-buttons.ts';
import { LONGEST_WITH_MENU } from './press-rules.ts';
import { ViewWheel } from './view/view-wheel.ts';

interface Pointer {
    getTransform(): Transform;
    /** Answers whether dragging on moves the view. */
    press(event: PointerEvent): boolean;
    doubleClick(): void;
    /** The right button was pressed and released, and the view has hardly moved. */
    openMenu?(event: PointerEvent): void;
}

/** For canvases on which nothing is changed: wheel and pointer move the view. */
export function usePointer(element: RefObject<HTMLElement | null>, pointer: Pointer): void {
    const latest = useRef(pointer);
    // Renewed at each render, because the listeners outlive it and would otherwise keep calling
    // the functions of the first one.
    latest.current = pointer;
    useEffect(() => {
        const canvas = element.current!;
        const getTransform = () => latest.current.getTransform();
        const wheel = new ViewWheel(canvas, getTransform);
        // Who holds the wheel pressed turns it unawares.
        const onWheel = (event: WheelEvent) => event.buttons !== MIDDLE_BUTTON && wheel.turn(event);
        const draggable = new Draggable({
            onDragStart: event => (latest.current.press(event) ? { x: 0, y: 0, wantsMenu: buttonsOf(event) === RIGHT_BUTTON } : undefined),
            onDragMove: (_event, dx, dy, moved) => {
                if (!moved) return;
                // The distances count from the start of the drag, and moved holds what has been
                // applied already. If dx goes from 10 to 15, the view moves by 5 more.
                getTransform().translateBy({ x: dx - moved.x, y: dy - moved.y });
                // Once the pointer has been too far away, wantsMenu stays false, even if it comes
                // back to where it started.
                Object.assign(moved, { x: dx, y: dy, wantsMenu: moved.wantsMenu && Math.hypot(dx, dy) <= LONGEST_WITH_MENU });
            },
            onDragEnd: (event, cancelled, moved) => {
                if (event && !cancelled && moved?.wantsMenu) latest.current.openMenu?.(event);
            },
            onDraggableWheel: onWheel
        });
        const onDoubleClick = () => latest.current.doubleClick();
        draggable.attach(canvas);
        canvas.addEventListener('dblclick', onDoubleClick);
        // A passive listener could not keep the browser from scrolling or zooming the page itself.
        canvas.addEventListener('wheel', onWheel, { passive: false });
        return () => {
            draggable.attach(null);
            canvas.removeEventListener('dblclick', onDoubleClick);
            canvas.removeEventListener('wheel', onWheel);
        };
    }, [element]);
}
