import { types, type Properties, type PropertyType, type RecordOf, type RowOf } from './property-types.ts';

/** A row as it crosses between processes: its id, then the values of `readColumns`. */
export type RowValues = [id: string, ...columns: unknown[]];

/** How the records of a store stand in columns. */
export class RowFormat<Type extends Properties = any> {
    /** Every stored column, in the order of declaration. */
    readonly columns: string[] = [];
    /** The stored columns that are read with a row. */
    readonly readColumns: string[] = [];
    /** The SELECT list for `RowValues`, in a statement that gives `raw()` rows: ids come as decimal text, whatever their size. */
    readonly selectList: string;
    #properties: Type;
    #toDB: ((value: any) => unknown)[] = [];
    #places = new Map<string, number>();
    #readPlaces: number[];

    constructor(properties: Type) {
        this.#properties = properties;
        for (const [name, type] of Object.entries(properties)) {
            if (type.transient) continue;
            this.#places.set(name, this.columns.length);
            this.columns.push(name);
            this.#toDB.push(type.toDB ?? keep);
            if (!type.lazy) this.readColumns.push(name);
        }
        const selected = this.readColumns.map(name =>
            properties[name] === types.foreign ? `CAST("${name}" AS TEXT)` : `"${name}"`
        );
        this.selectList = ['CAST(id AS TEXT)', ...selected].join(', ');
        this.#readPlaces = this.readColumns.map(name => this.#places.get(name)!);
    }

    has(column: string): boolean {
        return Object.hasOwn(this.#properties, column);
    }

    isLazy(column: string): boolean {
        return this.#properties[column]?.lazy === true;
    }

    /** The value of every stored column, for an INSERT. */
    toColumns(object: RecordOf<Type>): unknown[] {
        const values = new Array(this.columns.length);
        for (let i = 0; i < values.length; i++) values[i] = this.#toDB[i]!((object as any)[this.columns[i]!]) ?? null;
        return values;
    }

    /** The row that a reader would get of these columns. */
    toRowValues(id: string, columns: unknown[]): RowValues {
        const values: RowValues = [id];
        for (const place of this.#readPlaces) values.push(columns[place]);
        return values;
    }

    /** The columns that the changes name; what isn't stored is passed over. */
    changesToColumns(changes: Record<string, unknown>): Record<string, unknown> {
        const columns: Record<string, unknown> = {};
        for (const name of Object.keys(changes)) {
            const place = this.#places.get(name);
            if (place !== undefined) columns[name] = this.#toDB[place]!(changes[name]) ?? null;
        }
        return columns;
    }

    /** The opposite: what a watcher is told. A lazy value stays behind, its name tells that it changed. */
    columnsToChanges(id: string, columns: Record<string, unknown>): Record<string, unknown> {
        const changes: Record<string, unknown> = { id };
        for (const [name, value] of Object.entries(columns)) changes[name] = this.isLazy(name) ? undefined : read(this.#properties[name]!, value);
        return changes;
    }

    /** The record of a row that a query of its own has read, by column name. */
    fromRow(row: Record<string, unknown>): RowOf<Type> {
        const record: Record<string, unknown> = { id: String(row.id) };
        for (const [name, type] of Object.entries(this.#properties)) {
            if (type.transient) {
                if (type !== types.id) record[name] = type.defaultValue;
                else record[name] = String(row.id);
            } else if (!type.lazy) record[name] = read(type, row[name]);
        }
        return record as RowOf<Type>;
    }

    fromValues(values: RowValues): RowOf<Type> {
        const row: Record<string, unknown> = { id: values[0] };
        for (let i = 0; i < this.readColumns.length; i++) row[this.readColumns[i]!] = values[i + 1];
        return this.fromRow(row);
    }
}

const keep = (value: unknown) => value;

const read = (type: PropertyType, column: unknown) => (type.fromDB ? type.fromDB(column ?? null) : column);
