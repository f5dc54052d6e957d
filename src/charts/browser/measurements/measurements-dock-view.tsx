/*
 * Draws the panel in which measurements are added, set up, refreshed, exported and removed. The
 * panel lists one row for each measurement of the controller, and a row adds fields for further
 * inputs and for parameters. Fields write through the setters of the measurement, which make it
 * dirty; that brings up the Refresh button, and pressing it has the controller measure again. The
 * components are observers, so they follow these changes without state of their own.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useRef } from 'react';
import { readNumber } from '../../../base/common/number-filters.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Button } from '../../../ui/browser/action/button.tsx';
import { DropdownButtonAction, DropdownItem } from '../../../ui/browser/action/dropdown-actions.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { MeasurementParameter } from '../../common/measurements/measurement-functions.ts';
import { ValueField } from '../views/value-field.tsx';
import { copyMeasurement, saveMeasurement } from './export-measurement.ts';
import { MeasurementText } from './measurement-value.tsx';
import type { Measurement } from './measurement.ts';
import type { MeasurementsController } from './measurements-controller.ts';

/** The panel with the list of measurements. */
export const MeasurementsDockView = observer(function MeasurementsDockView({ measurementsController }: { measurementsController: MeasurementsController }) {
    const { measurements, refreshRequired, addableFunctions, chartsController } = measurementsController;
    // With a single line there is nothing to choose, so the column and the input fields are left
    // out.
    const hasInputs = chartsController.lineControllers.length > 1;
    // Refresh moves the focus here. A div takes focus from code only because of its tabIndex, and
    // -1 keeps it out of the tab order.
    const panel = useRef<HTMLDivElement>(null);
    const refresh = () => {
        // The button goes with the need for it.
        panel.current!.focus();
        // The controller throws a single error with one line for each measurement that failed,
        // after it has tried all that were dirty.
        return tellFailure(() => measurementsController.refreshResults());
    };
    // Refresh shows as soon as one measurement is dirty but stays disabled until some line has
    // samples. The list and the menu for adding each disappear when they would be empty.
    return (
        <div className="chart-panel" ref={panel} tabIndex={-1}>
            {refreshRequired && (
                <Button color="primary" size="small" disabled={!measurementsController.hasSamples} onClick={refresh}>
                    Refresh
                </Button>
            )}
            {measurements.length > 0 && (
                <div className="chart-measurements" data-has-inputs={hasInputs || undefined}>
                    <span />
                    {hasInputs && <span>Input</span>}
                    <span>Result</span>
                    <span />
                    {measurements.map(measurement => (
                        <MeasurementComponent key={measurement.id} measurement={measurement} hasInputs={hasInputs} />
                    ))}
                </div>
            )}
            {addableFunctions.length > 0 && (
                <DropdownButtonAction text="Add Measurement" title="">
                    {addableFunctions.map(({ id, name }) => (
                        <DropdownItem key={id} text={name} onClick={() => measurementsController.add(id)} />
                    ))}
                </DropdownButtonAction>
            )}
        </div>
    );
});

