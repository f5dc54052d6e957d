/*
 * Takes the pointer, wheel and scroll events of one canvas element and decides what each means. A
 * press is offered to a component being placed and otherwise to a mouse handler chosen by the
 * press rules; that handler then gets the moves until the release or a cancellation. What was
 * noted at the press decides whether the release also selects, counts as a click or opens the
 * menu. While a handler other than a panning one is active, a loop of animation frames scrolls the
 * view at the borders.
 */
import { makeObservable, observableRef, runInAction } from 'mobx';
import { pointDistance } from '../../../base/common/geometry.ts';
import { updateClientRect } from '../../../pages/browser/canvas/canvas-surface.tsx';
import { getEdgeDepth, getEdgeScroll } from '../../../pages/common/drawing/edge-scroll.ts';
import type { Point } from '../../../pages/common/drawing/transform.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { DRAGGABLE_OVERLAY_ELEMENT_ID, Draggable, type DragPointer } from '../../../ui/browser/drag/draggable.ts';
import { buttonsOf, MIDDLE_BUTTON, PRIMARY_BUTTON, RIGHT_BUTTON } from '../../../ui/browser/keys-and-buttons.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { DragMouseHandler } from './gestures/drag-mouse-handler.ts';
import { LVGLPanMouseHandler } from './gestures/lvgl-pan-mouse-handler.ts';
import type { MouseHandler } from './gestures/mouse-handler.ts';
import { PanMouseHandler } from './gestures/pan-mouse-handler.ts';
import { addsToSelection, chooseMouseHandler, LONGEST_WITH_MENU } from './press-rules.ts';
import { isSelectable } from './view/view-state.ts';
import { ViewWheel } from './view/view-wheel.ts';
import { findScrollable, getHovered, getObjectFromPoint } from './hit-test.ts';
import { showFlowContextMenu } from './context-menu.ts';

/** Two clicks within this time, in milliseconds, and this distance, in pixels, are a double click. */
const CONF_DOUBLE_CLICK_TIME = 350;
const CONF_DOUBLE_CLICK_DISTANCE = 5;

/** What a wheel that turns in steps tells for each. */
const WHEEL_NOTCH = 100;

/**
 * These gestures move the view themselves, so neither the wheel nor the scrolling at the borders
 * may move it as well.
 */
const isPan = (handler: MouseHandler | undefined): boolean => handler instanceof PanMouseHandler || handler instanceof LVGLPanMouseHandler;

interface Click extends Point {
    time: number;
}

/** Turns what pointer and wheel do on a canvas into gestures, clicks, menus, and moves of the view. */
export class Canvas {
    mouseHandler: MouseHandler | undefined = undefined;
    readonly #draggable: Draggable;
    readonly #viewWheel: ViewWheel;
    /**
     * Kept from the press, because by the release the event no longer tells which buttons were
     * down.
     */
    #buttonsAtDown = 0;
    #pointAtDown: Point = { x: 0, y: 0 };
    /**
     * Emptied by a press that moved too far or used other buttons, so that neither can be the
     * first half of a double click.
     */
    #lastClick: Click | undefined;
    /** The press has taken hold of the selection. A release without a movement then selects what lies on top. */
    #holdsSelection = false;
    #scrollFrame = 0;
    /** A component that was chosen in the palette comes before all gestures. `over` answers whether there is one. */
    placing: { over(event: PointerEvent): boolean; drop(): void; leave(): void; putBack(): void } | undefined;

