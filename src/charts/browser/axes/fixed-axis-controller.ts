/*
 * Shows an axis as a fixed count of major divisions, so its zoom is an offset and the size of one
 * division instead of two ends. subdivision picks that pair from the running animation, the
 * model's fixed zoom or the data, and the ends, ticks and labels follow from it. Panning keeps the
 * size of a division, zooming picks a new one, and both end in store, which turns the mode to
 * custom. panTo acts at once, the other moves go through animateChange.
 */
import { computed, makeObservable, observableRef, runInAction } from 'mobx';
import { AxisController } from './axis-controller.ts';
import type { FixedZoom } from './axis-model.ts';
import { type AxisTick, labelOf, minLabelSpacing } from './axis-tick.ts';
import { calcSubdivisionScaleAndOffset, scaleZoomIn, scaleZoomOut } from './subdivision-scale.ts';
import { animateChange } from './zoom-animation.ts';

/** Where the first major division begins, and what one stands for. */
type Subdivision = readonly [offset: number, scale: number];

/** Nobody could tell more lines apart. Stored charts may come from elsewhere, and ask for billions. */
const MOST_DIVISIONS = { major: 1000, minor: 100 };

/** Divides what is shown into a fixed number of divisions of a round size, as the screen of an oscilloscope does. */
export class FixedAxisController extends AxisController {
    /** What is shown while an animation runs. */
    private animated: Subdivision = [0, 1];

    constructor(...args: ConstructorParameters<typeof AxisController>) {
        super(...args);
        makeObservable<this, 'animated' | 'labels'>(this, { animated: observableRef, subdivision: computed, ticks: computed, labels: computed });
    }

    get majorSubdivision(): number {
        return Math.min(this.chartsController.viewOptions.axesLines.majorSubdivision[this.position === 'x' ? 'horizontal' : 'vertical'], MOST_DIVISIONS.major);
    }

    get minorSubdivision(): number {
        return Math.min(this.chartsController.viewOptions.axesLines.minorSubdivision[this.position === 'x' ? 'horizontal' : 'vertical'], MOST_DIVISIONS.minor);
    }

    /**
     * Reads dataRange rather than minValue and maxValue, since those may look at from and to,
     * which are calculated from this pair.
     */
    get subdivision(): Subdivision {
        const { fixed, defaultFrom, defaultTo, defaultSubdivisionOffset, defaultSubdivisionScale } = this.axisModel;
        if (this.isAnimationActive) return this.animated;
        if (this.isPreview || fixed.zoomMode === 'all') return this.divide(this.dataRange.min, this.dataRange.max);
        if (fixed.zoomMode === 'custom') return [fixed.subdivisionOffset, fixed.subdivisonScale];
        const [offset, scale] = this.divide(defaultFrom, defaultTo);
        // Each default of the model replaces its own part alone; the other still comes from
        // dividing the default interval.
        return [defaultSubdivisionOffset ?? offset, defaultSubdivisionScale ?? scale];
    }

    private get isPreview(): boolean {
        return this.chartsController.mode === 'preview';
    }

    override get from(): number {
        return this.isDigital ? 0 : this.subdivision[0];
    }

    override get to(): number {
        return this.isDigital ? 1 : this.subdivision[0] + this.subdivision[1] * this.majorSubdivision;
    }

    /** What is shown beyond the data counts as a part of the range. */
    override get minValue(): number {
        // Data from 0 to 10 with -5 to 5 shown gives -5 here and 10 as maxValue, so read also
        // takes values from the part beyond the data.
        return this.isWidened ? Math.min(this.dataRange.min, this.from) : this.dataRange.min;
    }

    override get maxValue(): number {
        return this.isWidened ? Math.max(this.dataRange.max, this.to) : this.dataRange.max;
    }

    private get isWidened(): boolean {
        return !this.isPreview && this.axisModel.fixed.zoomMode !== 'all';
    }

    private divide(from: number, to: number): Subdivision {
        const { offset, scale } = calcSubdivisionScaleAndOffset(...this.withRoom(from, to), this.majorSubdivision);
        return [offset, scale];
    }

