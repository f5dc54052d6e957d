import { clamp } from '../../../base/common/numbers.ts';

export interface Animation {
    /** From 0 to 1. */
    step(t: number): void;
}

/** Runs at most one animation, a step per frame. */
export class AnimationController {
    private running: { duration: number; animation: Animation; start: number } | undefined;

    /** An animation that still runs is brought to its end first. */
    animate(duration: number, animation: Animation): void {
        this.finish();
        this.running = { duration, animation, start: performance.now() };
        requestAnimationFrame(this.frameAnimation);
    }

    finish(): void {
        const { running } = this;
        this.running = undefined;
        running?.animation.step(1);
    }

    private readonly frameAnimation = (): void => {
        if (!this.running) return;
        const { start, duration, animation } = this.running;
        const t = clamp((performance.now() - start) / duration, 0, 1);
        if (t === 1) return this.finish();
        animation.step(t);
        requestAnimationFrame(this.frameAnimation);
    };
}
