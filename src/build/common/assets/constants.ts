import { getValueType } from '../../../flow/common/types/flow-value-codes.ts';
import type { ConstantEntry } from './asset-map.ts';

/** The constants and JSON values of one build, each by the number that expressions name. */
export class Constants {
    readonly constants: ConstantEntry[] = [];
    readonly jsonValues: unknown[] = [];
    private readonly indexes = new Map<string, number>();
    private readonly documentIds = new Map<string, number>();
    private readonly jsonIds = new Map<object, number>();

    constructor() {
        this.getConstantIndex(undefined, 'undefined');
        this.getConstantIndex(null, 'null');
    }

    /** One index for each pair of value and type. */
    getConstantIndex(value: unknown, valueType: string): number {
        const key = `${valueType}\n${keyOf(value)}`;
        let index = this.indexes.get(key);
        if (index === undefined) {
            index = this.constants.push({ type: getValueType(valueType), value, valueType }) - 1;
            this.indexes.set(key, index);
        }
        return index;
    }

    /** The id of a document that stands in an expression. Flows share what it holds, wherever the same text stands. */
    getJSONDocumentId(text: string): number {
        let id = this.documentIds.get(text);
        if (id === undefined) this.documentIds.set(text, (id = this.jsonValues.push(JSON.parse(text))));
        return id;
    }

    /** The id of a value, counted from 1; the same object has one, however often it is written. */
    registerJSONValue(value: unknown): number {
        if (typeof value !== 'object' || value === null) return this.getJSONDocumentId(JSON.stringify(value));
        let id = this.jsonIds.get(value);
        if (id === undefined) this.jsonIds.set(value, (id = this.jsonValues.push(value)));
        return id;
    }
}

/** Equal texts for equal values; JSON alone would mix up what it can't write. */
function keyOf(value: unknown): string {
    if (typeof value !== 'object' || value === null) return `${typeof value} ${Object.is(value, -0) ? '-0' : String(value)}`;
    if (value instanceof Date) return `date ${value.getTime()}`;
    if (Array.isArray(value)) return `[${value.map(element => JSON.stringify(keyOf(element))).join()}]`;
    const fields = Object.entries(value).map(([name, field]) => `${JSON.stringify(name)}:${JSON.stringify(keyOf(field))}`);
    return `{${fields.sort().join()}}`;
}
