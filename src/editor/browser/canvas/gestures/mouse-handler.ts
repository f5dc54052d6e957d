import type { ReactNode } from 'react';
import { pointDistance } from '../../../../base/common/geometry.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { UndoGroup } from '../../../../project/common/undo/undo-manager.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';

/**
 * One gesture, from the press of a button to its release: `down` once, `move` any number of times, `up` once. Points of the page are
 * what counts, so a gesture goes on with the view when that moves under it.
 */
export abstract class MouseHandler {
    /** What the pointer looks like. */
    readonly cursor: string = 'default';
    /** Where the pointer was last, with the movement that brought it there. */
    lastPointerEvent!: DragPointer;
    /** Since the press: in milliseconds, and in pixels of the screen. */
    elapsedTime = 0;
    distance = 0;
    protected modelPointAtDown!: Point;
    protected lastModelPoint!: Point;
    /** For gestures that change the project as they move: all of it is one undo step. */
    protected undoGroup: UndoGroup | undefined;
    #timeAtDown = 0;
    #clientPointAtDown!: Point;

    down(context: EditorFlowContext, event: DragPointer): void {
        this.lastPointerEvent = event;
        this.#timeAtDown = event.timeStamp;
        this.#clientPointAtDown = { x: event.clientX, y: event.clientY };
        this.modelPointAtDown = this.lastModelPoint = context.viewState.transform.pointerEventToPagePoint(event);
    }

    move(context: EditorFlowContext, event: DragPointer): void {
        this.lastPointerEvent = event;
        this.elapsedTime = event.timeStamp - this.#timeAtDown;
        this.distance = pointDistance(this.#clientPointAtDown, { x: event.clientX, y: event.clientY });
        this.lastModelPoint = context.viewState.transform.pointerEventToPagePoint(event);
    }

    /** Cancelled by Escape, or because the view goes. What was moved stays where it is then, and one undo brings it back. */
    up(_context: EditorFlowContext, _cancelled: boolean): void {
        this.undoGroup?.close();
    }

    /** The view has moved or zoomed while the pointer stood still. */
    onTransformChanged(context: EditorFlowContext): void {
        this.move(context, this.lastPointerEvent);
    }

    /** Drawn over the canvas, in its pixels. */
    render?(context: EditorFlowContext): ReactNode;

    /** How far the pointer has come on the page. */
    protected get modelDistance(): Point {
        return { x: this.lastModelPoint.x - this.modelPointAtDown.x, y: this.lastModelPoint.y - this.modelPointAtDown.y };
    }
}
