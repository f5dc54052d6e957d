/*
 * Draws frames around the selected objects and handles around a single one. Selection decides
 * which objects are framed and supplies a function for the handles. SelectionFrames scales the
 * rectangles to pixels, joins them into one box and calls that function if just one object
 * remains. ResizeHandles then spreads the handles over the box, enlarged if it is small, and
 * passes their positions on to the connectors.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useCallback } from 'react';
import { BoundingRectBuilder } from '../../../base/common/bounding-rect-builder.ts';
import type { Transform } from '../../../pages/common/drawing/transform.ts';
import { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import { useTurnLater } from '../../../ui/browser/after-input.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import type { FlowObject } from './flow-tab-state.ts';
import type { MouseHandler } from './gestures/mouse-handler.ts';
import { getObjectBoundingRect } from './object-rects.ts';
import { PulledConnectors } from './pulled-connectors.tsx';
import { ViewOverlay } from './view/view-overlay.tsx';
import { getMoveable } from './view/view-state.ts';

/** Handles of a smaller box stand as if it were this large, in pixels. */
const SMALLEST_BOX = 24;

/** The frames of more come in the turn after that in which they were selected: all that was done with them has taken its time. */
const MANY = 500;

/**
 * One shared array, so that the initial value is the same object at each render.
 */
const NOTHING: readonly FlowObject[] = [];

interface Props {
    flowContext: EditorFlowContext;
    mouseHandler: MouseHandler | undefined;
}

/** What is selected, with handles for a single object while no gesture runs. A drag draws its own frames. */
export const Selection = observer(function Selection({ flowContext, mouseHandler }: Props) {
    const { isDragging, selectedObjects, transform } = flowContext.viewState;
    const before = useTurnLater(selectedObjects, NOTHING);
    // The function stays the same until the context or the gesture changes. A new one at each
    // render would make the observer component below draw again for nothing.
    const drawHandles = useCallback(
        (box: ObjectRect, scale: number) => !mouseHandler && <ResizeHandles flowContext={flowContext} box={box} scale={scale} />,
        [flowContext, mouseHandler]
    );
    // Stands after the hooks, which React needs to be called in the same order at each render.
    if (isDragging) return null;
    // Exactly 500 objects still get their frames at once; from 501 on the delayed list is used.
    return (
        <SelectionFrames objects={selectedObjects.length > MANY ? before : selectedObjects} transform={transform}>
            {drawHandles}
        </SelectionFrames>
    );
});

interface FramesProps {
    objects: readonly FlowObject[];
    transform: Transform;
    /** Drawn with the frame of a single object. */
    children?: (box: ObjectRect, scale: number) => ReactNode;
}

/** A frame around each of the objects, or around all of them. */
export const SelectionFrames = observer(function SelectionFrames({ objects: selected, transform, children }: FramesProps) {
    // Connection lines get no frame here. With nothing but lines selected, nothing is drawn; a
    // widget selected together with a line counts as alone.
    const objects = selected.filter(object => !(object instanceof ConnectionLine));
    if (!objects.length) return null;
    const cursor = getMoveable(objects).length ? 'move' : 'default';
    const isAlone = objects.length === 1;
    return (
        <ViewOverlay transform={transform} className="Brivon_FlowEditorSelection" style={{ cursor }}>
            {scale => {
                // Scaled first and rounded later, when drawn, so that rounding errors aren't
                // multiplied by the zoom.
                const rects = objects.map(getObjectBoundingRect).map(rect => scaleRect(rect, scale));
                const bounds = new BoundingRectBuilder();
                for (const rect of rects) bounds.addRect(rect);
                const box = bounds.getRect();
                // Around several objects the box takes the pointer, including the gaps between
                // them. Around a single one it lets the pointer through to what lies below.
                return (
                    <>
                        {!isAlone && (
                            <svg>
                                <path className="Brivon_FlowEditorSelection_SelectedObject" d={rects.map(outline).join('')} />
                            </svg>
                        )}
                        <div className="Brivon_FlowEditorSelection_BoundingRect" style={{ ...rounded(box), pointerEvents: isAlone ? 'none' : 'auto' }} />
                        {isAlone && children?.(box, scale)}
                    </>
                );
            }}
        </ViewOverlay>
    );
});

const scaleRect = ({ left, top, width, height }: ObjectRect, scale: number): ObjectRect => ({
    left: left * scale,
    top: top * scale,
    width: width * scale,
    height: height * scale
});

/**
 * Rounds the edges and derives the size from them. Left 10.4 and width 5.2 end at 15.6, which
 * gives 10 to 16 and a width of 6; rounding the width itself would give 5 and miss the edge.
 */
function rounded({ left, top, width, height }: ObjectRect): ObjectRect {
    const [x, y] = [Math.round(left), Math.round(top)];
    return { left: x, top: y, width: Math.round(left + width) - x, height: Math.round(top + height) - y };
}

function outline(rect: ObjectRect): string {
    const { left, top, width, height } = rounded(rect);
    // The half pixel puts a line of one pixel onto whole pixels, and the size less 1 keeps it
    // inside: left 10 and width 6 run from 10.5 to 15.5.
    return `M${left + 0.5} ${top + 0.5}h${width - 1}v${height - 1}h${1 - width}z`;
}

const ResizeHandles = observer(function ResizeHandles({ flowContext, box, scale }: { flowContext: EditorFlowContext; box: ObjectRect; scale: number }) {
    const width = Math.max(box.width, SMALLEST_BOX);
    const height = Math.max(box.height, SMALLEST_BOX);
    // Grows evenly to both sides: a box 10 wide becomes 24 wide and starts 7 further left, so its
    // centre stays.
    const frame = { left: box.left - (width - box.width) / 2, top: box.top - (height - box.height) / 2, width, height };
    // Handlers give x and y in percent of the frame; 50 is the middle of a side. The type serves
    // as key and as cursor.
    const handles = flowContext.viewState
        .getResizeHandlers()
        .map(({ x, y, type }) => ({ type, x: Math.round(frame.left + (x * width) / 100), y: Math.round(frame.top + (y * height) / 100) }));
    return (
        <>
            {handles.map(({ type, x, y }) => (
                <div key={type} className="Brivon_FlowEditorSelection_ResizeHandle" data-handle={type} style={{ left: x - 4, top: y - 4, cursor: type }} />
            ))}
            <PulledConnectors flowContext={flowContext} box={frame} handles={handles} scale={scale} />
        </>
    );
});
