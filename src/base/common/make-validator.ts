import { action, makeObservable, observableRef } from 'mobx';
import { VALIDATION_MESSAGE_INVALID_VALUE } from './validators.ts';
import type { Validator, Values } from './validators.ts';

/** For each field the checks that its value must pass. */
export type ValidatorMap = Readonly<Record<string, Validator | readonly Validator[]>>;

/** The checks of a dialog, with the messages of the last run for its view. */
export class Validation {
    /** The messages by field; fields without any are absent. */
    errors: Readonly<Record<string, readonly string[]>> = {};
    private lastRun = 0;

    constructor(private readonly validatorMap: ValidatorMap) {
        makeObservable<this, 'setErrors'>(this, { errors: observableRef, setErrors: action });
    }

    /** Runs every check, and completes with true when all have passed. */
    async checkValidity(values: Values): Promise<boolean> {
        const run = ++this.lastRun;
        const checks = Object.entries(this.validatorMap).flatMap(([fieldName, fieldValidators]) =>
            [fieldValidators].flat().map(async validator => ({ fieldName, message: await runValidator(validator, values, fieldName) }))
        );
        const errors: Record<string, string[]> = {};
        for (const { fieldName, message } of await Promise.all(checks)) if (message !== null) (errors[fieldName] ??= []).push(message);
        // A slow run must not hide what a later one has found.
        if (run === this.lastRun) this.setErrors(errors);
        return Object.keys(errors).length === 0;
    }

    private setErrors(errors: Record<string, string[]>): void {
        this.errors = errors;
    }
}

export function makeValidator(validatorMap: ValidatorMap): Validation {
    return new Validation(validatorMap);
}

/** A check that fails itself has not approved the value. */
async function runValidator(validator: Validator, values: Values, fieldName: string): Promise<string | null> {
    try {
        return (await validator(values, fieldName)) ?? null;
    } catch (error) {
        console.error(`The check of "${fieldName}" failed`, error);
        return VALIDATION_MESSAGE_INVALID_VALUE;
    }
}
