import { makeObservable, observableRef, runInAction } from 'mobx';

/** Tells whether a stored value still has the form that its reader expects. */
export type Check<T> = (value: unknown) => value is T;

export const isNumber: Check<number> = (value): value is number => typeof value === 'number' && Number.isFinite(value);
export const isText: Check<string> = (value): value is string => typeof value === 'string';
export const isFlag: Check<boolean> = (value): value is boolean => typeof value === 'boolean';

/** What begins so belongs to one window, and goes with it. */
export const OF_THIS_WINDOW = 'window/';
const storageOf = (key: string): Storage => (key.startsWith(OF_THIS_WINDOW) ? sessionStorage : localStorage);

/** The stored text as it stands. Never throws. */
export function readViewText(key: string): string | undefined {
    try {
        return storageOf(key).getItem(key) ?? undefined;
    } catch {
        return undefined;
    }
}

let database = '';

/** Tells in which database the records are that are shown; nothing for the usual one. */
export const setViewDatabase = (path: string): void => void (database = path);

/** The key of what is remembered of records by their ids: in another database the same ids are of others. */
export const keyOfRecords = (key: string): string => (database ? `${key}@${database}` : key);

let follower: ((key: string, text: string | undefined) => void) | undefined;

/** Calls the follower with each text that is stored from now on. */
export const followViewTexts = (callback: typeof follower): void => void (follower = callback);

/** Stores the text; `undefined` removes the entry. Where storage is full or refused the window goes on without it. */
export function writeViewText(key: string, text: string | undefined): void {
    try {
        const storage = storageOf(key);
        if (text === undefined) storage.removeItem(key);
        else storage.setItem(key, text);
        if (storage === localStorage) follower?.(key, text);
    } catch (error) {
        console.warn(`View state "${key}" was not stored.`, error);
    }
}

/** The stored value, or the fallback when there is none or it can't be used. Never throws. */
export function readViewState<T>(key: string, check: Check<T>, fallback: T): T {
    try {
        const value: unknown = JSON.parse(readViewText(key) ?? 'null');
        return check(value) ? value : fallback;
    } catch {
        return fallback;
    }
}

/** Stores the value as JSON; `undefined` removes the entry. */
export const writeViewState = (key: string, value: unknown): void =>
    writeViewText(key, value === undefined ? undefined : JSON.stringify(value));

/** One remembered value that views can observe: reading gives the present one, setting stores it. */
class Remembered<T> {
    constructor(
        private current: T,
        private readonly store: (value: T) => void
    ) {
        makeObservable<this, 'current'>(this, { current: observableRef });
    }

    get value(): T {
        return this.current;
    }

    set value(value: T) {
        runInAction(() => (this.current = value));
        this.store(value);
    }
}

/** One that is stored as JSON. */
export class ViewState<T> extends Remembered<T> {
    constructor(key: string, check: Check<T>, fallback: T) {
        super(readViewState(key, check, fallback), value => writeViewState(key, value));
    }
}

/** One that is a text, stored as it stands. */
export class ViewText extends Remembered<string> {
    constructor(key: string) {
        super(readViewText(key) ?? '', text => writeViewText(key, text));
    }
}
