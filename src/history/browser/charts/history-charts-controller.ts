/*
 * Adds the rulers, measurements and bookmarks of a history item to a stack of charts. An item
 * constructs it, makes its charts with it and then hands them to show.
 */
import type { IAxisModel } from '../../../charts/browser/axes/axis-model.ts';
import type { ChartController } from '../../../charts/browser/stack/chart-controller.ts';
import type { ChartBookmark, ChartMode } from '../../../charts/browser/stack/chart-mode.ts';
import { ChartsController } from '../../../charts/browser/stack/charts-controller.ts';
import type { ChartSettings } from './chart-settings.ts';

/** The charts of a history item, with all that can be measured on them. */
export class HistoryChartsController extends ChartsController {
    constructor(
        mode: ChartMode,
        xAxisModel: IAxisModel,
        private readonly settings: ChartSettings,
        private readonly ownBookmarks: readonly ChartBookmark[] = []
    ) {
        // The fields declared in the parameters are set only after super() returns, so the view
        // options go up as an argument.
        super(mode, xAxisModel, settings.viewOptions);
    }

    override get bookmarks(): readonly ChartBookmark[] | undefined {
        // An empty list counts as having no bookmarks at all.
        return this.ownBookmarks.length > 0 ? this.ownBookmarks : undefined;
    }

    override get supportRulers(): boolean {
        return true;
    }

    override get chartViewOptionsProps() {
        return { showRenderAlgorithm: true };
    }

    /** From top to bottom. */
    show(charts: ChartController[]): void {
        this.chartControllers = charts;
        // Rulers and measurements live in the item's settings, so they outlast this controller
        // when another mode replaces it.
        this.createRulersController(this.settings.rulers);
        this.createMeasurementsController(this.settings.measurements);
    }
}
