import { transaction } from 'mobx';
import { reportChange, reportRead, type Tracked } from '../../../base/common/tracked-values.ts';
import type { PropertyInfo } from './class-info.ts';
import { indexAround, refuseDirectChange } from './guarded-changes.ts';
import type { ObjectStore } from './object-store.ts';
import type { QelObject } from './qel-object.ts';

/** The links that tie an object or a list to its place; never saved. */
export interface Links {
    _qel_parent?: QelObject | QelObject[];
    /** The property that holds it; absent for an element of a list. */
    _qel_key?: string;
    _qel_id?: string;
    /** On a list only. */
    _qel_propertyInfo?: PropertyInfo;
    /** On a project, and on what was made for a project and isn't placed in it yet. */
    _store?: ObjectStore;
}

const RAW = Symbol('raw');
const LIST = 'list';

type RawList = unknown[] & Links & Tracked;

/** The value of an Array property: an array whose readers hear of every change. */
export function createObjectList<T extends QelObject>(parent?: QelObject, key?: string, propertyInfo?: PropertyInfo): T[] {
    // No subclass of Array: engines are a hundred times slower at moving its elements.
    const list = [] as unknown[] as RawList;
    list._qel_parent = parent;
    list._qel_key = key;
    list._qel_propertyInfo = propertyInfo;
    return new Proxy(list, listHandler) as T[];
}

export function isObjectList(value: unknown): value is QelObject[] {
    return Array.isArray(value) && (value as unknown as { [RAW]?: unknown })[RAW] !== undefined;
}

/** The same elements without observing them, for walks over the whole project. */
export function rawElements<T>(list: T[]): T[] {
    return (list as unknown as { [RAW]?: T[] })[RAW] ?? list;
}

/** The same elements, whose reader hears of every change. */
export function readElements<T>(list: T[]): readonly T[] {
    void list.length;
    return rawElements(list);
}

/** A call takes no more arguments. */
const MOST_ARGUMENTS = 10_000;

/** Puts in any number of elements. */
export function insertElements<T>(list: T[], index: number, elements: readonly T[]): void {
    transaction(() => {
        for (let at = 0; at < elements.length; at += MOST_ARGUMENTS) list.splice(index + at, 0, ...elements.slice(at, at + MOST_ARGUMENTS));
    });
}

function listChanged(list: RawList, removed: readonly unknown[], added: readonly unknown[]): void {
    reportChange(list, LIST);
    indexAround(list)?.changed(list as QelObject[], removed, added);
}

const listHandler: ProxyHandler<RawList> = {
    get(target, key) {
        if (key === RAW) return target;
        if (typeof key === 'string' && key.startsWith('_')) return Reflect.get(target, key);
        reportRead(target, LIST);
        return WHOLE_LIST_METHODS[key] ?? Reflect.get(target, key);
    },
    set(target, key, value) {
        if (typeof key === 'string' && key.startsWith('_')) return Reflect.set(target, key, value);
        refuseDirectChange(target, target._qel_key ?? LIST);
        const removed = key === 'length' ? target.slice(value as number) : [Reflect.get(target, key)];
        Reflect.set(target, key, value);
        listChanged(target, removed, [value]);
        return true;
    },
    deleteProperty(target, key) {
        refuseDirectChange(target, target._qel_key ?? LIST);
        const removed: unknown = Reflect.get(target, key);
        Reflect.deleteProperty(target, key);
        listChanged(target, [removed], []);
        return true;
    },
    has(target, key) {
        reportRead(target, LIST);
        return Reflect.has(target, key);
    },
    ownKeys(target) {
        reportRead(target, LIST);
        return Reflect.ownKeys(target).filter(key => typeof key !== 'string' || !key.startsWith('_'));
    }
};

/** Array methods that run on the array itself: one report for the whole call instead of one for each element. */
const WHOLE_LIST_METHODS: Record<string | symbol, unknown> = { __proto__: null } as never;

const READERS = ['at', 'map', 'forEach', 'filter', 'find', 'findIndex', 'findLast', 'findLastIndex', 'some', 'every', 'reduce']
    .concat(['reduceRight', 'flatMap', 'slice', 'indexOf', 'lastIndexOf', 'includes', 'join', 'values', 'entries', 'keys']);

type Elements = readonly unknown[];

/** What each method takes out and puts in, by its arguments and its answer. */
const WRITERS: Record<string, (args: Elements, answer: any) => { removed?: Elements; added?: Elements }> = {
    push: added => ({ added }),
    unshift: added => ({ added }),
    pop: (_, removed) => ({ removed: [removed] }),
    shift: (_, removed) => ({ removed: [removed] }),
    splice: ([, , ...added], removed: Elements) => ({ removed, added }),
    sort: () => ({}),
    reverse: () => ({})
};

type AnyMethod = (...args: unknown[]) => unknown;
const methodOf = (name: string | symbol) => Reflect.get(Array.prototype, name) as AnyMethod;

for (const name of [...READERS, Symbol.iterator]) {
    const method = methodOf(name);
    WHOLE_LIST_METHODS[name] = function (this: unknown[], ...args: unknown[]) {
        return method.apply(rawElements(this), args);
    };
}
for (const [name, changeOf] of Object.entries(WRITERS)) {
    const method = methodOf(name);
    WHOLE_LIST_METHODS[name] = function (this: unknown[], ...args: unknown[]) {
        const raw = rawElements(this) as RawList;
        refuseDirectChange(raw, raw._qel_key ?? LIST);
        const result = transaction(() => {
            const answer = method.apply(raw, args);
            const { removed = [], added = [] } = changeOf(args, answer);
            listChanged(raw, removed, added);
            return answer;
        });
        return result === raw ? this : result;
    };
}
