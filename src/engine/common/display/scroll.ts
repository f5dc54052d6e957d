import { clamp } from '../../../base/common/numbers.ts';

/** How long what was thrown goes on, in milliseconds: after each such time a third of its speed is left. */
const GLIDE = 325;
/** Whoever holds still for so long before he lets go has thrown nothing, in milliseconds. */
export const HOLD = 80;
/** In pixels per millisecond. */
const STANDSTILL = 0.01;

/** How far a list has been drawn along. */
export class Scroll {
    /** In pixels from the beginning. */
    offset = 0;
    /** The greatest offset; 0: everything can be seen. */
    limit = 0;
    isHorizontal = false;
    private speed = 0;
    private hasMoved = false;

    /** Answers whether there was room for that. */
    drag(pixels: number): boolean {
        const { offset } = this;
        this.offset = clamp(offset + pixels, 0, this.limit);
        if (this.offset === offset) return false;
        return (this.hasMoved = true);
    }

    setLimit(limit: number): void {
        this.limit = Math.max(limit, 0);
        this.drag(0);
    }

    /** Answers whether it was gliding. */
    hold(): boolean {
        const isGliding = this.speed !== 0;
        this.speed = 0;
        return isGliding;
    }

    throw(speed: number): void {
        this.speed = speed;
    }

    /** Glides so many pixels further than it would have. */
    push(pixels: number): void {
        this.speed += pixels / GLIDE;
    }

    /** Lets time go on. Answers whether anything has moved since the last time. */
    move(elapsed: number): boolean {
        if (this.speed && elapsed > 0) {
            // The exact way of a speed that falls steadily, however late the frame is.
            const rest = Math.exp(-elapsed / GLIDE);
            const hasRoom = this.drag(this.speed * GLIDE * (1 - rest));
            this.speed *= rest;
            if (Math.abs(this.speed) < STANDSTILL || !hasRoom) this.speed = 0;
        }
        const { hasMoved } = this;
        this.hasMoved = false;
        return hasMoved;
    }
}
