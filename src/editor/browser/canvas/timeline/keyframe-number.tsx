import { useState } from 'react';
import { NumberField } from '../../../../ui/browser/property/fields.tsx';

export interface Range {
    min?: number;
    max?: number;
}

interface KeyframeNumberProps extends Range {
    label: string;
    isLabelHidden?: boolean;
    /** Nothing when the keyframes have different ones. */
    value: number | undefined;
    onChange(value: number): void;
}

/** Says why a number can't be taken; until then the keyframes keep the one before. */
export function KeyframeNumber({ label, isLabelHidden, value, min, max, onChange }: KeyframeNumberProps) {
    const [error, setError] = useState<string>();
    const change = (text: string) => {
        const number = Number(text);
        const problem = text === '' ? 'Please fill out this field.' : getRangeProblem(number, { min, max });
        setError(problem);
        if (!problem) onChange(number);
    };
    return (
        <label className="keyframe-number">
            {!isLabelHidden && label}
            <NumberField label={label} value={value === undefined ? '' : String(value)} mixed={value === undefined} invalid={error !== undefined} onChange={change} />
            {error && <span role="alert">{error}</span>}
        </label>
    );
}

function getRangeProblem(value: number, { min, max }: { min: number | undefined; max: number | undefined }): string | undefined {
    if (min === undefined) return undefined;
    if (max === undefined) return value < min ? `Please enter value greater than or equal to ${min}.` : undefined;
    return value < min || value > max ? `Please enter value between ${min} and ${max}.` : undefined;
}
