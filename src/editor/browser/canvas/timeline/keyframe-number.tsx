import { useState } from 'react';
import type { TimelineKeyframe } from '../../../../pages/common/timeline/timeline-keyframe.ts';
import { NumberField } from '../../../../ui/browser/property/fields.tsx';
import { evaluateNumber } from '../../grid/evaluate-number.ts';

export interface Range {
    min?: number;
    max?: number;
}

interface KeyframeNumberProps extends Range {
    label: string;
    isLabelHidden?: boolean;
    keyframe: TimelineKeyframe;
    /** Nothing when the keyframes have different ones. */
    value: number | undefined;
    onChange(value: number): void;
}

/** Says why a number can't be taken; until then the keyframes keep the one before. */
export function KeyframeNumber({ label, isLabelHidden, keyframe, value, min, max, onChange }: KeyframeNumberProps) {
    const [error, setError] = useState<string>();
    const change = (text: string) => {
        const number = Number(text);
        const problem = text === '' ? 'Please fill out this field.' : getRangeProblem(number, { min, max });
        setError(problem);
        if (!problem) onChange(number);
    };
    return (
        // A calculation is read when it is complete, and nothing is wrong with it until then. Said before the field has read what was typed, this would draw the old text.
        <label className="keyframe-number" onInput={() => setError(undefined)}>
            {!isLabelHidden && label}
            <NumberField
                label={label}
                value={value === undefined ? '' : String(value)}
                mixed={value === undefined}
                invalid={error !== undefined}
                evaluate={text => evaluateNumber(keyframe, text)}
                onChange={change}
            />
            {error && <span role="alert">{error}</span>}
        </label>
    );
}

function getRangeProblem(value: number, { min, max }: { min: number | undefined; max: number | undefined }): string | undefined {
    if (min === undefined) return undefined;
    if (max === undefined) return value < min ? `Please enter value greater than or equal to ${min}.` : undefined;
    return value < min || value > max ? `Please enter value between ${min} and ${max}.` : undefined;
}
