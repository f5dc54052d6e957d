import { makeObservable, observableRef, runInAction } from 'mobx';
import { readAtStart } from '../../platform/browser/messages/start-record.ts';
import { isApplicationWindow } from '../../platform/browser/messages/window-address.ts';
import { applicationInfo } from '../../platform/common/application-info.ts';
import { databasesMirror, keyInDatabase, USUAL_DATABASE } from '../../platform/common/database/databases.ts';
import { keptViewState } from '../../platform/common/settings/kept-view-state.ts';

/** Tells whether a stored value still has the form that its reader expects. */
export type Check<T> = (value: unknown) => value is T;

export const isNumber: Check<number> = (value): value is number => typeof value === 'number' && Number.isFinite(value);
export const isText: Check<string> = (value): value is string => typeof value === 'string';
export const isFlag: Check<boolean> = (value): value is boolean => typeof value === 'boolean';

/** What begins so belongs to one window, and goes with it. */
export const OF_THIS_WINDOW = 'window/';
const storageOf = (key: string): Storage => (key.startsWith(OF_THIS_WINDOW) ? sessionStorage : localStorage);

type Follower = (key: string, text: string | undefined) => void;

/** What was stored before there was a follower. */
const early = new Map<string, string | undefined>();

/** Views read what they remember when they load. So what was kept outside of the browser is put back here, before anybody can read. */
const kept = readAtStart(keptViewState).texts;
const left = readLeftTexts();
for (const [key, text] of Object.entries(kept)) if (left[key] === undefined) store(key, text);
for (const [key, text] of Object.entries(left)) if (kept[key] !== text) early.set(key, text);

/** The user's own browser has a new storage for each start. What a page has stored there as it went may have come no further. */
function readLeftTexts(): Record<string, string> {
    try {
        return isApplicationWindow ? {} : { ...localStorage };
    } catch {
        return {};
    }
}

/** The stored text as it stands. Never throws. */
export function readViewText(key: string): string | undefined {
    try {
        return storageOf(key).getItem(key) ?? undefined;
    } catch {
        return undefined;
    }
}

const { userDataFolder, pathSeparator } = readAtStart(applicationInfo);
const { activeDatabasePath } = readAtStart(databasesMirror);

/** The key of what is remembered of records by their ids. Those that have a `uuid` are named by that, wherever they are. */
export const keyOfRecords = (key: string): string => keyInDatabase(key, activeDatabasePath, `${userDataFolder}${pathSeparator}${USUAL_DATABASE}`);

let follow: Follower = (key, text) => early.set(key, text);

/** Calls the follower with each text that is stored. */
export function followViewTexts(follower: Follower): void {
    follow = follower;
    early.forEach((text, key) => follower(key, text));
    early.clear();
}

/** Stores the text; `undefined` removes the entry. Where storage is full or refused the window goes on without it. */
export function writeViewText(key: string, text: string | undefined): void {
    if (store(key, text) && !key.startsWith(OF_THIS_WINDOW)) follow(key, text);
}

/** Removes all that was stored under keys that begin so. */
export function removeViewTexts(start: string): void {
    try {
        for (const key of Object.keys(storageOf(start))) if (key.startsWith(start)) writeViewText(key, undefined);
    } catch {
        // Where storage is refused there is nothing.
    }
}

function store(key: string, text: string | undefined): boolean {
    try {
        if (text === undefined) storageOf(key).removeItem(key);
        else storageOf(key).setItem(key, text);
        return true;
    } catch (error) {
        console.warn(`View state "${key}" was not stored.`, error);
        return false;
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
