import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { BoundingRectBuilder } from '../../../../base/common/bounding-rect-builder.ts';
import { rectExpand } from '../../../../base/common/geometry.ts';
import { getSnapGuides, type SnapGuides } from '../../../../pages/common/drawing/snap-lines.ts';
import type { Point, Transform } from '../../../../pages/common/drawing/transform.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { prepareSheet } from '../view/sheet.ts';
import type { SnapLines } from './snap-lines.ts';

const GUIDE_COLOR = 'red';
/** Half of its width. */
const CROSS = 3;

interface Props {
    snapLines: SnapLines;
    /** In page coordinates. */
    box: ObjectRect;
    transform: Transform;
}

/** The guides at which a box stands, with what they were made by. A sheet takes new ones at each move, without any layout. */
export const SnapGuidesView = observer(function SnapGuidesView({ snapLines, box, transform }: Props) {
    const sheet = useRef<HTMLCanvasElement>(null);
    useLayoutEffect(() => {
        const guides = findSnapGuides(snapLines, box, transform);
        const area = new BoundingRectBuilder();
        addSnapGuides(area, guides);
        drawSnapGuides(prepareSheet(sheet.current!, transform.clientRect, area.getRect()), guides);
    });
    // Read while drawing, so that the view follows.
    void snapLines.enabled;
    return <canvas ref={sheet} className="canvas-sheet" />;
});

/** In pixels of the canvas. */
export function findSnapGuides({ enabled, lines }: SnapLines, box: ObjectRect, { pageToOffsetPoint, pageToOffsetRect }: Transform): SnapGuides {
    const { guides, rects } = enabled ? getSnapGuides(lines, box) : { guides: [], rects: [] };
    return { guides: guides.map(guide => guide.map(point => onPixel(pageToOffsetPoint(point)))), rects: rects.map(pageToOffsetRect) };
}

/** To the area in which something is drawn. */
export function addSnapGuides(area: BoundingRectBuilder, { guides, rects }: SnapGuides): void {
    for (const { x, y } of guides.flat()) area.addRect(rectExpand({ left: x, top: y, width: 0, height: 0 }, CROSS + 1));
    for (const rect of rects) area.addRect(rectExpand(rect, 1));
}

export function drawSnapGuides(drawing: CanvasRenderingContext2D, { guides, rects }: SnapGuides): void {
    drawing.strokeStyle = GUIDE_COLOR;
    drawing.lineWidth = 1;
    drawing.globalAlpha = 0.4;
    for (const { left, top, width, height } of rects) drawing.strokeRect(Math.round(left) + 0.5, Math.round(top) + 0.5, Math.round(width), Math.round(height));
    drawing.globalAlpha = 1;
    for (const guide of guides) drawGuide(drawing, guide);
}

const onPixel = ({ x, y }: Point): Point => ({ x: Math.round(x) + 0.5, y: Math.round(y) + 0.5 });

/** A dashed line with a cross at each of its points. */
function drawGuide(drawing: CanvasRenderingContext2D, points: readonly Point[]): void {
    drawing.setLineDash([5, 5]);
    drawing.beginPath();
    for (const { x, y } of points) drawing.lineTo(x, y);
    drawing.stroke();
    drawing.setLineDash([]);
    drawing.beginPath();
    for (const { x, y } of points) {
        drawing.moveTo(x - CROSS, y - CROSS);
        drawing.lineTo(x + CROSS, y + CROSS);
        drawing.moveTo(x + CROSS, y - CROSS);
        drawing.lineTo(x - CROSS, y + CROSS);
    }
    drawing.stroke();
}
