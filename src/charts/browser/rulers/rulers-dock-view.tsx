/*
 * Shows a checkbox for the x axis and one for the y axis of each chart, and under a checked one
 * the two values with their difference. Turning an axis on writes start values into `RulersModel`;
 * typed text goes through `change` to the `store` callback. `read` and `store` hide from
 * `RulerValues` that x has two plain fields while y has lists by chart index. The views are
 * observers, so rulers that are dragged in the chart change here too.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Checkbox } from '../../../ui/browser/property/check-controls.tsx';
import type { AxisController } from '../axes/axis-controller.ts';
import { ValueField } from '../views/value-field.tsx';
import type { RulersController } from './rulers-controller.ts';
import { snapToSample } from './snap.ts';

/** New rulers stand this part of what is shown from its ends. */
const INSET = 0.1;
/** So much of their distance is shown beside rulers that are zoomed to. */
const ZOOM_MARGIN = 0.05;

/** The panel in which rulers are turned on and typed. */
export const RulersDockView = observer(function RulersDockView({ rulersController }: { rulersController: RulersController }) {
    const { rulersModel, chartsController } = rulersController;
    const { xAxisController, chartControllers } = chartsController;
    const enableX = (isOn: boolean) =>
        runInAction(() => {
            rulersModel.xAxisRulersEnabled = isOn;
            // Turning on places the pair anew, whatever was there; turning off leaves the values.
            // With 0 to 200 shown, the rulers start at 20 and 180 and then go to the nearest
            // samples.
            if (isOn) [rulersModel.x1, rulersModel.x2] = placeInside(xAxisController).map(value => snapToSample(value, xAxisController)) as [number, number];
        });
    const enableY = (index: number, axis: AxisController, isOn: boolean) =>
        runInAction(() => {
            // Fills the lists up to this chart first, so that turning on the third chart leaves no
            // holes for the first two.
            rulersModel.initYRulers(index + 1);
            rulersModel.yAxisRulersEnabled[index] = isOn;
            if (isOn) [rulersModel.y1[index], rulersModel.y2[index]] = placeInside(axis);
        });
    return (
        <div className="chart-panel">
            <Checkbox checked={rulersModel.xAxisRulersEnabled} onChange={enableX}>
                Enable X axis rulers
            </Checkbox>
            {rulersModel.xAxisRulersEnabled && (
                <RulerValues
                    name="x"
                    axis={xAxisController}
                    precision={10}
                    read={() => [rulersModel.x1, rulersModel.x2]}
                    store={([x1, x2]) => Object.assign(rulersModel, { x1, x2 })}
                />
            )}
            {chartControllers.map(({ id, yAxisController }, index) => (
                <div key={id}>
                    <Checkbox checked={rulersModel.yAxisRulersEnabled[index] ?? false} onChange={isOn => enableY(index, yAxisController, isOn)}>
                        Enable {chartControllers.length > 1 && `"${yAxisController.axisModel.label}" `}Y axis rulers
                    </Checkbox>
                    {rulersModel.yAxisRulersEnabled[index] && (
                        <RulerValues
                            name="y"
                            axis={yAxisController}
                            precision={4}
                            read={() => [rulersModel.y1[index]!, rulersModel.y2[index]!]}
                            store={([y1, y2]) => {
                                rulersModel.y1[index] = y1;
                                rulersModel.y2[index] = y2;
                            }}
                        />
                    )}
                </div>
            ))}
        </div>
    );
});

const placeInside = ({ from, to, distance }: AxisController): [number, number] => [from + INSET * distance, to - INSET * distance];

interface RulerValuesProps {
    name: 'x' | 'y';
    axis: AxisController;
    /** Digits that are shown. */
    precision: number;
    read: () => [number, number];
    /**
     * Called inside an action and with both values, even when one was typed.
     */
    store: (values: [number, number]) => void;
}

/** The values of a pair, and their difference. */
const RulerValues = observer(function RulerValues({ name, axis, precision, read, store }: RulerValuesProps) {
    const values = read();
    // Zero when both have the same value; `write` then passes Infinity in its place.
    const apart = Math.abs(values[0] - values[1]);
    /** Both can be told from each other, also where the chart shows them at the same place. */
    const write = (value: number) => axis.writePlace(value, precision, apart || Infinity);
    const change = (which: 0 | 1, text: string) => {
        // Text that the axis can't read gives undefined: nothing is stored, and the field gets
        // false.
        const value = axis.read(text);
        if (value === undefined) return false;
        // `with` copies the pair and replaces one entry, so the other keeps its current value.
        // Nothing is snapped or swapped here, so a typed x1 may be larger than x2.
        runInAction(() => store(read().with(which, value) as [number, number]));
        return true;
    };
    const zoom = () => {
        // Either ruler may have the larger value. Without the comparison, numbers would be sorted
        // as text, with 100 before 20.
        const [low, high] = values.toSorted((a, b) => a - b) as [number, number];
        // Rulers at 20 and 60 give a margin of 2, so the axis is zoomed to 18 and 62. Equal rulers
        // would give an empty range, and the button is off for them.
        const margin = ZOOM_MARGIN * (high - low);
        axis.zoom(low - margin, high + margin);
    };
    const title = name.toUpperCase();
    return (
        <div className="chart-ruler-values">
            <span>{title}1</span>
            <ValueField label={`${title}1`} read={() => write(read()[0])} onChange={text => change(0, text)} />
            <span>{title}2</span>
            <ValueField label={`${title}2`} read={() => write(read()[1])} onChange={text => change(1, text)} />
            <span>Δ{title}</span>
            <output>{axis.writeDistance(...values, precision)}</output>
            <IconAction icon="material:search" iconSize={18} title={`Zoom chart to fit both ${name}1 and ${name}2`} enabled={values[0] !== values[1]} onClick={zoom} />
        </div>
    );
});
