import type { ChartPlace, IChartMouseHandler } from '../pointer/chart-mouse-handler.ts';
import type { ChartController } from '../stack/chart-controller.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import { type DraggedRuler, DragXRulerMouseHandler, DragYRulerMouseHandler } from './ruler-drag.ts';
import type { RulersModel } from './rulers-model.ts';

/** What a press on a part of the rulers moves. */
const PARTS: Record<string, { axis: 'x' | 'y'; dragged: DraggedRuler }> = {
    'ruler-x1': { axis: 'x', dragged: 'first' },
    'ruler-x2': { axis: 'x', dragged: 'second' },
    'ruler-x': { axis: 'x', dragged: 'both' },
    'ruler-y1': { axis: 'y', dragged: 'first' },
    'ruler-y2': { axis: 'y', dragged: 'second' },
    'ruler-y': { axis: 'y', dragged: 'both' }
};

/** The rulers of a stack: two across all charts, and two in each chart. */
export class RulersController {
    constructor(
        readonly chartsController: ChartsController,
        readonly rulersModel: RulersModel
    ) {}

    /** While there are rulers, they take every drag: one beside them draws another pair. */
    onDragStart({ chartController, point, part }: ChartPlace): IChartMouseHandler | undefined {
        const newPair: DraggedRuler = chartController.hasInPlot(point) ? 'new' : 'new-from-outside';
        const { axis, dragged } = PARTS[part ?? ''] ?? { axis: this.rulersModel.xAxisRulersEnabled ? 'x' : 'y', dragged: newPair };
        if (axis === 'x') return new DragXRulerMouseHandler(this.rulersModel, chartController.xAxisController, dragged);
        if (!this.hasYRulers(chartController)) return undefined;
        return new DragYRulerMouseHandler(this.rulersModel, chartController.yAxisController, dragged, chartController.chartIndex);
    }

    hasYRulers({ chartIndex }: ChartController): boolean {
        return this.rulersModel.yAxisRulersEnabled[chartIndex] ?? false;
    }
}
