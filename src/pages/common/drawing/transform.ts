import { action, computed, makeObservable, observableRef } from 'mobx';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';

export interface Point {
    readonly x: number;
    readonly y: number;
}

const ZOOM_STEPS = [
    ...[0.005, 0.01, 0.02, 0.03, 0.05, 0.08, 0.1, 0.15, 0.2, 0.25, 0.33, 0.5, 0.67, 0.75, 0.8, 0.9],
    ...[1, 1.1, 1.25, 1.5, 1.75, 2, 2.5, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16]
];
/** Scales that differ by less are the same step. */
const TOLERANCE = 0.001;

type Values = Pick<Transform, 'translate' | 'scale'>;

/**
 * Where a flow lies on the screen. "Client" coordinates count in pixels from the window's corner, "offset" ones from the canvas's,
 * and "page" ones are the flow's own. With no translation the flow's origin is in the middle of the canvas.
 */
export class Transform {
    private values: Values;
    clientRect: ObjectRect = { left: 0, top: 0, width: 1, height: 1 };

    /** Shows another flow, or another state of this one, at the same place. */
    private linked: Transform | undefined;

    constructor({ translate = { x: 0, y: 0 }, scale = 1 }: Partial<Values> = {}) {
        this.values = { translate, scale };
        makeObservable<this, 'values'>(this, { clientRect: observableRef, values: observableRef, scale: computed, set: action });
    }

    /** From now on each of the two goes where the other goes. */
    linkWith(other: Transform): void {
        this.linked = other;
        other.linked = this;
        this.set({});
    }

    get isLinked(): boolean {
        return this.linked !== undefined;
    }

    get translate(): Point {
        return this.values.translate;
    }

    get scale(): number {
        return this.values.scale;
    }

    /** Both at once, so that no view is drawn in between. */
    set({ translate = this.translate, scale = this.scale }: Partial<Values>): void {
        this.values = { translate, scale };
        if (this.linked) this.linked.values = this.values;
    }

    translateBy({ x, y }: Point): void {
        this.set({ translate: { x: this.translate.x + x, y: this.translate.y + y } });
    }

    /** What is under the point stays there. */
    zoomAt(client: Point, scale: number): void {
        const { left, top, width, height } = this.clientRect;
        const page = this.clientToPagePoint(client);
        this.set({ scale, translate: { x: client.x - left - width / 2 - page.x * scale, y: client.y - top - height / 2 - page.y * scale } });
    }

    get nextScale(): number {
        return ZOOM_STEPS.find(step => step > this.scale + TOLERANCE) ?? this.scale;
    }

    get previousScale(): number {
        return ZOOM_STEPS.findLast(step => step < this.scale - TOLERANCE) ?? this.scale;
    }

    clientToOffsetPoint = ({ x, y }: Point): Point => ({ x: x - this.clientRect.left, y: y - this.clientRect.top });
    offsetToClientPoint = ({ x, y }: Point): Point => ({ x: x + this.clientRect.left, y: y + this.clientRect.top });

    offsetToPagePoint = ({ x, y }: Point): Point => ({
        x: (x - (this.clientRect.width / 2 + this.translate.x)) / this.scale,
        y: (y - (this.clientRect.height / 2 + this.translate.y)) / this.scale
    });

    pageToOffsetPoint = ({ x, y }: Point): Point => ({
        x: x * this.scale + this.translate.x + this.clientRect.width / 2,
        y: y * this.scale + this.translate.y + this.clientRect.height / 2
    });

    clientToPagePoint = (point: Point): Point => this.offsetToPagePoint(this.clientToOffsetPoint(point));
    pageToClientPoint = (point: Point): Point => this.offsetToClientPoint(this.pageToOffsetPoint(point));

    pointerEventToPagePoint = ({ clientX, clientY }: { clientX: number; clientY: number }): Point => this.clientToPagePoint({ x: clientX, y: clientY });

    pageToOffsetRect = (rect: ObjectRect): ObjectRect => convertRect(rect, this.pageToOffsetPoint);
    offsetToPageRect = (rect: ObjectRect): ObjectRect => convertRect(rect, this.offsetToPagePoint);

    /** In whole units. */
    clientToPageRect = (rect: ObjectRect): ObjectRect => {
        const { left, top, width, height } = convertRect(rect, this.clientToPagePoint);
        return { left: Math.round(left), top: Math.round(top), width: Math.round(width), height: Math.round(height) };
    };
}

function convertRect({ left, top, width, height }: ObjectRect, convert: (point: Point) => Point): ObjectRect {
    const from = convert({ x: left, y: top });
    const to = convert({ x: left + width, y: top + height });
    return { left: from.x, top: from.y, width: to.x - from.x, height: to.y - from.y };
}
