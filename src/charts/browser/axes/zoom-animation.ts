/*
 * Applies a change at once, then replays the way from the old range to the new one through `show`,
 * having read the target back after the change.
 */
import { runInAction } from 'mobx';
import { globalViewOptions } from '../options/global-view-options.ts';
import type { AnimationController } from './animation-controller.ts';

const ZOOM_TIME = 250;

type Pair = readonly [number, number];

interface AnimatedAxis {
    isAnimationActive: boolean;
    readonly animationController: AnimationController;
}

/** Makes a change of what an axis shows visible as a movement, unless the user wants none. */
export function animateChange(axis: AnimatedAxis, { read, show, change }: { read: () => Pair; show: (shown: Pair) => void; change: () => void }): void {
    if (!globalViewOptions.enableZoomAnimations) return runInAction(change);
    axis.animationController.finish();
    const before = read();
    runInAction(change);
    const after = read();
    const step = (t: number) =>
        runInAction(() => {
            // Both ends move in a straight line: from [0, 100] to [20, 60], half way is [10, 80].
            show([before[0] + t * (after[0] - before[0]), before[1] + t * (after[1] - before[1])]);
            axis.isAnimationActive = t < 1;
        });
    // Puts the old range back in the same turn as the change.
    step(0);
    axis.animationController.animate(ZOOM_TIME, { step });
}
