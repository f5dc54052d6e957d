/*
 * Shows a list's stored view options through the interface the charts expect, keeping no state of
 * its own. Getters read from the list; each setter passes a small function to change, which runs
 * it on a copy and hands the result to the edit callback. The list is thus changed by that
 * callback and not by the setters.
 */
import { toJS } from 'mobx';
import { type AxesLinesType, type IViewOptions, ViewOptions } from '../../../charts/browser/options/view-options.ts';
import type { BaseList, ListViewOptions } from '../model/instrument-list.ts';

/** The view options of a list. Each change is an edit of the list. */
export class ChartViewOptions implements IViewOptions {
    constructor(
        private readonly list: BaseList,
        private readonly edit: (viewOptions: ListViewOptions) => void
    ) {}

    get axesLines() {
        return this.list.viewOptions.axesLines;
    }

    get showAxisLabels(): boolean {
        return this.list.viewOptions.showAxisLabels;
    }

    get showZoomButtons(): boolean {
        return this.list.viewOptions.showZoomButtons;
    }

    /**
     * The setters are arrow functions in fields, so they keep their this when passed on as
     * callbacks.
     */
    setAxesLinesType = (type: AxesLinesType) => this.change(options => options.setAxesLinesType(type));
    setAxesLinesMajorSubdivisionHorizontal = (divisions: number) => this.change(options => options.setAxesLinesMajorSubdivisionHorizontal(divisions));
    setAxesLinesMajorSubdivisionVertical = (divisions: number) => this.change(options => options.setAxesLinesMajorSubdivisionVertical(divisions));
    setAxesLinesMinorSubdivisionHorizontal = (divisions: number) => this.change(options => options.setAxesLinesMinorSubdivisionHorizontal(divisions));
    setAxesLinesMinorSubdivisionVertical = (divisions: number) => this.change(options => options.setAxesLinesMinorSubdivisionVertical(divisions));
    setAxesLinesStepsX = (steps: number[]) => this.change(options => options.setAxesLinesStepsX(steps));
    setAxesLinesStepsY = (chartIndex: number, steps: number[]) => this.change(options => options.setAxesLinesStepsY(chartIndex, steps));
    setAxesLinesSnapToGrid = (flag: boolean) => this.change(options => options.setAxesLinesSnapToGrid(flag));
    setShowAxisLabels = (flag: boolean) => this.change(options => options.setShowAxisLabels(flag));
    setShowZoomButtons = (flag: boolean) => this.change(options => options.setShowZoomButtons(flag));

    private change(set: (options: ViewOptions) => void): void {
        // toJS comes first because structuredClone throws on the proxies of MobX. Cloning keeps
        // nested values, such as the axis line steps, from being changed in the list itself.
        const copy = new ViewOptions(structuredClone(toJS(this.list.viewOptions)));
        set(copy);
        const { axesLines, showAxisLabels, showZoomButtons } = copy;
        // Plain data is picked from the copy, as the ViewOptions object isn't what the list
        // stores. The second clone leaves the edit with no reference into the copy.
        this.edit(structuredClone({ axesLines: toJS(axesLines), showAxisLabels, showZoomButtons }));
    }
}
