/*
 * Spans a rectangle between the pressed point and the pointer, and selects what the document finds
 * in it. The press clears the selection, each move replaces both band and selection, and the
 * release drops the band but leaves the selection as it is.
 */
import { makeObservable, observableRef, runInAction } from 'mobx';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { MouseHandler } from './mouse-handler.ts';

/** Selects what lies inside a band. A press without a move selects nothing. */
export class RubberBandSelectionMouseHandler extends MouseHandler {
    /** In page coordinates. */
    private band: ObjectRect | undefined = undefined;

    constructor() {
        super();
        // A private field can be named here only through the second type argument. The band is
        // replaced as a whole, so observing the reference is enough.
        makeObservable<this, 'band'>(this, { band: observableRef });
    }

    override down(context: EditorFlowContext, event: DragPointer): void {
        super.down(context, event);
        context.viewState.deselectAllObjects();
    }

    override move(context: EditorFlowContext, event: DragPointer): void {
        super.move(context, event);
        const [a, b] = [this.modelPointAtDown, this.lastModelPoint];
        // The drag may go in any direction: from (50, 40) to (20, 70) it gives left 20, top 40,
        // width 30 and height 30.
        const band = { left: Math.min(a.x, b.x), top: Math.min(a.y, b.y), width: Math.abs(a.x - b.x), height: Math.abs(a.y - b.y) };
        // One action for both, so observers don't see a new band with the old selection.
        runInAction(() => {
            this.band = band;
            context.viewState.selectObjects(context.document.getObjectsInsideRect(band));
        });
    }

    override up(): void {
        runInAction(() => (this.band = undefined));
    }

    override render({ viewState }: EditorFlowContext) {
        return this.band && <div className="Brivon_FlowEditorSelection_RubberBend" style={{ ...viewState.transform.pageToOffsetRect(this.band) }} />;
    }
}
