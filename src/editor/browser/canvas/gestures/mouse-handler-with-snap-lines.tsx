/*
 * Gives gestures a set of snap lines: the press searches for them, each move switches them on or
 * off, and `render` draws the guides. Subclasses do the snapping themselves, after `super.move`
 * has settled whether it is on.
 */
import type { ReactNode } from 'react';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { getBoundingRectOf } from '../object-rects.ts';
import { SnapGuidesView } from '../snapping/snap-guides.tsx';
import { SnapLines } from '../snapping/snap-lines.ts';
import { MouseHandler } from './mouse-handler.ts';

/** Milliseconds after the press; who moves at once knows where to. */
const CONF_ACTIVATE_SNAP_TO_LINES_AFTER_TIME = 300;

/** What it moves snaps to what stands around, unless Shift is held. */
export abstract class MouseHandlerWithSnapLines extends MouseHandler {
    protected readonly snapLines = new SnapLines();

    override down(context: EditorFlowContext, event: DragPointer): void {
        super.down(context, event);
        this.snapLines.find(context);
    }

    override move(context: EditorFlowContext, event: DragPointer): void {
        super.move(context, event);
        // Decided anew on each move, so pressing or releasing Shift takes effect with the next
        // one.
        this.snapLines.setEnabled(!event.shiftKey && this.elapsedTime > CONF_ACTIVATE_SNAP_TO_LINES_AFTER_TIME);
    }

    override render({ viewState }: EditorFlowContext): ReactNode {
        // These rects don't include the drag, so its offset is added below; without one the box
        // stays in place.
        const { left, top, width, height } = getBoundingRectOf(viewState.selectedObjects);
        const { x, y } = viewState.dragOffset ?? { x: 0, y: 0 };
        return <SnapGuidesView snapLines={this.snapLines} box={{ left: left + x, top: top + y, width, height }} transform={viewState.transform} />;
    }
}
