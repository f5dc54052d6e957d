/** Id of the element that covers the window during a drag, so that hit tests can see through it. */
export const DRAGGABLE_OVERLAY_ELEMENT_ID = 'qel-draggable-overlay-element';

const CAPTURING = 'qel-flow-editor-capture-pointers';
const NOT_CAPTURING = 'qel-flow-editor-not-capture-pointers';

/** What a drag step knows of the pointer. A step repeated because a key changed has that key event's modifiers. */
export type DragPointer = Pick<
    PointerEvent,
    'clientX' | 'clientY' | 'movementX' | 'movementY' | 'ctrlKey' | 'metaKey' | 'shiftKey' | 'timeStamp'
>;

export interface DraggableConfiguration<Parameters = void> {
    /** A drag starts at this place of the window. What it returns is handed to the other steps. */
    onDragStart?(event: PointerEvent, x: number, y: number): Parameters;
    /** The pointer is this far from where it was pressed. */
    onDragMove?(event: DragPointer, dx: number, dy: number, parameters: Parameters): void;
    /** `cancelled` is false only when the pointer was released. */
    onDragEnd?(event: PointerEvent | undefined, cancelled: boolean, parameters: Parameters): void;
    /** The pointer moves over the element while nothing is dragged. */
    onMove?(event: PointerEvent): void;
    onDraggableWheel?(event: WheelEvent): void;
}

interface Drag<Parameters> {
    x: number;
    y: number;
    pointerId: number;
    overlay: HTMLElement;
    userSelect: string;
    parameters: Parameters;
    lastMove?: DragPointer;
}

/**
 * Turns pointer presses on an element into drags. While one runs, a transparent overlay keeps every other view from
 * reacting to the pointer, and Escape cancels it.
 */
export class Draggable<Parameters = void> {
    /** Shown over the whole window during the next drag. */
    cursor = 'default';

    private element: HTMLElement | SVGElement | null = null;
    private drag: Drag<Parameters> | undefined;

    constructor(private readonly configuration: DraggableConfiguration<Parameters>) {}

    /** Follows another element, or none. Ignored while a drag runs. */
    attach(element: HTMLElement | SVGElement | null): void {
        if (this.drag) return;
        this.element?.removeEventListener('pointerdown', this.onPointerDown as EventListener);
        this.element?.removeEventListener('pointermove', this.onPointerMove as EventListener);
        this.element = element;
        element?.addEventListener('pointerdown', this.onPointerDown as EventListener);
        element?.addEventListener('pointermove', this.onPointerMove as EventListener);
    }

    private readonly onPointerDown = (event: PointerEvent): void => {
        this.end(undefined, true);
        const element = this.element;
        if (!element || isKept(event.target)) return;
        element.closest<HTMLElement>('[tabindex]')?.focus({ preventScroll: true });
        event.preventDefault();
        event.stopPropagation();

        element.addEventListener('pointerup', this.onPointerUp as EventListener);
        element.addEventListener('pointercancel', this.onPointerCancel as EventListener);
        window.addEventListener('keydown', this.onKey, true);
        window.addEventListener('keyup', this.onKey, true);
        const userSelect = document.body.style.userSelect;
        document.body.style.userSelect = 'none';
        const overlay = this.cover();
        element.setPointerCapture(event.pointerId);

        const drag = { x: event.clientX, y: event.clientY, pointerId: event.pointerId, overlay, userSelect };
        // The drag counts as running while its start is handled, so that a failure there can still be ended.
        this.drag = drag as Drag<Parameters>;
        this.drag.parameters = this.configuration.onDragStart?.(event, event.clientX, event.clientY) as Parameters;
    };

    private cover(): HTMLElement {
        const overlay = document.createElement('div');
        overlay.id = DRAGGABLE_OVERLAY_ELEMENT_ID;
        Object.assign(overlay.style, {
            position: 'absolute',
            left: '0',
            top: '0',
            width: '100%',
            height: '100%',
            zIndex: '1000',
            cursor: this.cursor || 'default'
        });
        // The overlay sees the pointer only when the element has lost it.
        overlay.addEventListener('pointermove', event => this.end(event, true));
        overlay.addEventListener('wheel', event => this.configuration.onDraggableWheel?.(event), { passive: false });
        document.body.append(overlay);
        return overlay;
    }

    private readonly onPointerMove = (event: PointerEvent): void => {
        if (this.drag) this.move(event);
        else this.configuration.onMove?.(event);
    };

    private move(event: DragPointer): void {
        const drag = this.drag!;
        drag.lastMove = event;
        this.configuration.onDragMove?.(event, event.clientX - drag.x, event.clientY - drag.y, drag.parameters);
    }

    private readonly onPointerUp = (event: PointerEvent): void => this.end(event, false);

    private readonly onPointerCancel = (event: PointerEvent): void => this.end(event, true);

    private readonly onKey = (event: KeyboardEvent): void => {
        if (event.key === 'Escape') {
            event.preventDefault();
            event.stopPropagation();
            this.end(undefined, true);
            return;
        }
        // Keys only steer the drag: what is being moved must not be deleted, or undone, meanwhile.
        if (event.type === 'keydown') {
            event.preventDefault();
            event.stopPropagation();
        }
        const last = this.drag?.lastMove;
        if (!last) return;
        const { clientX, clientY, movementX, movementY } = last;
        const { ctrlKey, metaKey, shiftKey, timeStamp } = event;
        this.move({ clientX, clientY, movementX, movementY, ctrlKey, metaKey, shiftKey, timeStamp });
    };

    private end(event: PointerEvent | undefined, cancelled: boolean): void {
        const { drag, element } = this;
        if (!drag) return;
        try {
            this.configuration.onDragEnd?.(event, cancelled, drag.parameters);
        } catch (error) {
            console.error(error);
        }
        drag.overlay.remove();
        document.body.style.userSelect = drag.userSelect;
        if (element?.hasPointerCapture(drag.pointerId)) element.releasePointerCapture(drag.pointerId);
        element?.removeEventListener('pointerup', this.onPointerUp as EventListener);
        element?.removeEventListener('pointercancel', this.onPointerCancel as EventListener);
        window.removeEventListener('keydown', this.onKey, true);
        window.removeEventListener('keyup', this.onKey, true);
        this.drag = undefined;
    }
}

/** A press belongs to a view inside that handles presses itself, unless a nearer mark gives it back. */
function isKept(target: EventTarget | null): boolean {
    const mark = target instanceof Element ? target.closest(`.${CAPTURING}, .${NOT_CAPTURING}`) : null;
    return mark !== null && !mark.classList.contains(NOT_CAPTURING);
}
