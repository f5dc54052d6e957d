import { untracked } from 'mobx';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/drawing/flow-context.ts';
import { getDrawnRect } from '../../common/drawing/drawn-rect.ts';
import { getWidgetParent } from '../../common/widgets/widget-parent.ts';

/*
 * A large page that is shown again comes sooner when the browser lays out and paints only what is in view. Where the other components and
 * their connectors are is known from the last time; their contents come in the moments after the first picture.
 */

/** The style with which such a component is drawn at first. */
export const LATE_CONTENT = { contentVisibility: 'hidden' };

/**
 * With each picture so many more, or a quarter of what is left. Fewer would make no picture much sooner, and all of them later: each picture
 * takes as long as all that is there.
 */
const BATCH = 48;

/** With what tells whether they are still out of view. */
const late = new Map<HTMLElement, () => boolean>();
const complete = new WeakSet<HTMLElement>();
const waiting: (() => void)[] = [];

/** Whether nobody will see the component in the first picture. Those inside others come with them. */
export const isOutOfView = (component: Component, flowContext: FlowContext): boolean =>
    untracked(() => component.geometry !== undefined && getWidgetParent(component) === flowContext.flow) && !isInView(component, flowContext);

/** As far as the size is known. */
export const isInView = (component: Component, { viewState: { transform } }: FlowContext): boolean =>
    untracked(() => {
        const { left, top, width, height } = getDrawnRect(component);
        const { scale, translate } = transform;
        // The canvas has the flow's origin in its middle, and is smaller than the window.
        const isIn = (start: number, size: number, shift: number, whole: number) =>
            (start + size) * scale + shift > -whole / 2 && start * scale + shift < whole / 2;
        return isIn(left, width, translate.x, innerWidth) && isIn(top, height, translate.y, innerHeight);
    });

export function drawContentLater(element: HTMLElement, isStillOut: () => boolean): void {
    if (complete.has(element)) return;
    complete.add(element);
    if (late.size === 0) requestAnimationFrame(() => requestAnimationFrame(drawSome));
    late.set(element, isStillOut);
}

/** First those to which the user has come meanwhile. */
function drawSome(): void {
    const order = Array.from(late, ([element, isStillOut]) => ({ element, rank: Number(isStillOut()) })).sort((a, b) => a.rank - b.rank);
    for (const { element } of order.slice(0, Math.max(BATCH, order.length >> 2))) {
        late.delete(element);
        element.style.contentVisibility = '';
    }
    if (late.size > 0) requestAnimationFrame(drawSome);
    else for (const work of waiting.splice(0)) work();
}

/** Whether the element, or what is around it, has no contents yet: its size says nothing then. */
export function isContentLate(element: HTMLElement): boolean {
    if (late.size === 0) return false;
    for (let node: HTMLElement | null = element; node; node = node.parentElement) if (late.has(node)) return true;
    return false;
}

/** At once, or when all contents have come. */
export function whenContentsAreDrawn(work: () => void): void {
    if (late.size > 0) waiting.push(work);
    else work();
}
