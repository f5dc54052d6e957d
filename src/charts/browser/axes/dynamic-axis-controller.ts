/*
 * Shows an axis over a free interval, taken from the model's zoom mode or, during an animation,
 * from the running values. The ends, pixel positions and ticks all follow from interval. Panning
 * and zooming write custom ends into the model's dynamic zoom, where interval picks them up
 * through MobX. panTo writes at once, the other moves go through animateChange.
 */
import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { AxisController } from './axis-controller.ts';
import type { DynamicZoom } from './axis-model.ts';
import type { AxisTick } from './axis-tick.ts';
import { linearTicks, logarithmicTicks } from './dynamic-ticks.ts';
import { animateChange } from './zoom-animation.ts';

const ZOOM_FACTOR = 1.5;
/** The part of what is shown that one step of the wheel moves by. */
const WHEEL_PART = 0.05;

/** Shows any interval, with lines at round values. */
export class DynamicAxisController extends AxisController {
    /** What is shown while an animation runs. */
    private animated: readonly [number, number] = [0, 0];

    constructor(...args: ConstructorParameters<typeof AxisController>) {
        super(...args);
        makeObservable<this, 'animated' | 'labels'>(this, { animated: observableRef, interval: computed, ticks: computed, labels: computed });
    }

    /**
     * The order of the cases matters: digital and preview axes ignore the zoom, and a running
     * animation goes before what the model already holds.
     */
    get interval(): readonly [number, number] {
        const { minValue, maxValue, defaultFrom, defaultTo, dynamic } = this.axisModel;
        if (this.isDigital) return [0, 1];
        if (this.chartsController.mode === 'preview') return [this.minValue, this.maxValue];
        if (this.isAnimationActive) return this.animated;
        if (dynamic.zoomMode === 'all') return [this.minValue, this.maxValue];
        // Equal defaults get room on a y axis: 5 and 5 become 4.5 to 5.5. A custom interval is
        // taken as it stands.
        return dynamic.zoomMode === 'default' ? this.withRoom(defaultFrom ?? minValue, defaultTo ?? maxValue) : [dynamic.from, dynamic.to];
    }

    override get from(): number {
        return this.interval[0];
    }

    override get to(): number {
        return this.interval[1];
    }

    override get maxScale(): number {
        return this.axisModel.maxScale ?? super.maxScale;
    }

    /** Those that the user has chosen, or the unit's own. */
    get steps(): readonly number[] {
        // Both y axes of a chart share the list at its chartIndex; an empty list counts as none
        // chosen.
        const { steps } = this.chartsController.viewOptions.axesLines;
        const own = this.chartController ? steps?.y?.[this.chartController.chartIndex] : steps?.x;
        return own?.length ? own : this.unit.units;
    }

    override get ticks(): AxisTick[] {
        return this.logarithmic ? logarithmicTicks(this) : linearTicks(this);
    }

    protected override get labels(): string[] {
        return this.ticks.map(({ label }) => label);
    }

    override panTo(from: number): void {
        const { distance } = this;
        runInAction(() => Object.assign(this.keptZoom, { zoomMode: 'custom', from, to: from + distance }));
    }

    override panByDirection(direction: number): void {
        // While an animation runs, from and distance are passing values, so it has to end before
        // they are read.
        this.animationController.finish();
        const from = this.from + WHEEL_PART * direction * this.distance;
        this.change(() => Object.assign(this.keptZoom, { zoomMode: 'custom', from, to: from + this.distance }));
    }

    override zoom(from: number, to: number): void {
        this.change(() => Object.assign(this.keptZoom, { zoomMode: 'custom', from, to }));
    }

    protected override zoomStep(pivotPx: number, zoomIn: boolean): void {
        const distance = zoomIn ? this.distance / ZOOM_FACTOR : this.distance * ZOOM_FACTOR;
        // The value under the pivot keeps its pixel: 0 to 300 on 300 px, zoomed in at 75 px,
        // becomes 25 to 225, and 75 px still stands for 75.
        const from = this.from + ((this.distance - distance) * pivotPx) / this.distancePx;
        this.zoom(from, from + distance);
    }

    protected override get keptZoom(): DynamicZoom {
        return this.axisModel.dynamic;
    }

    protected override change(change: () => void): void {
        animateChange(this, { read: () => this.interval, show: shown => (this.animated = shown), change });
    }
}
