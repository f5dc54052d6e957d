/**
 * How a property of a stored record is kept in its column. Values that a column holds are numbers, texts, byte arrays
 * and null; they cross between processes in that form.
 */
export interface PropertyType<Value = any> {
    toDB?(value: Value | null | undefined): unknown;
    fromDB?(column: any): Value;
    /** Never written; a record that is read gets `defaultValue`. */
    readonly transient?: boolean;
    /** Written, but left out of the records that are read: for large values, fetched by a query of their own. */
    readonly lazy?: boolean;
    readonly defaultValue?: Value;
}

export interface LazyType<Value> extends PropertyType<Value> {
    readonly lazy: true;
}

export type Properties = Record<string, PropertyType>;

type ValueOf<Type> = Type extends PropertyType<infer Value> ? Value : never;
type NotLazy<Type extends Properties> = { [Name in keyof Type]: Type[Name] extends LazyType<any> ? never : Name }[keyof Type];

/** A record as it is read. Ids are decimal text everywhere outside SQL. */
export type RowOf<Type extends Properties> = { id: string } & { [Name in NotLazy<Type>]: ValueOf<Type[Name]> };

/** A record as it is written: what is left out is stored as NULL, a flag as false. */
export type RecordOf<Type extends Properties> = { [Name in keyof Type]?: ValueOf<Type[Name]> | null };

const id: PropertyType<string> = { transient: true, fromDB: String };

const foreign: PropertyType<string | null> = { fromDB: column => (column === null ? null : String(column)) };

const any: PropertyType = {};

const string: PropertyType<string> = {};

/** In characters. Nobody types more, but files of others can hold names of any length. */
const LONGEST_NAME = 1000;

const name: PropertyType<string> = { fromDB: column => (typeof column === 'string' ? column.slice(0, LONGEST_NAME) : column) };

const boolean: PropertyType<boolean> = { toDB: value => (value ? 1 : 0), fromDB: column => Number(column) !== 0 };

const integer: PropertyType<number> = { fromDB: Number };

const object: PropertyType = {
    toDB: value => (value === undefined ? null : JSON.stringify(value)),
    fromDB: column => (column ? readJson(column) : undefined)
};

/** One damaged row must not take all others with it. */
function readJson(text: string): unknown {
    try {
        return JSON.parse(text);
    } catch {
        console.warn(`The database holds what can't be read: ${String(text).slice(0, 100)}`);
        return undefined;
    }
}

const date: PropertyType<Date | null> = {
    toDB: value => {
        if (value instanceof Date) return value.getTime();
        return value === null || value === undefined ? null : new Date(value).getTime();
    },
    fromDB: column => (Number(column) === 0 ? null : new Date(Number(column)))
};

/**
 * The types of a store's properties. Where a type is wider than what the column holds, say so:
 * `lastConnection: types.object as PropertyType<ConnectionParameters | undefined>`.
 */
export const types = {
    /** The row's key, given by the database. */
    id,
    /** The id of a row of another table, or null. */
    foreign,
    any,
    string,
    /** Stands in lists, which have to show it whole. */
    name,
    boolean,
    integer,
    /** Plain data, kept as JSON text. Files come from others too: it may be missing, or something else. */
    object,
    date,
    transient: <Value>(type: PropertyType<Value>, defaultValue?: Value): PropertyType<Value> => ({ ...type, transient: true, defaultValue }),
    lazy: <Value>(type: PropertyType<Value>): LazyType<Value> => ({ ...type, lazy: true })
};
