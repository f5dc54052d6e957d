import { updateClientRect } from '../../../../pages/browser/canvas/canvas-surface.tsx';
import { WheelZoom } from '../../../../pages/browser/canvas/wheel-zoom.ts';
import { isZoom } from '../../../../ui/browser/keys-and-buttons.ts';
import type { Transform } from '../../../../pages/common/drawing/transform.ts';

/** In milliseconds: a wheel that rests this long isn't being turned. */
const REST = 200;

/** The class of what lies over a canvas while its wheel is turned. */
export const COVER = 'canvas-cover';

/** Moves and zooms a view as the wheel says. */
export class ViewWheel {
    readonly #zoomer = new WheelZoom();
    readonly #cover = document.createElement('div');
    #resting: ReturnType<typeof setTimeout> | undefined;

    constructor(
        private readonly element: HTMLElement,
        private readonly getTransform: () => Transform
    ) {}

    turn(event: WheelEvent): void {
        if (!isZoom(event) && scrollsText(event)) return;
        event.preventDefault();
        event.stopPropagation();
        this.#coverElements();
        const { deltaX, deltaY, shiftKey } = event;
        if (isZoom(event)) this.#zoom(event);
        else this.getTransform().translateBy(shiftKey ? { x: -deltaY, y: -deltaX } : { x: -deltaX, y: -deltaY });
    }

    /** For each turn the browser looks for the element under the pointer, which takes long among many. */
    #coverElements(): void {
        if (!this.#cover.isConnected) {
            this.#cover.className = COVER;
            this.element.append(this.#cover);
        }
        clearTimeout(this.#resting);
        this.#resting = setTimeout(() => this.#cover.remove(), REST);
    }

    /** What is under the pointer stays there. */
    #zoom(event: WheelEvent): void {
        const transform = this.getTransform();
        const scale = this.#zoomer.turn(event, transform);
        if (scale === undefined) return;
        updateClientRect(this.element, transform);
        transform.zoomAt({ x: event.clientX, y: event.clientY }, scale);
    }
}

/** The text of a long script moves first, as far as it goes. */
function scrollsText({ target, deltaY }: WheelEvent): boolean {
    const text = (target as Element).closest('.action-node-body pre');
    if (!text) return false;
    const hidden = text.scrollHeight - text.clientHeight;
    return deltaY < 0 ? text.scrollTop > 0 : Math.ceil(text.scrollTop) < hidden;
}
