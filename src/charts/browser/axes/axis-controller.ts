import { computed, makeObservable, observable } from 'mobx';
import { clamp } from '../../../base/common/numbers.ts';
import type { Unit } from '../../../base/common/unit.ts';
import { isOnBlack } from '../options/global-view-options.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import { AnimationController } from './animation-controller.ts';
import type { IAxisModel, ZoomMode } from './axis-model.ts';
import { type AxisTick, LABEL_PRECISION, labelOf } from './axis-tick.ts';
import { aroundValues } from './find-range.ts';
import { fromLogScale, toLogScale } from './log-scale.ts';
import { labelWidth } from './text-width.ts';

export type AxisPosition = 'x' | 'y' | 'yRight';

/** Turns values of an axis into pixels and back, and changes what is shown of it. The zoom itself stands in the model. */
export abstract class AxisController {
    readonly minScale: number = 1e-15;
    readonly animationController = new AnimationController();
    isAnimationActive = false;

    /** The x axis of a stack belongs to no chart. */
    constructor(
        readonly position: AxisPosition,
        readonly chartsController: ChartsController,
        readonly chartController: ChartController | undefined,
        readonly axisModel: IAxisModel
    ) {
        makeObservable(this, { isAnimationActive: observable, labelTextsWidth: computed, minValue: computed, maxValue: computed });
    }

    abstract get from(): number;
    abstract get to(): number;
    /** In the order in which they were found, not by position. */
    abstract get ticks(): AxisTick[];
    /** All texts that may stand beside the axis. */
    protected abstract get labels(): string[];

    abstract panTo(from: number): void;
    /** One step of the wheel. */
    abstract panByDirection(direction: number): void;
    abstract zoom(from: number, to: number): void;
    /** One step, which there is room for. */
    protected abstract zoomStep(pivotPx: number, zoomIn: boolean): void;
    /** Where the model keeps the zoom. */
    protected abstract get keptZoom(): { zoomMode: ZoomMode };
    /** Changes the zoom, which the user sees moving. */
    protected abstract change(change: () => void): void;

    zoomAll(): void {
        this.change(() => (this.keptZoom.zoomMode = 'all'));
    }

    zoomDefault(): void {
        this.change(() => (this.keptZoom.zoomMode = 'default'));
    }

    zoomIn = (): void => this.zoomAroundPivotPoint(this.distancePx / 2, true);
    zoomOut = (): void => this.zoomAroundPivotPoint(this.distancePx / 2, false);

    /** The value at this place stays there. */
    zoomAroundPivotPoint(pivotPx: number, zoomIn: boolean): void {
        // Quick turns of the wheel add up.
        this.animationController.finish();
        if (zoomIn ? this.zoomInEnabled : this.zoomOutEnabled) this.zoomStep(pivotPx, zoomIn);
    }

    get unit(): Unit {
        return this.axisModel.unit;
    }

    /** Shows 0 to 1, without labels, buttons and scroll bar. */
    get isDigital(): boolean {
        return this.axisModel.isDigital ?? false;
    }

    get logarithmic(): boolean {
        return this.axisModel.logarithmic ?? false;
    }

    get minValue(): number {
        return this.dataRange.min;
    }

    get maxValue(): number {
        return this.dataRange.max;
    }

    protected get dataRange(): { min: number; max: number } {
        const { chartController, chartsController, position } = this;
        if (!chartController) return { min: chartsController.minValue, max: chartsController.maxValue };
        const [min, max] = this.withRoom(chartController.minValue[position], chartController.maxValue[position]);
        return { min, max };
    }

    protected withRoom(from: number, to: number): readonly [number, number] {
        return this.position === 'x' ? [from, to] : aroundValues(from, to);
    }

    get range(): number {
        return this.maxValue - this.minValue;
    }

    get distancePx(): number {
        return this.position === 'x' ? this.chartsController.chartWidth : this.chartsController.chartHeight;
    }

    get distance(): number {
        return this.to - this.from || 1;
    }

    /** Pixels per value. */
    get scale(): number {
        return this.distancePx / this.distance;
    }

    get maxScale(): number {
        return 1e15;
    }

    get zoomInEnabled(): boolean {
        return this.scale < this.maxScale;
    }

    get zoomOutEnabled(): boolean {
        return this.scale > this.minScale;
    }

