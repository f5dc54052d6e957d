import { untracked } from 'mobx';
import { flushSync } from 'react-dom';
import type { Component } from '../../common/components/component.ts';
import type { FlowContext } from '../../common/components/flow-context.ts';
import { getDrawnRect } from '../../common/drawing/drawn-rect.ts';
import { getWidgetParent } from '../../common/widgets/widget-parent.ts';
import { isDrawingUnderWay } from './drawing.ts';

/*
 * A large page that is shown again comes sooner when only what is in view is drawn. Where the other components and their connectors are is
 * known from the last time; their contents come in the moments after that.
 */

/** The style with which such a component is drawn at first. */
export const LATE_CONTENT = { display: 'none' };

/**
 * With each picture so many more, or a quarter of what is left. Fewer would make no picture much sooner, and all of them later: each picture
 * takes as long as all that is there.
 */
const BATCH = 100;

interface Late {
    isStillOut(): boolean;
    /** Lets the view draw the contents. */
    show(): void;
}

const late = new Set<Late>();
/** These, and those that are being drawn. */
let missing = 0;
const waiting: (() => void)[] = [];
let isUnderWay = false;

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

/** Answers what is to be called when the contents are there, or aren't wanted any more. */
export function drawContentLater(content: Late): () => void {
    if (!isUnderWay) requestAnimationFrame(() => requestAnimationFrame(drawSome));
    isUnderWay = true;
    late.add(content);
    missing++;
    return () => {
        late.delete(content);
        if (--missing === 0) queueMicrotask(() => waiting.splice(0).forEach(work => work()));
    };
}

/**
 * First those to which the user has come meanwhile, and these for the very next picture. The others wait until all components are there: each
 * picture takes its time.
 */
function drawSome(): void {
    const size = Math.max(BATCH, late.size >> 2);
    const [inView, outOfView]: [Late[], Late[]] = [[], []];
    for (const content of late) (content.isStillOut() ? outOfView : inView).push(content);
    if (inView.length > 0) flushSync(() => show(inView.slice(0, size)));
    if (!isDrawingUnderWay()) show(outOfView.slice(0, Math.max(0, size - inView.length)));
    isUnderWay = late.size > 0;
    if (isUnderWay) requestAnimationFrame(drawSome);
}

function show(contents: readonly Late[]): void {
    for (const content of contents) {
        late.delete(content);
        content.show();
    }
}

/** Whether the element has no contents yet: its size says nothing then. */
export const isContentLate = (element: HTMLElement) => element.style.display === LATE_CONTENT.display;

/** At once, or when all contents have come. */
export function whenContentsAreDrawn(work: () => void): void {
    if (missing > 0) waiting.push(work);
    else work();
}
