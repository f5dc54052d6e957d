/*
 * Renders its children into the page's body and places them by hand: after each render the box is
 * measured, `place` works out a spot in the window, and the result goes straight into the
 * element's style, without another render.
 */
import { useLayoutEffect, useRef, type ReactNode, type SyntheticEvent } from 'react';
import { createPortal } from 'react-dom';
import { place, type Box, type Placement } from './place.ts';
import './floating.css';

/**
 * React events bubble along the component tree, even out of a portal: without this a click in the
 * box would also reach the handlers of the component that opened it.
 */
const stop = (event: SyntheticEvent) => event.stopPropagation();

/** A box that floats over the page beside its anchor, whatever clips or scrolls around it. Its events end at its edge. */
export function Floating({ anchor, placement, gap, children }: { anchor: () => Box; placement: Placement; gap?: number; children: ReactNode }) {
    const box = useRef<HTMLDivElement>(null);
    // Has no dependency list on purpose: each render may bring another anchor, placement or
    // content. It runs before the browser paints, so the box isn't seen in a wrong place.
    useLayoutEffect(() => {
        const element = box.current!;
        const update = () => {
            const size = { width: element.offsetWidth, height: element.offsetHeight };
            const { left, top } = place(anchor(), size, { width: innerWidth, height: innerHeight }, placement, gap);
            element.style.left = `${left}px`;
            element.style.top = `${top}px`;
        };
        update();
        // Content can change its size without a render of this component.
        const observer = new ResizeObserver(update);
        observer.observe(element);
        addEventListener('resize', update);
        return () => {
            observer.disconnect();
            removeEventListener('resize', update);
        };
    });
    return createPortal(
        <div
            ref={box}
            className="floating"
            data-overlay
            onClick={stop}
            onDoubleClick={stop}
            onMouseDown={stop}
            onPointerDown={stop}
            onKeyDown={stop}
            onContextMenu={stop}
        >
            {children}
        </div>,
        document.body
    );
}
