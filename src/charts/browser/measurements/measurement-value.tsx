import { observer } from 'mobx-react-lite';
import { UNITS, UNKNOWN_UNIT } from '../../../base/common/units.ts';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { GenericChart } from '../generic-chart.tsx';
import type { Measurement } from './measurement.ts';

const PRECISION = 4;

/** What a value is written as: in its own unit or in that of the line, whose values it can be told from. */
export function formatMeasurement({ result, controller, inputs }: Measurement): string {
    const value = result?.result;
    if (typeof value === 'string') return value;
    if (typeof value !== 'number') return '';
    const own = UNITS[result?.resultUnit ?? ''];
    if (own) return own.formatValue(value, PRECISION);
    const axis = controller.chartsController.lineControllers[inputs[0]!]?.yAxisController;
    return axis ? axis.unit.formatApart(value, axis.range / 10, PRECISION) : UNKNOWN_UNIT.formatValue(value, PRECISION);
}

/** The result as a text, for the list of measurements. */
export const MeasurementText = observer(function MeasurementText({ measurement }: { measurement: Measurement }) {
    if (!measurement.measurementFunction) return <span>?</span>;
    const text = formatMeasurement(measurement);
    return (
        <output title={text} data-dirty={measurement.dirty || undefined}>
            {measurement.isRunning ? <Loader size={14} /> : text}
        </output>
    );
});

/** The result as a chart, or why there is none. */
export const MeasurementChart = observer(function MeasurementChart({ measurement }: { measurement: Measurement }) {
    const { isRunning, dirty, result } = measurement;
    const value = result?.result;
    if (typeof value === 'object' && value !== null)
        return (
            <div className="chart-result" data-dirty={dirty || isRunning || undefined}>
                <GenericChart chart={value} />
                {isRunning && <Loader centered />}
            </div>
        );
    if (isRunning) return <Loader centered />;
    if (!value && dirty) return null;
    return (
        <div className="chart-no-result">
            <AlertDanger>{typeof value === 'string' ? value : 'The measurement gave no result.'}</AlertDanger>
        </div>
    );
});
