/*
 * Drags one handle of a widget's path and writes the result to the widget or its keyframes. `down`
 * resolves the ids in the handle and saves the keyframe with its neighbours on the path; `move`
 * turns the pointer's distance into a whole or snapped offset, and `#moveHandle` applies it. The
 * offset counts from the press and is added to the saved values, so repeated moves don't add up.
 * `down` also opens the undo group for the drag.
 */
import { runInAction } from 'mobx';
import type { Point } from '../../../../pages/common/drawing/transform.ts';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import type { Widget } from '../../../../pages/common/widgets/widget.ts';
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';
import type { DragPointer } from '../../../../ui/browser/drag/draggable.ts';
import type { EditorFlowContext } from '../editor-flow-context.ts';
import { MouseHandlerWithSnapLines } from '../gestures/mouse-handler-with-snap-lines.tsx';
import { getObjectBoundingRect } from '../object-rects.ts';
import { formatControlPoints } from './keyframe-edits.ts';
import { getWidgetPath, mirrorPull, type PathHandle } from './widget-timeline-path.ts';

/** What a keyframe was when the drag began. */
interface Part {
    keyframe: TimelineKeyframe;
    end: Point;
    /**
     * None for a straight part, one or two for a curved one. The first belongs to the start, the
     * second to the end.
     */
    pulls: readonly Point[];
}

/** Moves one handle of a widget's path. What belongs to it goes along, unless Shift is held. */
export class WidgetTimelinePathEditorHandler extends MouseHandlerWithSnapLines {
    static readonly CLASS_NAME = 'widget-timeline-path-editor-handle';
    override readonly cursor = 'grabbing';
    readonly #ids: [widget: string, keyframe: string, kind: string];
    #widget!: Widget;
    #origin!: Point;
    #box!: ObjectRect;
    #part!: Part;
    /**
     * The neighbours on the path; undefined at its beginning or end.
     */
    #before: Part | undefined;
    #after: Part | undefined;

    constructor(handleId: string) {
        super();
        // The order is that of `data-handle-id` in the path editor.
        this.#ids = handleId.split('/') as [string, string, string];
    }

    override down(context: EditorFlowContext, event: DragPointer): void {
        const { _objectsMap } = context.projectStore.project!;
        const [widgetId, keyframeId, kind] = this.#ids;
        this.#widget = _objectsMap.get(widgetId) as Widget;
        const keyframe = _objectsMap.get(keyframeId) as TimelineKeyframe;
        // Puts the needle at the end that is dragged, which `move` checks before it snaps. Control
        // points leave selection and needle alone.
        if (kind === 'from' || kind === 'to') context.tabState.timeline!.selectKeyframes([keyframe], kind === 'from' ? 0 : keyframe.end);
        super.down(context, event);
        this.#origin = { x: this.#widget.left, y: this.#widget.top };
        this.#box = getObjectBoundingRect(this.#widget);
        const parts = getWidgetPath(this.#widget).map(({ keyframe }) => toPart(keyframe));
        const index = parts.findIndex(part => part.keyframe === keyframe);
        // Index -1 gives undefined, so the first part simply has no `#before`.
        [this.#before, this.#part, this.#after] = [parts[index - 1], parts[index]!, parts[index + 1]];
        this.undoGroup = context.projectStore.undoManager.openGroup();
    }

    override move(context: EditorFlowContext, event: DragPointer): void {
        super.move(context, event);
        const kind = this.#ids[2] as PathHandle;
        const { position } = context.tabState.timeline!;
        const { start, end } = this.#part.keyframe;
        // Snap lines are for the widget's box, so they count only while the needle has the widget
        // at this end of the part.
        const isWidgetThere = (kind === 'from' && position === start) || (kind === 'to' && position === end);
        this.snapLines.setEnabled(isWidgetThere);
        const moved = { x: Math.round(this.modelDistance.x), y: Math.round(this.modelDistance.y) };
        const { left, top } = this.snapLines.dragSnap({ ...this.#box, left: this.#box.left + moved.x, top: this.#box.top + moved.y });
        // The snapped box is turned back into an offset: with the box at 100, a move of 7 that
        // snaps to 110 gives 10.
        const by = isWidgetThere ? { x: left - this.#box.left, y: top - this.#box.top } : moved;
        // Run as one action, so observers see the point and its pulls change together.
        runInAction(() => this.#moveHandle(context, kind, by, !event.shiftKey));
    }

    #moveHandle({ projectStore: store }: EditorFlowContext, kind: PathHandle, by: Point, isSmooth: boolean): void {
        const { keyframe, end, pulls } = this.#part;
        const setPulls = (part: Part, changed: readonly Point[]) =>
            store.updateObject<TimelineKeyframe>(part.keyframe, { controlPoints: formatControlPoints(changed.flatMap(({ x, y }) => [x, y])) });
        // `with` returns a copy, so the saved pulls stay as they were at the press. The control
        // points are stored as one text, so the unchanged pull is written again too.
        const withPull = (part: Part, index: number, pull: Point) => setPulls(part, part.pulls.with(index, pull));
        if (kind === 'from') {
            // The path begins at the widget's own place, so its first handle moves the widget and
            // not a keyframe.
            store.updateObject<Widget>(this.#widget, { left: this.#origin.x + by.x, top: this.#origin.y + by.y });
            if (isSmooth && pulls.length) withPull(this.#part, 0, add(pulls[0]!, by));
        } else if (kind === 'to') {
            const { x, y } = add(end, by);
            // Only the values are replaced; whatever else `left` and `top` hold is kept.
            store.updateObject<TimelineKeyframe>(keyframe, { left: { ...keyframe.left, value: x }, top: { ...keyframe.top, value: y } });
            // A single pull belongs to the start, so it stays when the end moves. The first pull
            // of the next part hangs on the same joint and goes along.
            if (isSmooth && pulls.length === 2) withPull(this.#part, 1, add(pulls[1]!, by));
            if (isSmooth && this.#after?.pulls.length) withPull(this.#after, 0, add(this.#after.pulls[0]!, by));
        } else {
            const index = kind === 'cp1' ? 0 : 1;
            const pull = add(pulls[index]!, by);
            withPull(this.#part, index, pull);
            if (!isSmooth) return;
            // The joint is the end of the part before, and only a second pull there lies on its
            // far side. It turns to stay opposite the dragged one.
            if (kind === 'cp1' && this.#before?.pulls.length === 2) withPull(this.#before, 1, mirrorPull(this.#before.end, pull, this.#before.pulls[1]!));
            // Here the joint is this part's own end, and the first pull of the next part turns.
            if (kind === 'cp2' && this.#after?.pulls.length) withPull(this.#after, 0, mirrorPull(end, pull, this.#after.pulls[0]!));
        }
    }
}

const add = (a: Point, b: Point): Point => ({ x: a.x + b.x, y: a.y + b.y });

function toPart(keyframe: TimelineKeyframe): Part {
    const [x1, y1, x2, y2] = keyframe.controlPointsArray;
    // Incomplete pairs are dropped, so the length of `pulls` tells how the part is curved.
    const pulls = [
        [x1, y1],
        [x2, y2]
    ].flatMap(([x, y]) => (x === undefined || y === undefined ? [] : [{ x, y }]));
    return { keyframe, end: { x: keyframe.left.value ?? 0, y: keyframe.top.value ?? 0 }, pulls };
}
