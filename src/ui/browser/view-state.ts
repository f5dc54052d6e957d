import { makeObservable, observableRef, runInAction } from 'mobx';

/** Tells whether a stored value still has the form that its reader expects. */
export type Check<T> = (value: unknown) => value is T;

export const isNumber: Check<number> = (value): value is number => typeof value === 'number' && Number.isFinite(value);
export const isText: Check<string> = (value): value is string => typeof value === 'string';
export const isFlag: Check<boolean> = (value): value is boolean => typeof value === 'boolean';
export const isRecord: Check<Record<string, unknown>> = (value): value is Record<string, unknown> =>
    typeof value === 'object' && value !== null && !Array.isArray(value);

/** The stored value, or the fallback when there is none or it can't be used. Never throws. */
export function readViewState<T>(key: string, check: Check<T>, fallback: T): T {
    try {
        const text = localStorage.getItem(key);
        const value: unknown = text === null ? undefined : JSON.parse(text);
        return check(value) ? value : fallback;
    } catch {
        return fallback;
    }
}

/** Stores the value; `undefined` removes the entry. Where storage is full or refused the window goes on without it. */
export function writeViewState(key: string, value: unknown): void {
    try {
        if (value === undefined) localStorage.removeItem(key);
        else localStorage.setItem(key, JSON.stringify(value));
    } catch (error) {
        console.warn(`View state "${key}" was not stored.`, error);
    }
}

/** One remembered value that views can observe: reading gives the present one, setting stores it. */
export class ViewState<T> {
    private current: T;

    constructor(
        private readonly key: string,
        check: Check<T>,
        fallback: T
    ) {
        this.current = readViewState(key, check, fallback);
        makeObservable<this, 'current'>(this, { current: observableRef });
    }

    get value(): T {
        return this.current;
    }

    set value(value: T) {
        runInAction(() => (this.current = value));
        writeViewState(this.key, value);
    }
}
