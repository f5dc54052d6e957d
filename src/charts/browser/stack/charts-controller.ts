import { computed, makeObservable, observable, observableRef, runInAction } from 'mobx';
import type { AxisController } from '../axes/axis-controller.ts';
import { AxisHolder } from '../axes/axis-holder.ts';
import type { IAxisModel } from '../axes/axis-model.ts';
import { MeasurementsController } from '../measurements/measurements-controller.ts';
import type { MeasurementsModel } from '../measurements/measurements-model.ts';
import type { IViewOptions } from '../options/view-options.ts';
import { RulersController } from '../rulers/rulers-controller.ts';
import type { RulersModel } from '../rulers/rulers-model.ts';
import type { ChartController } from './chart-controller.ts';
import type { ChartBookmark, ChartMode } from './chart-mode.ts';
import type { LineController } from './line-controller.ts';

/** Between the labels and the end of the picture: a scroll bar has room there. */
const EDGE = 16;
const ZOOM_BUTTON_SIZE = 32;
const MIN_MARGIN = 10;
/** Titles of y axes stand above the plot, where they cover no line. */
const TITLES_MARGIN = 22;
const X_LABELS_HEIGHT = 20;
const MIN_Y_LABELS_WIDTH = 70;
const LABEL_GAP = 10;
/** The same with a zoom button before the labels: a "−" too close to a value is read as its sign. */
const ZOOM_BUTTON_GAP = 34;

/**
 * A stack of charts over one x axis. Owners derive their own kinds, give them charts with lines, and show them in a
 * `ChartsView`.
 */
export class ChartsController {
    chartControllers: ChartController[] = [];
    /** Pixels of one chart; all have the same size. Zero until the first is on the screen. */
    chartViewWidth = 0;
    chartViewHeight = 0;
    /** -1 for none. */
    selectedBookmark = -1;
    rulersController: RulersController | undefined;
    measurementsController: MeasurementsController | undefined;
    private readonly xAxis: AxisHolder;

    constructor(
        readonly mode: ChartMode,
        readonly xAxisModel: IAxisModel,
        readonly viewOptions: IViewOptions
    ) {
        this.xAxis = new AxisHolder('x', this, undefined, xAxisModel);
        makeObservable(this, {
            chartControllers: observableRef,
            chartViewWidth: observable,
            chartViewHeight: observable,
            selectedBookmark: observable,
            yAxisLabelTextsWidth: computed,
            minValue: computed,
            maxValue: computed,
            chartWidth: computed,
            chartHeight: computed
        });
    }

    /** With it, the stack has rulers and measurements. */
    get supportRulers(): boolean {
        return false;
    }

    get bookmarks(): readonly ChartBookmark[] | undefined {
        return undefined;
    }

    /** What else the view options offer. */
    get chartViewOptionsProps(): { showRenderAlgorithm?: boolean; showShowSampledDataOption?: boolean } | undefined {
        return undefined;
    }

    get xAxisController(): AxisController {
        return this.xAxis.controller;
    }

    get lineControllers(): LineController[] {
        return this.chartControllers.flatMap(({ lineControllers }) => lineControllers);
    }

    get yAxisOnRightSideExists(): boolean {
        return this.chartControllers.some(({ yAxisControllerOnRightSide }) => yAxisControllerOnRightSide);
    }

    get minValue(): number {
        return this.chartControllers.length > 0 ? Math.min(...this.chartControllers.map(({ minValue }) => minValue.x)) : 0;
    }

    get maxValue(): number {
        return this.chartControllers.length > 0 ? Math.max(...this.chartControllers.map(({ maxValue }) => maxValue.x)) : 1;
    }

    get areZoomButtonsVisible(): boolean {
        return this.mode !== 'preview' && this.viewOptions.showZoomButtons;
    }

    get xAxisHeight(): number {
        return EDGE + this.roomFor(X_LABELS_HEIGHT);
    }

    get yAxisLabelTextsWidth(): number {
        const axes = this.chartControllers.flatMap(({ yAxisController, yAxisControllerOnRightSide }) => [yAxisController, yAxisControllerOnRightSide]);
        const width = Math.max(0, ...axes.map(axis => axis?.labelTextsWidth ?? 0));
        if (this.mode === 'preview') return width;
        return Math.max(MIN_Y_LABELS_WIDTH, width + (this.viewOptions.showZoomButtons ? ZOOM_BUTTON_GAP : LABEL_GAP));
    }

