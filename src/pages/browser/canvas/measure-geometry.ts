import { compareStructural, runInAction } from 'mobx';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { workInSlices } from '../../../project/common/work-in-slices.ts';
import type { Component } from '../../common/components/component.ts';
import type { ComponentGeometry, ConnectorGeometry } from '../../common/components/component-geometry.ts';
import type { Point } from '../../common/drawing/transform.ts';
import { Widget } from '../../common/widgets/widget.ts';
import { isInDockingContainer } from '../../common/widgets/widget-parent.ts';
import { isContentLate, whenContentsAreDrawn } from './late-contents.ts';

/*
 * Lines end where connectors have been drawn. All components that were drawn at once are measured together before the browser
 * paints: first everything is read, then everything written, so that the page is laid out once. Places are taken in the layout's own units,
 * which no zoom changes.
 */

const INPUT_GAP = { widget: 2, action: 6 };
const OUTPUT_GAP = { widget: 0, action: 6 };
export const LINE_WIDTH = 1.2;

const shown = new Map<Node, Component>();
const waiting = new Map<Component, HTMLElement>();
let isDue = false;
/** Elements that have been drawn before. */
const known = new WeakSet<Node>();
/** Shown again, as far as anybody knows where they were. */
const unchecked = new Map<Component, HTMLElement>();
let contents: MutationObserver | undefined;

/**
 * To be called when the component has been drawn: it is measured with all others that are drawn in the same turn, and again whenever a
 * view inside draws itself anew. What comes into view again is shown with the measures of the last time, and measured behind that: else a
 * large page would open much later. Answers what ends that.
 */
export function drawn(component: Component, element: HTMLElement): () => void {
    shown.set(element, component);
    contents ??= observeContents();
    contents.observe(element, { childList: true, characterData: true, subtree: true });
    if (component.geometry && !known.has(element)) checkLater(component, element);
    else measureSoon(component, element);
    known.add(element);
    return () => {
        shown.delete(element);
        waiting.delete(component);
        unchecked.delete(component);
    };
}

/** A function of its own: what it makes stays, and would keep all that `drawn` knows of the first component, and with it a whole project. */
const observeContents = () => new MutationObserver(changes => changes.forEach(({ target }) => measureAround(target)));

/** A component can grow with those that it holds. */
function measureAround(changed: Node): void {
    // Its contents came late, and are checked with all others.
    if (unchecked.has(shown.get(changed)!)) return;
    for (let node: Node | null = changed; node; node = node.parentNode) {
        const component = shown.get(node);
        if (component) measureSoon(component, node as HTMLElement);
    }
}

function measureSoon(component: Component, element: HTMLElement): void {
    waiting.set(component, element);
    if (isDue) return;
    isDue = true;
    queueMicrotask(measureDrawn);
}

function checkLater(component: Component, element: HTMLElement): void {
    unchecked.set(component, element);
    // All others that are drawn in this turn come to it before.
    if (unchecked.size === 1) queueMicrotask(checkWhenDrawn);
}

const checkWhenDrawn = () => whenContentsAreDrawn(() => void workInSlices(checkAll(), () => {}));

function* checkAll(): Generator<void> {
    for (const [component, element] of unchecked) {
        // Another page has come meanwhile.
        if (isContentLate(element)) return checkWhenDrawn();
        unchecked.delete(component);
        if (element.offsetParent) measure(component, element)?.();
        else waiting.set(component, element);
        yield;
    }
}

/** Elements of hidden panels stay until these are shown; their canvas then calls this. */
export function measureDrawn(): void {
    isDue = false;
    const changes: (() => void)[] = [];
    for (const [component, element] of waiting) {
        const isLate = isContentLate(element);
        if (!isLate && !element.offsetParent) continue;
        waiting.delete(component);
        if (isLate) {
            checkLater(component, element);
            continue;
        }
        const change = measure(component, element);
        if (change) changes.push(change);
    }
    if (changes.length) runInAction(() => changes.forEach(change => change()));
}

/** Answers what takes the measures over, if they are new. */
function measure(component: Component, element: HTMLElement): (() => void) | undefined {
    const geometry = calcComponentGeometry(component, element);
    if (component.geometry && compareStructural(geometry, component.geometry)) return undefined;
    return () => runInAction(() => (component.geometry = geometry));
}

export function calcComponentGeometry(component: Component, element: HTMLElement | undefined): ComponentGeometry {
    const { autoSize } = component;
    const tabRect = element && isInDockingContainer(component) ? measureTab(element) : undefined;
    const isOwn = (side: 'width' | 'height') => autoSize !== side && autoSize !== 'both';
    const width = (isOwn('width') ? component.width : element?.offsetWidth) ?? 1;
    const height = (isOwn('height') ? component.height : element?.offsetHeight) ?? 1;
    const kind = component instanceof Widget ? 'widget' : 'action';

    const inputs: Record<string, ConnectorGeometry> = {};
    const outputs: Record<string, ConnectorGeometry> = {};
    for (const { name } of component.inputs) inputs[name] = { rect: rect(0, 0, width / 2, height), position: { x: 0, y: height / 2 } };
    for (const { name } of component.outputs) outputs[name] = { rect: rect(width / 2, 0, width / 2, height), position: { x: width, y: height / 2 } };
    const origins = new Map([[element as Element | undefined, ORIGIN]]);
    for (const port of element?.querySelectorAll<HTMLElement>('[data-connection-input-id], [data-connection-output-id]') ?? []) {
        if (port.closest('[data-qel-flow-object-id]') !== element) continue;
        const { connectionInputId: input, connectionOutputId: output } = port.dataset;
        const origin = originOf(port.offsetParent, origins);
        const place = rect(origin.x + port.offsetLeft, origin.y + port.offsetTop, port.offsetWidth, port.offsetHeight);
        const center = place.top + place.height / 2;
        if (input) inputs[input] = { rect: place, position: { x: place.left - INPUT_GAP[kind], y: center } };
        if (output) outputs[output] = { rect: place, position: { x: place.left + place.width + OUTPUT_GAP[kind] / 2 + LINE_WIDTH / 2, y: center } };
    }
    return {
        // Also after a move, for which nothing is measured again.
        get left() {
            return component.absolutePositionPoint.x;
        },
        get top() {
            return component.absolutePositionPoint.y;
        },
        ...{ width, height, inputs, outputs, ...(tabRect && { tabRect }) }
    };
}

const ORIGIN: Point = { x: 0, y: 0 };

const rect = (left: number, top: number, width: number, height: number): ObjectRect => ({ left, top, width, height });

/** Where the offsets of what stands in an element begin. Many connectors stand in the same one, and each look at the page takes its time. */
function originOf(element: Element | null, known: Map<Element | undefined, Point>): Point {
    if (!element) return ORIGIN;
    let origin = known.get(element);
    if (!origin) {
        const { offsetParent, offsetLeft, offsetTop, clientLeft, clientTop } = element as HTMLElement;
        const { x, y } = originOf(offsetParent, known);
        origin = { x: x + offsetLeft + clientLeft, y: y + offsetTop + clientTop };
        known.set(element, origin);
    }
    return origin;
}

/** The user arranges the tabs of a container, so only the page knows where they are in it. */
function measureTab(element: HTMLElement): ObjectRect {
    const container = element.parentElement!.closest('[data-qel-flow-object-id]')!;
    const { x, y } = originOf(element.offsetParent, new Map([[container, { x: container.clientLeft, y: container.clientTop }]]));
    return rect(x + element.offsetLeft, y + element.offsetTop, element.offsetWidth, element.offsetHeight);
}