    get isScrollBarEnabled(): boolean {
        return (this.from > this.minValue || this.to < this.maxValue) && this.range !== 0;
    }

    /** Of the line with the most. */
    get numSamples(): number {
        return Math.max(0, ...this.chartsController.lineControllers.map(line => line.getWaveformModel()?.length ?? 0));
    }

    /** The width of the widest label, in pixels. */
    get labelTextsWidth(): number {
        return this.isDigital ? 0 : Math.ceil(Math.max(0, ...this.labels.map(labelWidth)));
    }

    get isOnBlack(): boolean {
        return isOnBlack();
    }

    pxToLinearValue(px: number): number {
        return this.from + px / this.scale;
    }

    linearValueToPx(value: number): number {
        return (value - this.from) * this.scale;
    }

    pxToValue(px: number): number {
        const value = this.pxToLinearValue(px);
        return this.logarithmic ? this.toLogScale(value) : value;
    }

    valueToPx(value: number): number {
        return this.linearValueToPx(this.logarithmic ? this.fromLogScale(value) : value);
    }

    /** A logarithmic axis has its values over the length that they have on a linear one. */
    toLogScale(value: number): number {
        return clamp(toLogScale(value, this.maxValue, this.axisModel.smallestValue), this.minValue, this.maxValue);
    }

    private fromLogScale(value: number): number {
        return clamp(fromLogScale(value, this.maxValue, this.axisModel.smallestValue), this.minValue, this.maxValue);
    }

    /**
     * What the axis says where a value stands, and back. Labels, the cursor, rulers and typed values all go through this pair:
     * a semi-logarithmic axis runs over logarithms, and nobody wants to read those.
     */
    toShown(value: number): number {
        const { semiLogarithmic } = this.axisModel;
        return semiLogarithmic ? 10 ** (value + semiLogarithmic.a) + semiLogarithmic.b : value;
    }

    fromShown(shown: number): number {
        const { semiLogarithmic } = this.axisModel;
        return semiLogarithmic ? Math.log10(shown - semiLogarithmic.b) - semiLogarithmic.a : shown;
    }

    write(value: number, precision?: number): string {
        return this.unit.formatValue(this.toShown(value), precision);
    }

    /** With so many digits, or with as many more as it takes to tell it from what lies a pixel away, or nearer where that is given. */
    writePlace(value: number, digits = LABEL_PRECISION, apart = Infinity): string {
        // A label lies within a hundredth of the step: so this one within half a pixel.
        const step = 50 * Math.min(1 / this.scale, apart);
        return labelOf(this, value, step, digits);
    }

    writeDistance(from: number, to: number, precision?: number): string {
        return this.unit.formatValue(this.toShown(to) - this.toShown(from), precision);
    }

    /** The value that a text stands for; nothing when it is none, or lies beyond the ends of the axis. */
    read(text: string): number | undefined {
        const shown = this.unit.parseValue(text);
        if (shown === null) return undefined;
        const value = this.fromShown(shown);
        const { minValue, maxValue } = this;
        // The ends themselves are written with fewer digits than they have.
        const tolerance = (maxValue - minValue) * 1e-9;
        return value >= minValue - tolerance && value <= maxValue + tolerance ? clamp(value, minValue, maxValue) : undefined;
    }

    valueToPoint({ time, value }: { time: number; value: number }): { x: number; y: number } {
        return { x: this.chartsController.xAxisController.valueToPx(time), y: this.valueToPx(value) };
    }

    pointToValue({ x, y }: { x: number; y: number }): { time: number; value: number } {
        return { time: this.chartsController.xAxisController.pxToValue(x), value: this.pxToValue(y) };
    }

    /** What is shown during an animation has neither the place nor the length that was asked for. */
    private panFromRest(findStart: () => number): void {
        this.animationController.finish();
        this.panTo(findStart());
    }

    panByDistanceInPx(px: number): void {
        this.panByDistance(px / this.scale);
    }

    panByDistance(distance: number): void {
        this.panFromRest(() => this.from + distance);
    }

    pageUp(): void {
        this.panFromRest(() => this.from + this.distance / 2);
    }

    pageDown(): void {
        this.panFromRest(() => this.from - this.distance / 2);
    }

    home(): void {
        this.panFromRest(() => this.minValue);
    }

    end(): void {
        this.panFromRest(() => this.maxValue - this.distance);
    }
}
