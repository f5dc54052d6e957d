import { autorun, runInAction } from 'mobx';
import { type ReactNode, type Ref, useEffect, useImperativeHandle, useLayoutEffect, useRef } from 'react';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Transform } from '../../common/drawing/transform.ts';
import './canvas-surface.css';

interface Props {
    /** Read anew whenever it changes. */
    getTransform(): Transform;
    /** What has to fit: the surface is at least as large. */
    bounds: ObjectRect;
    children: ReactNode;
    element?: Ref<HTMLDivElement>;
}

/** While the view moves, the browser shows the picture that it has; this long after that, in milliseconds, it draws a sharp one. */
const SETTLE_TIME = 150;

/**
 * The moving ground of a canvas. What it holds stands in page coordinates and is drawn once: panning and zooming change one transform,
 * and no view. It has a real size and an opaque ground, so that the browser can keep its picture.
 */
export function CanvasSurface({ getTransform, bounds, children, element }: Props) {
    const surface = useRef<HTMLDivElement>(null);
    useImperativeHandle(element, () => surface.current!);
    const place = useRef(bounds);
    place.current = bounds;
    const { left, top, width, height } = bounds;
    useLayoutEffect(() => {
        const mover = new Mover(surface.current!);
        const stop = autorun(() => {
            const transform = getTransform();
            const { x, y } = transform.pageToOffsetPoint({ x: place.current.left, y: place.current.top });
            mover.move(`translate3d(${x}px, ${y}px, 0) scale(${transform.scale})`);
        });
        return () => {
            stop();
            mover.settle();
        };
    }, [getTransform, left, top]);
    return (
        <div ref={surface} className="qel-canvas" style={{ width, height }}>
            <div style={{ position: 'absolute', left: -left, top: -top }}>{children}</div>
        </div>
    );
}

/** Moves an element by an animation that stands still: the browser then skips all that it does for a changed style. */
class Mover {
    #animation: Animation | undefined;
    #last = '';
    #timer: ReturnType<typeof setTimeout> | undefined;

    constructor(private readonly element: HTMLElement) {}

    move(transform: string): void {
        const isFirst = this.#last === '';
        this.#last = transform;
        if (isFirst) return this.settle();
        const frames = [{ transform }, { transform }];
        if (this.#animation) (this.#animation.effect as KeyframeEffect).setKeyframes(frames);
        else this.#animation = this.element.animate(frames, { duration: 1e9, fill: 'both' });
        clearTimeout(this.#timer);
        this.#timer = setTimeout(() => this.settle(), SETTLE_TIME);
    }

    settle(): void {
        clearTimeout(this.#timer);
        this.element.style.transform = this.#last;
        this.#animation?.cancel();
        this.#animation = undefined;
    }
}

/** Tells the transform where its canvas is in the window, for as long as the view is there. */
export function useClientRect(element: { readonly current: HTMLElement | null }, getTransform: () => Transform): void {
    useEffect(() => {
        const update = () => {
            const { left, top, width, height } = element.current!.getBoundingClientRect();
            if (width && height) runInAction(() => (getTransform().clientRect = { left, top, width, height }));
        };
        update();
        const observer = new ResizeObserver(update);
        observer.observe(element.current!);
        addEventListener('resize', update);
        return () => {
            observer.disconnect();
            removeEventListener('resize', update);
        };
    }, [element, getTransform]);
}
