/*
 * Edits how the axes lines of a stack of charts are spaced: by lists of steps for dynamic axes, by
 * numbers of divisions for fixed ones. Both components build their inputs with a local helper that
 * gives ValueField a function to read the present setting and a handler for new text. The handler
 * parses the text, stores it through viewOptions if it is usable, and answers whether it was, so
 * refused input never reaches the options.
 */
import { observer } from 'mobx-react-lite';
import type { Unit } from '../../../base/common/unit.ts';
import type { ChartsController } from '../stack/charts-controller.ts';
import { ValueField } from '../views/value-field.tsx';

const writeSteps = (unit: Unit, steps: readonly number[] | undefined): string => (steps ?? []).map(step => unit.formatValue(step)).join(', ');

/** "10ms, 1ms" as ascending numbers; nothing when one of them is no value or below the unit's own smallest step. Without any, the unit has its own. */
export function readSteps(unit: Unit, text: string): number[] | undefined {
    // An empty list is a valid answer that clears the steps, unlike undefined, which refuses the
    // text.
    if (text.trim() === '') return [];
    const steps = text.split(',').map(part => unit.parseValue(part));
    // null has to be ruled out first, as a comparison would treat it as 0. The sort needs its
    // comparator because numbers are otherwise ordered as text, with 10 before 2.
    return steps.every(step => step !== null && step >= unit.units[0]! && step < Infinity) ? (steps as number[]).sort((a, b) => a - b) : undefined;
}

/** At which values dynamic axes have lines. */
export const DynamicSubdivisionOptions = observer(function DynamicSubdivisionOptions({ chartsController }: { chartsController: ChartsController }) {
    const { viewOptions, xAxisController, chartControllers } = chartsController;
    const field = (label: string, unit: Unit, steps: () => readonly number[] | undefined, store: (steps: number[]) => void) => (
        <ValueField
            label={`Steps of ${label}`}
            read={() => writeSteps(unit, steps())}
            onChange={text => {
                const read = readSteps(unit, text);
                // An empty list is truthy, so clearing the field is stored too.
                if (read) store(read);
                return read !== undefined;
            }}
        />
    );
    // The index counts digital charts too, although they get no field, so steps stay with their
    // chart's place. If the first chart is digital, steps for the second are stored at index 1,
    // and setAxesLinesStepsY fills place 0 with an empty list.
    return (
        <div className="chart-steps">
            <span className="chart-steps-head">Steps</span>
            <span>Time</span>
            {field('the x axis', xAxisController.unit, () => viewOptions.axesLines.steps?.x, steps => viewOptions.setAxesLinesStepsX(steps))}
            {chartControllers.map(({ id, yAxisController }, index) =>
                yAxisController.isDigital ? null : (
                    <label key={id}>
                        <span title={yAxisController.axisModel.label}>{yAxisController.axisModel.label}</span>
                        {field(
                            yAxisController.axisModel.label,
                            yAxisController.unit,
                            () => viewOptions.axesLines.steps?.y?.[index],
                            steps => viewOptions.setAxesLinesStepsY(index, steps)
                        )}
                    </label>
                )
            )}
        </div>
    );
});

const MAJOR = { min: 2, max: 100 };
const MINOR = { min: 2, max: 10 };

/** Into how many divisions fixed axes are divided. */
export const FixedSubdivisionOptions = observer(function FixedSubdivisionOptions({ chartsController: { viewOptions } }: { chartsController: ChartsController }) {
    const { axesLines } = viewOptions;
    // The limits go to the input as min and max and are checked again in the handler before
    // anything is stored.
    const field = (label: string, limits: typeof MAJOR, read: () => number, store: (divisions: number) => void) => (
        <ValueField
            type="number"
            label={label}
            {...limits}
            read={() => String(read())}
            onChange={text => {
                // Takes the leading whole number: "12.7" gives 12. Empty text gives NaN, which
                // fails both comparisons and is refused.
                const divisions = parseInt(text);
                const isUsable = divisions >= limits.min && divisions <= limits.max;
                if (isUsable) store(divisions);
                return isUsable;
            }}
        />
    );
    // The children come in three groups of four: headings, major, minor. The empty spans stand in
    // for the row's name and for "by".
    return (
        <div className="chart-divisions">
            <span />
            <span>X axis</span>
            <span />
            <span>Y axis</span>
            <span>Major</span>
            {field('Major, X axis', MAJOR, () => axesLines.majorSubdivision.horizontal, count => viewOptions.setAxesLinesMajorSubdivisionHorizontal(count))}
            <span>by</span>
            {field('Major, Y axis', MAJOR, () => axesLines.majorSubdivision.vertical, count => viewOptions.setAxesLinesMajorSubdivisionVertical(count))}
            <span>Minor</span>
            {field('Minor, X axis', MINOR, () => axesLines.minorSubdivision.horizontal, count => viewOptions.setAxesLinesMinorSubdivisionHorizontal(count))}
            <span>by</span>
            {field('Minor, Y axis', MINOR, () => axesLines.minorSubdivision.vertical, count => viewOptions.setAxesLinesMinorSubdivisionVertical(count))}
        </div>
    );
});
