import { rectEqual } from '../../../base/common/geometry.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { Point } from './transform.ts';

/* Edges and centres of what stands on a canvas, at which moving things snap. All in page coordinates. */

/** What is this far away, or farther, doesn't snap. */
const REACH = 8;

export interface SnapLine {
    pos: number;
    /** Whose edge or centre is there. */
    rects: ObjectRect[];
}

/** Both sorted by position. */
export interface SnapLineLists {
    /** Positions from the top. */
    horizontalLines: SnapLine[];
    /** Positions from the left. */
    verticalLines: SnapLine[];
}

export function makeSnapLines(rects: Iterable<ObjectRect>): SnapLineLists {
    const horizontal = new Map<number, SnapLine>();
    const vertical = new Map<number, SnapLine>();
    for (const rect of rects) {
        addPositions(vertical, rect, rect.left, rect.width);
        addPositions(horizontal, rect, rect.top, rect.height);
    }
    const sorted = (lines: Map<number, SnapLine>) => [...lines.values()].sort((a, b) => a.pos - b.pos);
    return { horizontalLines: sorted(horizontal), verticalLines: sorted(vertical) };
}

function addPositions(lines: Map<number, SnapLine>, rect: ObjectRect, start: number, size: number): void {
    for (const pos of size > 0 ? [start, start + size / 2, start + size] : [start]) {
        const line = lines.get(pos);
        if (!line) lines.set(pos, { pos, rects: [rect] });
        else if (!line.rects.some(other => rectEqual(other, rect))) line.rects.push(rect);
    }
}

interface Closest {
    diff: number;
    line: SnapLine;
}

function findClosest(lines: readonly SnapLine[], position: number): Closest | undefined {
    let closest: Closest | undefined;
    for (const line of lines) {
        const diff = Math.abs(line.pos - position);
        if (diff < (closest?.diff ?? REACH)) closest = { diff, line };
    }
    return closest;
}

export const findClosestHorizontalSnapLinesToPosition = (lines: SnapLineLists, position: number) => findClosest(lines.horizontalLines, position);
export const findClosestVerticalSnapLinesToPosition = (lines: SnapLineLists, position: number) => findClosest(lines.verticalLines, position);

/** Where a moving box goes: each axis to the line that is nearest to its start, middle or end. */
export function dragSnap({ horizontalLines, verticalLines }: SnapLineLists, { left, top, width, height }: ObjectRect): { left: number; top: number } {
    return { left: snap(verticalLines, left, width), top: snap(horizontalLines, top, height) };
}

function snap(lines: readonly SnapLine[], start: number, size: number): number {
    let best: (Closest & { offset: number }) | undefined;
    for (const offset of [0, size / 2, size]) {
        const closest = findClosest(lines, start + offset);
        if (closest && closest.diff < (best?.diff ?? Infinity)) best = { ...closest, offset };
    }
    return best ? Math.round(best.line.pos - best.offset) : start;
}

/** Calls back for each line that the box meets, the horizontal ones first. */
export function drawSnapLinesGeneric({ horizontalLines, verticalLines }: SnapLineLists, box: ObjectRect, callback: (line: SnapLine, isHorizontal: boolean) => void): void {
    for (const line of horizontalLines) if (isMet(line.pos, box.top, box.height)) callback(line, true);
    for (const line of verticalLines) if (isMet(line.pos, box.left, box.width)) callback(line, false);
}

const isMet = (pos: number, start: number, size: number) => pos === start || pos === start + size || Math.abs(pos - (start + size / 2)) < 1;

export interface SnapGuides {
    /** The points through which each guide runs, in order. */
    guides: Point[][];
    /** What they were made by. */
    rects: ObjectRect[];
}

/** What is drawn while a box stands where it does. */
export function getSnapGuides(lines: SnapLineLists, box: ObjectRect): SnapGuides {
    const guides: Point[][] = [];
    const rects = new Set<ObjectRect>();
    drawSnapLinesGeneric(lines, box, ({ pos, rects: made }, isHorizontal) => {
        const [start, size, across, acrossSize] = isHorizontal ? [box.left, box.width, box.top, box.height] : [box.top, box.height, box.left, box.width];
        const isAtEdge = pos === across || pos === across + acrossSize;
        const places = isAtEdge ? [start, start + size] : [start + Math.round(size / 2)];
        for (const { left, top, width, height } of made) places.push(...(isHorizontal ? [left, left + width] : [top, top + height]));
        guides.push(places.sort((a, b) => a - b).map(place => (isHorizontal ? { x: place, y: pos } : { x: pos, y: place })));
        for (const rect of made) rects.add(rect);
    });
    return { guides, rects: [...rects] };
}
