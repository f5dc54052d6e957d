import { types, type Properties, type PropertyType, type RecordOf, type RowOf } from './property-types.ts';

/** A row as it crosses between processes: its id, then the values of `readColumns`. */
export type RowValues = [id: string, ...columns: unknown[]];

/** Every stored column of a row, its id first; that is null until the database has given it. */
export type ColumnValues = [id: string | null, ...columns: unknown[]];

/** What a record gets from the value at a place of `RowValues`, or without one as its default. */
interface Field {
    name: string;
    place?: number;
    fromDB?: (column: any) => unknown;
    defaultValue?: unknown;
}

/** How the records of a store stand in columns. */
export class RowFormat<Type extends Properties = any> {
    /** Every stored column, in the order of declaration. */
    readonly columns: string[] = [];
    /** The stored columns that are read with a row. */
    readonly readColumns: string[] = [];
    /** The SELECT list for `RowValues`, in a statement that gives `raw()` rows: ids come as decimal text, whatever their size. */
    readonly selectList: string;
    #types = new Map<string, PropertyType>();
    #toDB: ((value: any) => unknown)[] = [];
    /** What a record has, in the order of declaration. */
    #fields: Field[] = [];
    /** Where the values of `RowValues` stand in `ColumnValues`. */
    #readPlaces = [0];

    constructor(properties: Type) {
        const selected = ['CAST(id AS TEXT)'];
        for (const [name, type] of Object.entries(properties)) {
            if (type.transient) {
                this.#fields.push(type === types.id ? { name, place: 0 } : { name, defaultValue: type.defaultValue });
                continue;
            }
            if (!type.lazy) {
                this.readColumns.push(name);
                selected.push(selectedColumn(name, type));
                this.#fields.push({ name, place: this.readColumns.length, fromDB: type.fromDB });
                this.#readPlaces.push(this.columns.length + 1);
            }
            this.#types.set(name, type);
            this.#toDB.push(type.toDB ?? keep);
            this.columns.push(name);
        }
        this.selectList = selected.join(', ');
    }

    /** Is there such a stored column? */
    has(column: string): boolean {
        return this.#types.has(column);
    }

    /** The SQL that reads a column exactly. */
    selected(column: string): string {
        return selectedColumn(column, this.#types.get(column));
    }

    isLazy(column: string): boolean {
        return this.#types.get(column)?.lazy === true;
    }

    /** The value of every stored column, for an INSERT, after a place for the id. */
    toColumns(object: RecordOf<Type>): ColumnValues {
        const { columns } = this;
        const values = new Array(columns.length + 1);
        values[0] = null;
        for (let i = 0; i < columns.length; i++) values[i + 1] = this.#toDB[i]!((object as any)[columns[i]!]) ?? null;
        return values as ColumnValues;
    }

    /** The row that a reader would get of these columns. */
    toRowValues(columns: ColumnValues): RowValues {
        if (this.#readPlaces.length === columns.length) return columns as RowValues;
        const values = new Array(this.#readPlaces.length);
        for (let i = 0; i < values.length; i++) values[i] = columns[this.#readPlaces[i]!];
        return values as RowValues;
    }

    /** The columns that the changes name; what isn't stored is passed over. */
    changesToColumns(changes: Record<string, unknown>): Record<string, unknown> {
        const columns: Record<string, unknown> = {};
        for (const name of Object.keys(changes)) {
            const type = this.#types.get(name);
            if (type) columns[name] = (type.toDB ? type.toDB(changes[name]) : changes[name]) ?? null;
        }
        return columns;
    }

    /** The opposite: what a watcher is told. A lazy value stays behind, its name tells that it changed. */
    columnsToChanges(id: string, columns: Record<string, unknown>): Record<string, unknown> {
        const changes: Record<string, unknown> = { id };
        for (const [name, value] of Object.entries(columns)) {
            const type = this.#types.get(name)!;
            changes[name] = type.lazy ? undefined : read(type, value);
        }
        return changes;
    }

    /** The record of a row that a query of its own has read, by column name. */
    fromRow(row: Record<string, unknown>): RowOf<Type> {
        return this.fromValues([String(row['id']), ...this.readColumns.map(name => row[name])]);
    }

    fromValues(values: RowValues): RowOf<Type> {
        const record: Record<string, unknown> = { id: values[0] };
        for (const { name, place, fromDB, defaultValue } of this.#fields) {
            const column = place === undefined ? defaultValue : (values[place] ?? null);
            record[name] = fromDB ? fromDB(column) : column;
        }
        return record as RowOf<Type>;
    }
}

/** As numbers, large ids would lose their last digits. */
const selectedColumn = (name: string, type?: PropertyType) => (type === types.foreign ? `CAST("${name}" AS TEXT)` : `"${name}"`);

const keep = (value: unknown) => value;

const read = (type: PropertyType, column: unknown) => (type.fromDB ? type.fromDB(column ?? null) : column);