    get minLeftMargin(): number {
        return EDGE + this.roomFor(this.yAxisLabelTextsWidth);
    }

    get minRightMargin(): number {
        return EDGE + (this.yAxisOnRightSideExists ? this.roomFor(this.yAxisLabelTextsWidth) : 0) + 1;
    }

    get maxChartWidth(): number {
        return Math.max(this.chartViewWidth - this.minLeftMargin - this.minRightMargin, 1);
    }

    get maxChartHeight(): number {
        return Math.max(this.chartViewHeight - this.minTopMargin - MIN_MARGIN, 1);
    }

    private get minTopMargin(): number {
        return this.chartControllers.some(({ yAxes }) => yAxes.some(({ axisModel }) => axisModel.label)) ? TITLES_MARGIN : MIN_MARGIN;
    }

    /** The plot takes all the room that there is, or as much of it as gives fixed lines square divisions. */
    get chartWidth(): number {
        return this.division === undefined ? this.maxChartWidth : this.division * this.viewOptions.axesLines.majorSubdivision.horizontal;
    }

    /** With dynamic lines it mustn't depend on the width: that depends on the labels, which depend on the height. */
    get chartHeight(): number {
        return this.division === undefined ? this.maxChartHeight : this.division * this.viewOptions.axesLines.majorSubdivision.vertical;
    }

    /** The side of a major division of fixed lines. */
    private get division(): number | undefined {
        const { type, majorSubdivision } = this.viewOptions.axesLines;
        if (type !== 'fixed') return undefined;
        return Math.min(this.maxChartWidth / majorSubdivision.horizontal, this.maxChartHeight / majorSubdivision.vertical);
    }

    get leftMargin(): number {
        return this.minLeftMargin + Math.round((this.maxChartWidth - this.chartWidth) / 2);
    }

    get topMargin(): number {
        return this.minTopMargin + Math.round((this.maxChartHeight - this.chartHeight) / 2);
    }

    /** Lines of one pixel are sharp half a pixel from its edge. */
    get chartLeft(): number {
        return this.leftMargin + 0.5;
    }

    get chartTop(): number {
        return this.topMargin + 0.5;
    }

    get chartRight(): number {
        return this.chartLeft + this.chartWidth;
    }

    get chartBottom(): number {
        return this.chartTop + this.chartHeight;
    }

    /** Labels and zoom buttons share their room. */
    private roomFor(labels: number): number {
        const { showZoomButtons, showAxisLabels } = this.viewOptions;
        return Math.max(showZoomButtons ? ZOOM_BUTTON_SIZE : 0, showAxisLabels ? labels : 0);
    }

    /** @contract */
    get isZoomAllEnabled(): boolean {
        const axes = [this.xAxisController, ...this.chartControllers.flatMap(({ yAxes }) => yAxes)];
        return axes.some(({ from, to, minValue, maxValue }) => from !== minValue || to !== maxValue);
    }

    zoomAll = (): void => {
        this.xAxisController.zoomAll();
        for (const chart of this.chartControllers) chart.zoomAll();
    };

    zoomDefault = (): void => {
        this.xAxisController.zoomDefault();
        for (const chart of this.chartControllers) chart.zoomDefault();
    };

    /** Shows the bookmark; when it is out of sight, in the middle. */
    selectBookmark(index: number): void {
        runInAction(() => (this.selectedBookmark = index));
        const value = this.bookmarks?.[index]?.value;
        const { from, to, distance } = this.xAxisController;
        if (value === undefined || (value >= from && value < to)) return;
        this.xAxisController.zoom(value - distance / 2, value + distance / 2);
    }

    private get hasRulers(): boolean {
        return this.supportRulers && this.mode !== 'preview';
    }

    createRulersController(rulersModel: RulersModel): void {
        if (this.hasRulers) this.rulersController = new RulersController(this, rulersModel);
    }

    createMeasurementsController(measurementsModel: MeasurementsModel): void {
        if (!this.hasRulers) return;
        this.measurementsController?.destroy();
        this.measurementsController = new MeasurementsController(this, measurementsModel);
    }

    /** Whoever replaces the stack calls this first. */
    destroy(): void {
        this.measurementsController?.destroy();
    }
}