    constructor(
        private readonly context: EditorFlowContext,
        private readonly element: HTMLElement
    ) {
        makeObservable(this, { mouseHandler: observableRef });
        this.#viewWheel = new ViewWheel(element, () => context.viewState.transform);
        this.#draggable = new Draggable({
            onDragStart: event => this.#down(event),
            onDragMove: event => this.#move(event),
            onDragEnd: (event, cancelled) => this.#up(event, cancelled),
            onMove: event => this.#hover(event),
            onDraggableWheel: event => this.#wheel(event)
        });
        this.#draggable.attach(element);
        // Not passive, since a handler that wants to keep the browser from scrolling can only do
        // so then.
        element.addEventListener('wheel', this.#wheel, { passive: false });
        element.addEventListener('pointerleave', this.#leave);
        element.addEventListener('scroll', this.#followScroll);
    }

    /** Ends a gesture that is under way as cancelled. */
    dispose(): void {
        this.#end(true);
        this.#draggable.attach(null);
        // Removing works because the handlers are arrow functions in fields: the same function
        // objects that the constructor added.
        this.element.removeEventListener('wheel', this.#wheel);
        this.element.removeEventListener('pointerleave', this.#leave);
        this.element.removeEventListener('scroll', this.#followScroll);
    }

    /** A browser scrolls to where somebody writes. The view goes there instead, and with it all that lies over it. */
    readonly #followScroll = (): void => {
        const { scrollLeft, scrollTop } = this.element;
        // Scrolling back to 0, 0 below can raise this event again, and that second call ends here.
        if (scrollLeft === 0 && scrollTop === 0) return;
        this.element.scrollTo(0, 0);
        this.context.viewState.transform.translateBy({ x: -scrollLeft, y: -scrollTop });
    };

    #down(event: PointerEvent): void {
        // Comes first, as all that follows turns window points into page points by this rectangle.
        updateClientRect(this.element, this.context.viewState.transform);
        // A gesture that never got its release is cancelled before another can begin.
        this.#end(true);
        this.context.viewState.setHovered(undefined);
        this.#buttonsAtDown = buttonsOf(event);
        this.#pointAtDown = { x: event.clientX, y: event.clientY };
        this.#holdsSelection = false;
        if (this.#buttonsAtDown === PRIMARY_BUTTON && this.placing?.over(event)) return this.placing.drop();
        const handler = chooseMouseHandler(this.context, event);
        // True for a plain primary press that drags the selection or starts no gesture at all. A
        // press that adds to the selection is left out, or its release would replace what was just
        // selected.
        this.#holdsSelection = this.#buttonsAtDown === PRIMARY_BUTTON && !addsToSelection(event) && (!handler || handler instanceof DragMouseHandler);
        if (!handler) return;
        runInAction(() => (this.mouseHandler = handler));
        handler.down(this.context, toPointer(event));
        this.element.style.cursor = handler.cursor;
        document.getElementById(DRAGGABLE_OVERLAY_ELEMENT_ID)!.style.cursor = handler.cursor;
        if (!isPan(handler)) this.#scrollAtEdges();
    }

    #move(event: DragPointer): void {
        const handler = this.mouseHandler;
        if (!handler) return;
        // A pointer that rests at the border still pushes against it.
        const { movementX, movementY } = event.movementX || event.movementY ? event : handler.lastPointerEvent;
        handler.move(this.context, { ...toPointer(event), movementX, movementY });
    }

    #up(event: PointerEvent | undefined, cancelled: boolean): void {
        const { mouseHandler } = this;
        // This and the next value are read before #end, which lets the handler finish and forgets
        // it.
        const hasMoved = this.context.viewState.isDragging;
        // A right press that pans by no more than LONGEST_WITH_MENU still opens the menu.
        const hasPanned = (mouseHandler instanceof PanMouseHandler && mouseHandler.distance > LONGEST_WITH_MENU) || mouseHandler instanceof LVGLPanMouseHandler;
        this.#end(cancelled);
        if (!event || cancelled) return;
        // Selecting comes before the click, so a double click opens what it has just selected.
        if (this.#holdsSelection && !hasMoved) this.#selectOnTop(event);
        if (this.#buttonsAtDown === PRIMARY_BUTTON) this.#click(event);
        else this.#lastClick = undefined;
        if (this.#buttonsAtDown !== RIGHT_BUTTON || hasPanned) return;
        // The menu is for what stands on the canvas.
        this.placing?.putBack();
        showFlowContextMenu(this.context, event);
    }

    #end(cancelled: boolean): void {
        const handler = this.mouseHandler;
        if (!handler) return;
        // The loop reads the handler without a check, so no frame may run once it is gone.
        cancelAnimationFrame(this.#scrollFrame);
        this.element.style.cursor = '';
        // One action, so observers see the handler vanish together with all that it changes at its
        // end.
        runInAction(() => {
            this.mouseHandler = undefined;
            handler.up(this.context, cancelled);
        });
    }

    #click(event: PointerEvent): void {
        const click = { x: event.clientX, y: event.clientY, time: event.timeStamp };
        const last = this.#lastClick;
        this.#lastClick = undefined;
        // A press that ends more than 5 pixels from where it began is a drag and no click.
        if (pointDistance(click, this.#pointAtDown) > CONF_DOUBLE_CLICK_DISTANCE) return;
        this.#lastClick = click;
        // Clicks at 1000 and 1300 ms in one place make a double click. With the second at 1400 ms
        // it is too late, and it counts as a first click instead.
        if (last && click.time - last.time <= CONF_DOUBLE_CLICK_TIME && pointDistance(click, last) <= CONF_DOUBLE_CLICK_DISTANCE)
            this.context.tabState.openSelection();
    }

    #selectOnTop(event: PointerEvent): void {
        const { viewState } = this.context;
        const object = getObjectFromPoint(this.context, viewState.transform.pointerEventToPagePoint(event), true)?.object;
        // If nothing selectable lies there, the selection stays as it is.
        if (object && isSelectable(object)) viewState.selectObjects([object]);
    }

    #hover(event: PointerEvent): void {
        // While a component is being placed, nothing beneath it is marked as hovered.
        if (this.placing?.over(event)) return;
        const { viewState } = this.context;
        viewState.setHovered(getHovered(this.context, event.target as Element, viewState.transform.pointerEventToPagePoint(event)));
    }

    #leave = (): void => {
        this.placing?.leave();
        this.context.viewState.setHovered(undefined);
    };

    #wheel = (event: WheelEvent): void => {
        if (event.buttons === MIDDLE_BUTTON || isPan(this.mouseHandler)) return;
        if (event.altKey && isLVGLProject(this.context.flow)) return this.#scrollContents(event);
        this.#viewWheel.turn(event);
        // The page has moved under a resting pointer, so the gesture under way has to be told.
        this.mouseHandler?.onTransformChanged(this.context);
    };

    /** Instead of the view. */
    #scrollContents(event: WheelEvent): void {
        event.preventDefault();
        event.stopPropagation();
        // A notch of 100 becomes 20, while the finer steps of a touchpad, such as 37, stay as they
        // are. Shift swaps the two directions.
        const [x, y] = [event.deltaX, event.deltaY].map(delta => (Math.abs(delta) === WHEEL_NOTCH ? delta / 5 : delta)) as [number, number];
        findScrollable(this.context, event)?.scrollContents(...((event.shiftKey ? [y, x] : [x, y]) as [number, number]));
    }

    /** The view follows a gesture that pushes against the border. */
    #scrollAtEdges(): void {
        let last: number | undefined;
        const step = (now: number) => {
            // Asks for the next frame first, so the loop runs on until #end cancels it.
            this.#scrollFrame = requestAnimationFrame(step);
            const handler = this.mouseHandler!;
            const { transform } = this.context.viewState;
            const { x, y } = getEdgeDepth(transform.clientRect, handler.lastPointerEvent);
            const isPushing = x !== 0 || y !== 0;
            // The first frame at the border only notes the time. With frames at 1000 and 1016 ms,
            // the second scrolls for 16 ms.
            if (isPushing && last !== undefined) {
                transform.translateBy({ x: getEdgeScroll(x, now - last), y: getEdgeScroll(y, now - last) });
                handler.onTransformChanged(this.context);
            }
            // Forgotten away from the border, or the next push would scroll for all the time in
            // between.
            last = isPushing ? now : undefined;
        };
        this.#scrollFrame = requestAnimationFrame(step);
    }
}

/**
 * Copies field by field, because a DOM event has these as getters on its prototype, which a spread
 * would leave out.
 */
const toPointer = ({ clientX, clientY, movementX, movementY, ctrlKey, metaKey, shiftKey, timeStamp }: DragPointer): DragPointer => ({
    clientX,
    clientY,
    movementX,
    movementY,
    ctrlKey,
    metaKey,
    shiftKey,
    timeStamp
});