    override get ticks(): AxisTick[] {
        const { minorSubdivision: minor, from, to } = this;
        const count = minor * this.majorSubdivision;
        const end = Math.round(this.valueToPx(to));
        // Array.from goes through the indexes in rising order, which the spacing to the last label
        // relies on.
        let lastLabel = -Infinity;
        return Array.from({ length: count + 1 }, (_, index) => {
            const value = this.valueAt(index);
            const px = Math.round(this.valueToPx(value));
            const isMajorLine = index % minor === 0;
            const text = isMajorLine && to > from ? this.format(value) : '';
            const room = minLabelSpacing(this, text);
            const hasRoom = px - lastLabel >= room && end - px >= room;
            // On an x axis both ends keep their labels, and one between them needs room on both
            // sides. With 10 divisions on 600 px and a room of 100, labels stand at 0, 120, 240,
            // 360, 480 and 600. A y axis labels each major line, however close.
            const isLabelled = isMajorLine && (this.position !== 'x' || index === 0 || index === count || hasRoom);
            if (isLabelled) lastLabel = px;
            return { px, value, label: isLabelled ? text : '', ...this.colors(isMajorLine), allowSnapTo: true, isMajorLine };
        });
    }

    /** These don't depend on the size of the chart, which depends on them. */
    protected override get labels(): string[] {
        // Takes the major lines that ticks leaves without a label too, as asking for room would
        // bring in pixels.
        return Array.from({ length: this.majorSubdivision + 1 }, (_, index) => this.format(this.valueAt(index * this.minorSubdivision)));
    }

    private valueAt(index: number): number {
        const { from, to, minorSubdivision, majorSubdivision } = this;
        // Counts from the start instead of adding steps up, so rounding errors don't pile up. From
        // 0 to 10 with 10 major and 5 minor divisions, index 5 is 1.
        return from + (index * (to - from)) / (minorSubdivision * majorSubdivision);
    }

    /** A sum of many steps misses zero by a little. */
    private format(value: number): string {
        const { distance, majorSubdivision } = this;
        // The step is one major division, so that neighbouring labels get enough digits to differ.
        return labelOf(this, Math.abs(value) < distance * 1e-9 ? 0 : value, distance / majorSubdivision);
    }

    private colors(isMajor: boolean): { color: string; textColor: string } {
        if (this.isOnBlack) return isMajor ? { color: '#444', textColor: '#eee' } : { color: '#222', textColor: '#ddd' };
        return isMajor ? { color: '#ccc', textColor: '#666' } : { color: '#f0f0f0', textColor: '#999' };
    }

    override panTo(from: number): void {
        const [, scale] = this.subdivision;
        runInAction(() => this.store(from, scale));
    }

    override panByDirection(direction: number): void {
        this.animationController.finish();
        const [offset, scale] = this.subdivision;
        this.change(() => this.store(offset + direction * scale, scale));
    }

    override zoom(from: number, to: number): void {
        // An interval as long as the present one counts as zooming out.
        if (!(to - from < this.distance ? this.zoomInEnabled : this.zoomOutEnabled)) return;
        this.change(() => this.store(...this.divide(from, to)));
    }

    protected override zoomStep(pivotPx: number, zoomIn: boolean): void {
        const [offset, scale] = this.subdivision;
        const next = zoomIn ? scaleZoomIn(scale) : scaleZoomOut(scale);
        // Storing the same scale would change nothing but the mode, to custom.
        if (next === scale) return;
        // Keeps the value under the pivot in place: with offset 0, scale 2, 10 divisions and 500
        // px, going to scale 1 at 250 px gives offset 5, and 250 px still stands for 10.
        this.change(() => this.store(offset + ((scale - next) * this.majorSubdivision * pivotPx) / this.distancePx, next));
    }

    private store(subdivisionOffset: number, subdivisonScale: number): void {
        Object.assign(this.keptZoom, { zoomMode: 'custom', subdivisionOffset, subdivisonScale });
    }

    protected override get keptZoom(): FixedZoom {
        return this.axisModel.fixed;
    }

    protected override change(change: () => void): void {
        animateChange(this, { read: () => this.subdivision, show: shown => (this.animated = shown), change });
    }
}
