/*
 * Drags what can be moved of the selection. The press records the objects and their rects, each
 * move puts a snapped offset into `viewState.dragOffset`, and the release adds that offset to the
 * recorded rects and stores them. The picture and the guides follow the same offset. It is always
 * counted from the press, so errors don't add up from move to move.
 */
import type { SnapGuides } from '../../../../pages/common/drawing/snap-lines.ts';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import { ComponentGroup } from '../../../../pages/common/flows/component-group.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import { getClassInfo } from '../../../../project/common/model/object-tree.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import { isCommandHeld } from '../../../../ui/browser/keys-and-buttons.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import type { FlowObject } from '../flow-tab-state.ts';
import { getBoundingRectOf } from '../object-rects.ts';
import { findSnapGuides } from '../snapping/snap-guides.tsx';
import { getMoveable } from '../view/view-state.ts';
import { alignWithLine } from './align-with-line.ts';
import { MouseHandlerWithSnapLines } from './mouse-handler-with-snap-lines.tsx';
import { MovingPicture } from './moving-picture.ts';

/** A press that is this short, in milliseconds, and goes no farther than this, in pixels, was a click. */
const CLICK_TIME = 200;
const CLICK_DISTANCE = 10;

/** Moves the selection. Only its picture moves until it is let go; then the project changes once. */
export class DragMouseHandler extends MouseHandlerWithSnapLines {
    #objects: readonly FlowObject[] = [];
    /**
     * In the order of `#objects`; `up` pairs the two by index.
     */
    #rectsAtDown: ObjectRect[] = [];
    #boxAtDown!: ObjectRect;
    #picture: MovingPicture | undefined;

    override down(context: EditorFlowContext, event: DragPointer): void {
        super.down(context, event);
        const selected = context.viewState.selectedObjects;
        this.#objects = getMoveable(selected);
        this.#rectsAtDown = this.#objects.map(object => getClassInfo(object).getRect!(object));
        this.#boxAtDown = getBoundingRectOf([...selected, ...this.#objects]);
        // The inherited `down` has already searched with the defaults; these two cases search
        // again with narrower terms. `every` is true for an empty list, so the length check keeps
        // a drag of nothing out of the first case.
        if (this.#objects.length && this.#objects.every(object => object instanceof ComponentGroup)) this.snapLines.find(context, 'groups-only');
        else if (!this.#objects.every(object => context.viewState.isObjectSelected(object))) this.snapLines.find(context, 'all', this.#objects);
    }

    override move(context: EditorFlowContext, event: DragPointer): void {
        super.move(context, event);
        // Once begun, a drag stays one, even if the pointer comes back to where it started. The
        // offset is asked too, because without `context.element` there is no picture.
        const isUnderWay = this.#picture !== undefined || context.viewState.dragOffset !== undefined;
        // Both limits must hold for a click: 250 ms with 2 pixels starts a drag, and so does 50 ms
        // with 12 pixels.
        if (!isUnderWay && this.elapsedTime < CLICK_TIME && this.distance < CLICK_DISTANCE) return;
        if (!isUnderWay && context.element) this.#picture = new MovingPicture(context, context.element, this.#objects, () => this.#findGuides(context));
        context.viewState.setDragOffset(this.#getOffset(context, isCommandHeld(event)));
    }

    /**
     * Doesn't ask whether the gesture was cancelled: either way the objects are put down where the
     * drag has brought them.
     */
    override up(context: EditorFlowContext): void {
        // Has to be read before it is cleared below. If it is undefined, the press never became a
        // drag and the project stays untouched.
        const { dragOffset } = context.viewState;
        this.#picture?.end();
        context.viewState.setDragOffset(undefined);
        if (!dragOffset) return;
        context.projectStore.undoManager.inGroup(() =>
            this.#objects.forEach((object, index) => {
                const { left, top } = this.#rectsAtDown[index];
                // Rounded only here: left 10 with an offset of 5.6 is stored as 16, while the
                // offset itself keeps its fraction.
                getClassInfo(object).setRect!(object, { left: Math.round(left + dragOffset.x), top: Math.round(top + dragOffset.y) });
            })
        );
    }

    /** The picture of the drag draws them with the rest. */
    override render(): null {
        return null;
    }

    #findGuides({ viewState }: EditorFlowContext): SnapGuides {
        const { left, top, width, height } = this.#boxAtDown;
        const { x, y } = viewState.dragOffset ?? { x: 0, y: 0 };
        return findSnapGuides(this.snapLines, { left: left + x, top: top + y, width, height }, viewState.transform);
    }

    #getOffset(context: EditorFlowContext, isAligned: boolean): Point {
        const { left, top, width, height } = this.#boxAtDown;
        const { x, y } = this.modelDistance;
        const snapped = this.snapLines.dragSnap({ left: left + x, top: top + y, width, height });
        // From the snapped box back to an offset: a box from left 100, moved by 37 and snapped to
        // 140, gives 40.
        const offset = { x: snapped.left - left, y: snapped.top - top };
        // A level line takes precedence over the vertical snap, while x keeps its own. With `??` a
        // level of 0 still counts, and only undefined falls back to the snapped y.
        return { x: offset.x, y: (isAligned ? alignWithLine(context.flow, this.#objects, offset) : undefined) ?? offset.y };
    }
}
