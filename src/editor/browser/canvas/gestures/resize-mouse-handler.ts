/*
 * Turns a drag on a resize handle into a new rectangle for the first selected object. The press
 * records the starting rectangle and opens an undo group. Each move then works from that starting
 * rectangle, not from the previous result, and writes to the object only if the whole-number
 * outcome has changed. On the way the edges pass through snapping, which shifts them to page
 * coordinates to meet the snap lines and back again.
 */
import { rectEqual } from '../../../../base/common/geometry.ts';
import { resizeRect, type ResizeHandleType, type SnapEdges } from '../../../../pages/common/drawing/resize-rect.ts';
import {
    findClosestHorizontalSnapLinesToPosition,
    findClosestVerticalSnapLinesToPosition
} from '../../../../pages/common/drawing/snap-lines.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../../project/common/model/object-tree.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { FlowObject } from '../flow-tab-state.ts';
import { getObjectBoundingRect } from '../object-rects.ts';
import { MouseHandlerWithSnapLines } from './mouse-handler-with-snap-lines.tsx';

/** Moves the edges of the selected object. The project follows each move, so that what is inside is laid out anew. */
export class ResizeMouseHandler extends MouseHandlerWithSnapLines {
    override readonly cursor: string;
    /**
     * Set in down, as are both rectangles, so down has to run before move.
     */
    #object!: FlowObject;
    #rectAtDown!: ObjectRect;
    /** What the object was last given: what is shown of it may be older. */
    #rect!: ObjectRect;
    /** From the object's own coordinates, which may begin at its parent, to those of the page. */
    #toPage = { x: 0, y: 0 };

    constructor(private readonly handleType: ResizeHandleType) {
        super();
        // The handle type doubles as the cursor, so a new type needs a name that works as both.
        this.cursor = handleType;
    }

    override down(context: EditorFlowContext, event: DragPointer): void {
        super.down(context, event);
        // The selection must not be empty, and the object's class must supply getRect and setRect,
        // which are called without a check.
        this.#object = context.viewState.selectedObjects[0];
        this.#rectAtDown = this.#rect = getClassInfo(this.#object).getRect!(this.#object);
        const { left, top } = getObjectBoundingRect(this.#object);
        // With an own left of 10 and a drawn left of 110, x is 100. It is measured once and holds
        // for the whole gesture.
        this.#toPage = { x: left - this.#rectAtDown.left, y: top - this.#rectAtDown.top };
        this.undoGroup = context.projectStore.undoManager.openGroup();
    }

    override move(context: EditorFlowContext, event: DragPointer): void {
        super.move(context, event);
        const { left, top, width, height } = resizeRect(this.#rectAtDown, this.handleType, this.modelDistance, this.#snapEdges);
        // Each value is rounded down by itself, also below zero: -0.5 becomes -1.
        const rect = { left: Math.floor(left), top: Math.floor(top), width: Math.floor(width), height: Math.floor(height) };
        // Moves that end in the same whole numbers write nothing, and so cause no new layout.
        if (rectEqual(rect, this.#rect)) return;
        this.#rect = rect;
        getClassInfo(this.#object).setRect!(this.#object, rect);
    }

    get #snapEdges(): SnapEdges {
        const { enabled, lines } = this.snapLines;
        const { x, y } = this.#toPage;
        const snap = (value: number, shift: number, find: typeof findClosestHorizontalSnapLinesToPosition) => {
            // With a shift of 100, 12.4 becomes 12 and is looked up at 112. A line found at 115.2
            // gives 115 - 100 = 15; without one, or with snapping off, the result is 12.
            const rounded = Math.round(value);
            const closest = enabled ? find(lines, rounded + shift) : undefined;
            return closest ? Math.round(closest.line.pos) - shift : rounded;
        };
        // A vertical line stands at one x, so x values snap to vertical lines and y values to
        // horizontal ones.
        return {
            x: value => snap(value, x, findClosestVerticalSnapLinesToPosition),
            y: value => snap(value, y, findClosestHorizontalSnapLinesToPosition)
        };
    }
}
