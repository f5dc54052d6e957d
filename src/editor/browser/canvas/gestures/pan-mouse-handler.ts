import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { MouseHandler } from './mouse-handler.ts';

/** Moves the view with the pointer. */
export class PanMouseHandler extends MouseHandler {
    override readonly cursor = 'grabbing';

    override move(context: EditorFlowContext, event: DragPointer): void {
        const { clientX, clientY } = this.lastPointerEvent;
        super.move(context, event);
        context.viewState.transform.translateBy({ x: event.clientX - clientX, y: event.clientY - clientY });
    }

    /** The wheel has no say while the hand holds the page. */
    override onTransformChanged(): void {}
}