/** The first input stands in the row itself; further ones and the parameters follow below. */
const MeasurementComponent = observer(function MeasurementComponent({ measurement, hasInputs }: { measurement: Measurement; hasInputs: boolean }) {
    // The parameters are also handed to each visible function below, so changing one field can
    // show or hide others. A parameter without such a function is shown.
    const { name, arity, parametersDescription, parameters, resultType, result } = measurement;
    // A number counts even when it is 0, which a plain truth test would refuse. An empty text,
    // null or undefined is no result.
    const hasResult = typeof result?.result === 'number' || !!result?.result;
    // This is true for null too, which is why the save button also asks for hasResult.
    const isChart = typeof result?.result === 'object';
    // No element wraps the row, so its cells are direct children of the list and their number must
    // match the header: three, or four with inputs. A chart result therefore leaves an empty span
    // in the place of its value, since the chart itself is shown elsewhere.
    return (
        <>
            <span title={name}>{name}</span>
            {hasInputs && <InputChoice measurement={measurement} position={0} label={arity > 1 ? 'Input 1' : 'Input'} />}
            {resultType === 'value' ? <MeasurementText measurement={measurement} /> : <span />}
            <div>
                <IconAction icon="material:content_copy" iconSize={16} title="Copy to clipboard" enabled={hasResult} onClick={() => copyMeasurement(measurement)} />
                <IconAction icon="material:save" iconSize={16} overlayText="CSV" title="Save as CSV file" enabled={hasResult && isChart} onClick={() => saveMeasurement(measurement)} />
                <IconAction icon="material:delete" iconSize={16} title="Remove measurement" onClick={() => measurement.controller.model.remove(measurement.id)} />
            </div>
            {hasInputs &&
                Array.from({ length: arity - 1 }, (_, index) => (
                    <Parameter key={index} name={`Input ${index + 2}`}>
                        <InputChoice measurement={measurement} position={index + 1} label={`Input ${index + 2}`} />
                    </Parameter>
                ))}
            {parametersDescription
                .filter(({ visible }) => visible?.(parameters) ?? true)
                .map(parameter => (
                    <Parameter key={parameter.name} name={parameter.displayName ?? parameter.name}>
                        <ParameterField measurement={measurement} parameter={parameter} />
                    </Parameter>
                ))}
        </>
    );
});

/**
 * The label encloses its field, so a click on the name reaches the field.
 */
const Parameter = ({ name, children }: { name: string; children: ReactNode }) => (
    <label className="chart-measurement-parameter">
        <span>{name}</span>
        {children}
    </label>
);

/** Lines of the same name are numbered. */
const InputChoice = observer(function InputChoice({ measurement, position, label }: { measurement: Measurement; position: number; label: string }) {
    // The number is the position among all lines, not among those of the same name: "A", "B", "A"
    // become "A 1", "B" and "A 3". The option's value is the index, which is what setInput
    // expects.
    const names = measurement.controller.chartsController.lineControllers.map(line => line.label);
    return (
        <select aria-label={label} value={measurement.inputs[position]} onChange={({ target }) => measurement.setInput(position, Number(target.value))}>
            {names.map((name, index) => (
                <option key={index} value={index}>
                    {names.indexOf(name) === names.lastIndexOf(name) ? name : `${name} ${index + 1}`}
                </option>
            ))}
        </select>
    );
});

/**
 * Chooses the field for a parameter: a list if there are enumItems, whatever the type says, then a
 * checkbox for a boolean, and a text field for the rest.
 */
const ParameterField = observer(function ParameterField({ measurement, parameter }: { measurement: Measurement; parameter: MeasurementParameter }) {
    // Without a minValue, the limit of -Infinity lets every real number pass.
    const { name, displayName = name, type, enumItems, minValue = -Infinity } = parameter;
    // Comes from the stored settings or the defaults; it is undefined if neither has this name. A
    // select hands back text, so a choice is stored as a string.
    const value = measurement.parameters[name];
    if (enumItems)
        return (
            <select value={String(value)} onChange={({ target }) => measurement.setParameter(name, target.value)}>
                {enumItems.map(({ id, label }) => (
                    <option key={id} value={id}>
                        {label}
                    </option>
                ))}
            </select>
        );
    if (type === 'boolean') return <input type="checkbox" checked={Boolean(value)} onChange={({ target }) => measurement.setParameter(name, target.checked)} />;
    const isNumber = type === 'number' || type === 'integer';
    const change = (text: string) => {
        const number = readNumber(text);
        // Written as a negation so that NaN is refused too, as any comparison with it is false.
        // With a minValue of 1, 0 is refused and 1 is taken; a refused entry leaves the
        // measurement as it was and not dirty.
        if (isNumber && !(number >= minValue)) return false;
        // Numbers are stored as numbers, and other types keep the text as it was typed.
        measurement.setParameter(name, isNumber ? number : text);
        return true;
    };
    // Reads the parameter anew on each call rather than using the value of this render, and an
    // unset one gives an empty text instead of "undefined".
    return <ValueField label={displayName} read={() => String(measurement.parameters[name] ?? '')} onChange={change} />;
});
