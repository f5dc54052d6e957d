import type { Rect } from './geometry.ts';

/** Collects points and rectangles into the smallest rectangle that holds them all. */
export class BoundingRectBuilder {
    minX: number | undefined;
    minY: number | undefined;
    maxX: number | undefined;
    maxY: number | undefined;

    addPoint(x: number, y: number): void {
        this.minX = Math.min(x, this.minX ?? x);
        this.minY = Math.min(y, this.minY ?? y);
        this.maxX = Math.max(x, this.maxX ?? x);
        this.maxY = Math.max(y, this.maxY ?? y);
    }

    addRect(rect: Rect | null | undefined): void {
        if (!rect) return;
        this.addPoint(rect.left, rect.top);
        this.addPoint(rect.left + rect.width, rect.top + rect.height);
    }

    /** With nothing added, a rectangle of size 1 at the origin. */
    getRect(): Rect {
        const { minX = 0, minY = 0, maxX = 1, maxY = 1 } = this;
        return { left: minX, top: minY, width: maxX - minX, height: maxY - minY };
    }
}
