import { autorun, runInAction } from 'mobx';
import { type ReactNode, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { rectEqual } from '../../../base/common/geometry.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Transform } from '../../common/drawing/transform.ts';
import { Drawing, DrawingContext } from './drawing.ts';
import { DrawingProgress } from './drawing-progress.tsx';
import { measureDrawn } from './measure-geometry.ts';
import { Mover } from './mover.ts';
import { STYLED } from './style-sheets.ts';
import './canvas-surface.css';

interface Props {
    /** Read anew whenever it changes. */
    getTransform(): Transform;
    /** What has to fit: the surface is at least as large. */
    bounds: ObjectRect;
    children: ReactNode;
}

/**
 * The moving ground of a canvas. What it holds stands in page coordinates and is drawn once: panning and zooming change one transform,
 * and no view. It has a real size and an opaque ground, so that the browser can keep its picture.
 */
export function CanvasSurface({ getTransform, bounds: { left, top, width, height }, children }: Props) {
    const surface = useRef<HTMLDivElement>(null);
    const [drawing] = useState(() => new Drawing());
    useLayoutEffect(() => {
        const mover = new Mover(surface.current!);
        let isPlaced = false;
        const stop = autorun(() => {
            const transform = getTransform();
            const { scale } = transform;
            const origin = transform.pageToOffsetPoint({ x: 0, y: 0 });
            // The origin is on a whole pixel, and with it, at most scales, all that is drawn.
            const [x, y] = [Math.round(origin.x) + left * scale, Math.round(origin.y) + top * scale];
            const place = `translate3d(${x}px, ${y}px, 0) scale(${scale})`;
            if (isPlaced) mover.move(place);
            else mover.place(place);
            isPlaced = true;
            surface.current!.classList.toggle('shows-single-pixels', scale >= 2);
        });
        // The primary button selects and drags.
        const onPress = ({ button }: PointerEvent) => button !== 0 && mover.prepare();
        const canvas = surface.current!.parentElement!;
        canvas.addEventListener('pointerdown', onPress, true);
        return () => {
            canvas.removeEventListener('pointerdown', onPress, true);
            stop();
            mover.settle();
        };
    }, [getTransform, left, top]);
    return (
        <DrawingContext value={drawing}>
            <div ref={surface} className={`qel-canvas ${STYLED}`} style={{ width, height }}>
                <div className="canvas-origin" style={{ position: 'absolute', left: -left, top: -top }}>{children}</div>
            </div>
            <DrawingProgress drawing={drawing} />
        </DrawingContext>
    );
}

/** How high the window was when the transform was told. */
const windowHeights = new WeakMap<Transform, number>();

/** A panel that opens or closes below a canvas moves its lower edge alone. */
const isMovedBelow = (transform: Transform, { left, top, width }: ObjectRect): boolean => {
    const { clientRect: last } = transform;
    return !transform.isLinked && windowHeights.get(transform) === innerHeight && last.left === left && last.top === top && last.width === width;
};

/** So much is in sight to the left of a page whose left edge would have gone, in pixels. */
const EDGE_MARGIN = 20;

/** Views that were moved for the left edge of their page: how far, and where they have been since. */
const movedViews = new WeakMap<Transform, { by: number; x: number }>();

const getLeftEdge = (transform: Transform): number => transform.pageToOffsetPoint({ x: 0, y: 0 }).x;

/**
 * What is in the middle stays there, unless the left edge of the page would go out of sight, as when a panel opens at the side. When it
 * closes, the view is where it was.
 */
function setClientRect(transform: Transform, rect: ObjectRect): void {
    const edge = getLeftEdge(transform);
    const isEdgeSeen = !transform.isLinked && edge >= 0 && edge < transform.clientRect.width;
    const moved = movedViews.get(transform);
    if (moved?.x === transform.translate.x) transform.translateBy({ x: -moved.by, y: 0 });
    transform.clientRect = rect;
    const by = isEdgeSeen ? Math.min(edge, EDGE_MARGIN) - getLeftEdge(transform) : 0;
    movedViews.delete(transform);
    if (by <= 0) return;
    transform.translateBy({ x: by, y: 0 });
    movedViews.set(transform, { by, x: transform.translate.x });
}

/** Tells the transform where its canvas is in the window. */
export function updateClientRect(element: HTMLElement, transform: Transform): void {
    const { left, top, width, height } = element.getBoundingClientRect();
    const rect = { left, top, width, height };
    // A hidden canvas keeps its last place.
    if (width <= 1 || height <= 1 || rectEqual(rect, transform.clientRect)) return;
    runInAction(() => {
        // The view is measured from the middle: what is shown would move under the user's eyes.
        if (isMovedBelow(transform, rect)) transform.translateBy({ x: 0, y: (transform.clientRect.height - height) / 2 });
        setClientRect(transform, rect);
    });
    windowHeights.set(transform, innerHeight);
}

/** Does so whenever the canvas changes its size; other moves are noticed when the pointer comes. */
export function useClientRect(element: RefObject<HTMLElement | null>, getTransform: () => Transform): void {
    useLayoutEffect(() => updateClientRect(element.current!, getTransform()), [element, getTransform]);
    useEffect(() => {
        const update = () => {
            updateClientRect(element.current!, getTransform());
            // What was drawn while the canvas was hidden.
            measureDrawn();
        };
        const observer = new ResizeObserver(update);
        observer.observe(element.current!);
        addEventListener('resize', update);
        return () => {
            observer.disconnect();
            removeEventListener('resize', update);
        };
    }, [element, getTransform]);
}
