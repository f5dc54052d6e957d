/*
 * Turns each step of the pointer, in client pixels, into a scroll by its reverse: from x 100 to 90
 * passes 10 to the widget.
 */
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { MouseHandler } from './mouse-handler.ts';

/** Scrolls what a widget holds, in the preview alone. */
export class LVGLPanMouseHandler extends MouseHandler {
    override readonly cursor = 'grabbing';

    constructor(private readonly widget: Widget) {
        super();
    }

    override move(context: EditorFlowContext, event: DragPointer): void {
        // Must be read before `super.move`, which replaces the last event with this one.
        const { clientX, clientY } = this.lastPointerEvent;
        super.move(context, event);
        this.widget.scrollContents(clientX - event.clientX, clientY - event.clientY);
    }

    override onTransformChanged(): void {}
}
