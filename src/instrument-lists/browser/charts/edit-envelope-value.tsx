/*
 * Shows a small form at a point of an envelope curve, where its time and value can be typed. Typed
 * text is parsed and checked against the range, then shown on the curve through one
 * `EnvelopePointEdit`, which the form holds until it closes. Save and Remove finish the edit
 * through `end`; any other way out takes it back when the form unmounts.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useId, useRef, useState } from 'react';
import type { Unit } from '../../../base/common/unit.ts';
import { Button, buttonClass } from '../../../ui/browser/action/button.tsx';
import { showPopup } from '../../../ui/browser/popover/show-popup.tsx';
import { InputField } from '../../../ui/browser/property/fields.tsx';
import type { EnvelopePoint } from '../../common/list-data.ts';
import type { ListOwner } from '../model/edit-list.ts';
import type { EnvelopeLineController } from './envelope-line.tsx';
import { EnvelopePointEdit } from './envelope-point-edit.ts';

/** Lets the user type the time and the value of a point, beside it. */
export function showEnvelopeValuePopup(line: EnvelopeLineController, owner: ListOwner, index: number): void {
    // Relies on the circles standing in the element in the order of the points. Without a circle
    // there is nothing to attach to, and no popup opens.
    const circle = line.element?.querySelectorAll('circle')[index];
    if (!circle) return;
    const edit = new EnvelopePointEdit(line, owner, index);
    const popup = showPopup(circle, <EditEnvelopeValue line={line} edit={edit} index={index} close={() => popup.dispose()} />);
}

interface EditProps {
    line: EnvelopeLineController;
    edit: EnvelopePointEdit;
    index: number;
    close: () => void;
}

const EditEnvelopeValue = observer(function EditEnvelopeValue({ line, edit, index, close }: EditProps) {
    // A ref, because the cleanup below must read the value at the time of closing, and setting it
    // needs no new render.
    const isDone = useRef(false);
    const [errors, setErrors] = useState<Partial<Record<keyof EnvelopePoint, string | undefined>>>({});
    // Whatever closes it but the buttons is a way to cancel.
    useEffect(() => () => void (isDone.current || edit.takeBack()), [edit]);
    // The flag has to be set before `close`: closing unmounts the form, and the cleanup would
    // otherwise take back what was just saved or removed.
    const end = (work: () => void) => {
        isDone.current = true;
        work();
        close();
    };
    const change = (name: keyof EnvelopePoint, unit: Unit, { min, max }: { min: number; max: number }, text: string) => {
        const value = unit.parseValue(text);
        // Written as a negated range test, so that NaN counts as outside as well.
        const isOutside = value !== null && !(value >= min && value <= max);
        const refused = value === null ? 'Invalid value' : isOutside ? `Allowed range: ${unit.formatValue(min)} - ${unit.formatValue(max)}` : undefined;
        // Refused input puts this one coordinate back to its start and leaves the other as it is.
        // With a range of 0 to 5 and a start of 2, typing 7 shows 2 on the curve, while the field
        // keeps the 7 beside its error.
        edit.show({ ...edit.point, [name]: refused === undefined ? value! : edit.start[name] });
        // The power limit is read after `edit.show`, so that it judges the point as now shown. An
        // error of the input itself goes first.
        setErrors(before => ({ ...before, [name]: refused ?? line.powerLimitError }));
    };
    // The first point offers neither a time nor removal. The others can be removed only while the
    // curve has more than two points.
    const isFirst = index === 0;
    const hasErrors = errors.time !== undefined || errors.value !== undefined;
    const { xAxisController, yAxisController, values } = line;
    return (
        <form
            className="envelope-value"
            onSubmit={event => {
                // Without this the browser would submit the form itself and load the page anew.
                event.preventDefault();
                if (!hasErrors && edit.isChanged) end(() => edit.save());
            }}
        >
            {!isFirst && values.length > 2 && (
                <Button size="small" onClick={() => end(() => edit.remove())}>
                    Remove
                </Button>
            )}
            {!isFirst && (
                <ValueField name="Time" unit={xAxisController.unit} value={edit.start.time} error={errors.time} onChange={text => change('time', xAxisController.unit, edit.times, text)} />
            )}
            <ValueField
                name={yAxisController.axisModel.label}
                unit={yAxisController.unit}
                value={edit.start.value}
                error={errors.value}
                onChange={text => change('value', yAxisController.unit, edit.values, text)}
            />
            <div className="envelope-value-buttons">
                <Button size="small" onClick={close}>
                    Cancel
                </Button>
                <button type="submit" className={buttonClass('primary', 'small')} disabled={hasErrors || !edit.isChanged}>
                    Save
                </button>
            </div>
        </form>
    );
});

interface ValueFieldProps {
    name: string;
    unit: Unit;
    /** At the start. */
    value: number;
    error: string | undefined;
    /**
     * Gets the text as typed, even when it can't be parsed.
     */
    onChange: (text: string) => void;
}

function ValueField({ name, unit, value, error, onChange }: ValueFieldProps) {
    const id = useId();
    // `value` only fills the field at first. Afterwards the text belongs to the user, and isn't
    // formatted anew while he types.
    const [text, setText] = useState(() => unit.formatValue(value));
    const change = (typed: string) => {
        setText(typed);
        onChange(typed);
    };
    return (
        <>
            <label htmlFor={id}>{name}</label>
            <InputField id={id} value={text} invalid={error !== undefined} onChange={change} />
            {error !== undefined && (
                <div role="alert" className="envelope-value-error">
                    {error}
                </div>
            )}
        </>
    );
}
