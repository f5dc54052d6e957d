/*
 * Draws the rulers of the model over one chart and marks what can be pressed with a `data-part`,
 * the name under which `RulersController` looks up what a press moves. Areas are drawn before
 * rulers, so that a band lies on top of the area it borders.
 */
import { observer } from 'mobx-react-lite';
import type { ChartController } from '../stack/chart-controller.ts';

/** The width in which a ruler can be taken. */
const BAND_WIDTH = 8;

/** The rulers of a chart and the areas between them. */
export const Rulers = observer(function Rulers({ chartController }: { chartController: ChartController }) {
    const { chartsController, xAxisController, yAxisController, chartIndex } = chartController;
    const { rulersController, chartLeft, chartTop, chartWidth, chartHeight } = chartsController;
    // A preview, or a stack that doesn't support rulers, has no controller.
    if (!rulersController) return null;
    const { xAxisRulersEnabled, x1, x2, y1, y2 } = rulersController.rulersModel;
    const hasY = rulersController.hasYRulers(chartController);
    const columns = [x1, x2].map(value => Math.round(xAxisController.valueToPx(value))) as [number, number];
    // Turned over, since SVG counts from the top: a value 100 pixels up in a plot of 300 is at row
    // 200. The lists may be shorter than the stack, hence the 0.
    const rows = [y1[chartIndex] ?? 0, y2[chartIndex] ?? 0].map(value => Math.round(chartHeight - yAxisController.valueToPx(value))) as [number, number];
    return (
        <svg x={chartLeft} y={chartTop} width={chartWidth} height={chartHeight}>
            {hasY && <rect className="chart-ruler-area" data-part="ruler-y" y={Math.min(...rows)} width={chartWidth} height={Math.abs(rows[1] - rows[0])} />}
            {xAxisRulersEnabled && <rect className="chart-ruler-area" data-part="ruler-x" x={Math.min(...columns)} width={Math.abs(columns[1] - columns[0])} height={chartHeight} />}
            {hasY && rows.map((y, index) => <Ruler key={index} part={`ruler-y${index + 1}`} d={`M0 ${y}h${chartWidth}`} />)}
            {xAxisRulersEnabled && columns.map((x, index) => <Ruler key={index} part={`ruler-x${index + 1}`} d={`M${x} 0v${chartHeight}`} />)}
        </svg>
    );
});

const Ruler = ({ part, d }: { part: string; d: string }) => (
    <>
        <path className="chart-ruler" d={d} />
        <path className="chart-ruler-band" data-part={part} d={d} strokeWidth={BAND_WIDTH} />
    </>
);
