import type { Transform } from '../../common/drawing/transform.ts';

/** Of the wheel's own units; touchpads send many small ones. */
const ZOOM_STEP = 10;

/** Zooms as the wheel says, step by step. */
export class WheelZoom {
    #delta = 0;

    /** Answers the next scale, once the wheel was turned far enough. */
    turn({ deltaY }: WheelEvent, { nextScale, previousScale }: Transform): number | undefined {
        this.#delta += deltaY;
        if (Math.abs(this.#delta) <= ZOOM_STEP) return undefined;
        const scale = this.#delta < 0 ? nextScale : previousScale;
        this.#delta = 0;
        return scale;
    }
}
