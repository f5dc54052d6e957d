import type { ChartController } from '../stack/chart-controller.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import type { AxisController, AxisPosition } from './axis-controller.ts';
import type { IAxisModel } from './axis-model.ts';
import { DynamicAxisController } from './dynamic-axis-controller.ts';
import { FixedAxisController } from './fixed-axis-controller.ts';

/** Holds the controller of an axis, of the kind that the view options ask for; another choice there gives another controller. */
export class AxisHolder {
    private held: AxisController | undefined;

    constructor(
        private readonly position: AxisPosition,
        private readonly charts: ChartsController,
        private readonly chart: ChartController | undefined,
        readonly model: IAxisModel
    ) {}

    get controller(): AxisController {
        const Controller = this.charts.viewOptions.axesLines.type === 'fixed' ? FixedAxisController : DynamicAxisController;
        if (!(this.held instanceof Controller)) this.held = new Controller(this.position, this.charts, this.chart, this.model);
        return this.held;
    }
}
