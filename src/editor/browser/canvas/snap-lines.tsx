/*
 * Snaps a dragged box to lines collected beforehand and draws the guides it meets. SnapLines takes
 * its lines from find, and both the snapping and the view do nothing unless it is enabled. The
 * view converts guides from page coordinates to those of the canvas.
 */
import { makeObservable, observable, runInAction } from 'mobx';
import { dragSnap, getSnapGuides, type SnapLineLists } from '../../../pages/common/drawing/snap-lines.ts';
import type { Point, Transform } from '../../../pages/common/drawing/transform.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { findSnapLines } from './snap-search.ts';

/** The lines of one gesture, as they were when it began. */
export class SnapLines {
    /**
     * Not observable: a new search alone causes no redraw. Until find is called the lists are
     * empty.
     */
    lines: SnapLineLists = { horizontalLines: [], verticalLines: [] };
    enabled = false;

    constructor() {
        makeObservable(this, { enabled: observable });
    }

    find(context: EditorFlowContext, filter?: 'all' | 'groups-only'): void {
        this.lines = findSnapLines(context, filter);
    }

    setEnabled(on: boolean): void {
        runInAction(() => (this.enabled = on));
    }

    /**
     * While disabled the box itself comes back, so its left and top are unchanged.
     */
    dragSnap(box: ObjectRect): { left: number; top: number } {
        return this.enabled ? dragSnap(this.lines, box) : box;
    }
}

interface Props {
    snapLines: SnapLines;
    /** In page coordinates. */
    box: ObjectRect;
    transform: Transform;
}

/** The guides at which a box stands, with what they were made by. */
export function SnapGuidesView({ snapLines: { enabled, lines }, box, transform }: Props) {
    if (!enabled) return null;
    const { guides, rects } = getSnapGuides(lines, box);
    if (!guides.length) return null;
    // Moves points to the middle of a pixel for a sharp line: 12.3 becomes 12.5.
    const toOffset = (point: Point) => {
        const { x, y } = transform.pageToOffsetPoint(point);
        return { x: Math.round(x) + 0.5, y: Math.round(y) + 0.5 };
    };
    // Each point of each guide gets a cross, 3 pixels to every side: one at 20.5 spans 17.5 to
    // 23.5.
    const ends = guides.flat().map(toOffset);
    return (
        <svg className="snap-guides">
            {rects.map((rect, index) => {
                const { left, top, width, height } = transform.pageToOffsetRect(rect);
                return <rect key={index} x={left} y={top} width={width} height={height} />;
            })}
            {guides.map((points, index) => (
                <polyline key={index} points={points.map(toOffset).map(({ x, y }) => `${x},${y}`).join(' ')} />
            ))}
            <path d={ends.map(({ x, y }) => `M${x - 3} ${y - 3}l6 6m0-6l-6 6`).join('')} />
        </svg>
    );
}
