import { observer } from 'mobx-react-lite';
import { useLayoutEffect, useRef } from 'react';
import { getSnapGuides } from '../../../../pages/common/drawing/snap-lines.ts';
import type { Point, Transform } from '../../../../pages/common/drawing/transform.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { prepareSheet } from '../view/sheet.ts';
import type { SnapLines } from './snap-lines.ts';

const GUIDE_COLOR = 'red';

interface Props {
    snapLines: SnapLines;
    /** In page coordinates. */
    box: ObjectRect;
    transform: Transform;
}

/** The guides at which a box stands, with what they were made by. A sheet takes new ones at each move, without any layout. */
export const SnapGuidesView = observer(function SnapGuidesView({ snapLines, box, transform }: Props) {
    const sheet = useRef<HTMLCanvasElement>(null);
    useLayoutEffect(() => drawSnapGuides(prepareSheet(sheet.current!, transform.clientRect), snapLines, box, transform));
    // Read while drawing, so that the view follows.
    void snapLines.enabled;
    return <canvas ref={sheet} className="canvas-sheet" />;
});

export function drawSnapGuides(drawing: CanvasRenderingContext2D, { enabled, lines }: SnapLines, box: ObjectRect, transform: Transform): void {
    if (!enabled) return;
    const { guides, rects } = getSnapGuides(lines, box);
    drawing.strokeStyle = GUIDE_COLOR;
    drawing.lineWidth = 1;
    drawing.globalAlpha = 0.4;
    for (const rect of rects) {
        const { left, top, width, height } = transform.pageToOffsetRect(rect);
        drawing.strokeRect(Math.round(left) + 0.5, Math.round(top) + 0.5, Math.round(width), Math.round(height));
    }
    drawing.globalAlpha = 1;
    for (const guide of guides) drawGuide(drawing, guide.map(point => onPixel(transform.pageToOffsetPoint(point))));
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
        drawing.moveTo(x - 3, y - 3);
        drawing.lineTo(x + 3, y + 3);
        drawing.moveTo(x + 3, y - 3);
        drawing.lineTo(x - 3, y + 3);
    }
    drawing.stroke();
}
