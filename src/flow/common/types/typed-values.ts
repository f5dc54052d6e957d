import { dateToText, toDate, toNumber, toText } from '../expression/dynamic-values.ts';
import { ExpressionError } from '../expression/expression-error.ts';
import type { FieldsType, FlowType } from './flow-value-types.ts';
import { hasOwnForm, isArrayType, isEnumType, isObjectType } from './value-type-names.ts';

/** Where conversions look types up: the types store of a project, or the types that came with a built one. */
export interface KnownTypes {
    getType(valueType: string): FlowType | undefined;
}

type Fields = Record<string, unknown>;

/** How records are made. The editor's are plain; those of the flow engine know their type. */
export interface RecordMaker {
    create(type: FieldsType): Fields;
    isOfType(value: object, type: FieldsType): boolean;
    /** Whether others may change the array where it is. */
    isShared(array: object): boolean;
}

const plainRecords: RecordMaker = { create: () => ({}), isOfType: () => true, isShared: () => true };

export type Converter = (value: unknown) => unknown;

/** Decimals of up to six digits survive in four bytes, and nine digits tell any two floats apart. */
const FLOAT_DIGITS = [6, 7, 8, 9];

/** The number that a float can hold, as the shortest decimal that means the same float: 0.1 stays 0.1. */
export function toFloat(value: number): number {
    const float = Math.fround(value);
    if (!Number.isFinite(float) || (Number.isInteger(float) && Math.abs(float) < 2 ** 24)) return float;
    for (const digits of FLOAT_DIGITS) {
        const decimal = Number(float.toPrecision(digits));
        if (Math.fround(decimal) === float) return decimal;
    }
    return float;
}

function readNumber(value: unknown): number {
    const number = toNumber(value);
    if (Number.isNaN(number) && typeof value !== 'number') throw new ExpressionError(`${describe(value)} is not a number`);
    return number;
}

function readDate(value: unknown): Date {
    const date = toDate(value);
    if (Number.isNaN(date.getTime()) && typeof value === 'string') throw new ExpressionError(`${describe(value)} is not a date`);
    return date;
}

function describe(value: unknown): string {
    if (Array.isArray(value)) return 'An array';
    if (value instanceof Date) return dateToText(value) || 'An invalid date';
    const text = toText(value);
    return typeof value === 'object' ? 'A structure' : `"${text.length > 40 ? `${text.slice(0, 40)}…` : text}"`;
}

/** What a text from a user, a file or a device means where a boolean is asked for. Within flows, any text but the empty one is true. */
export const readBoolean = (text: string): boolean => !/^\s*(false|0)?\s*$/i.test(text);

const toInteger = (value: unknown) => (typeof value === 'number' ? value : readNumber(value)) | 0;
const keep: Converter = value => value;

const BASIC_CONVERTERS = new Map<string, Converter>([
    ['integer', toInteger],
    ['float', value => toFloat(readNumber(value))],
    ['double', value => (typeof value === 'number' ? value : readNumber(value))],
    ['boolean', Boolean],
    ['string', value => (typeof value === 'string' ? value : toText(value))],
    ['date', readDate]
]);

/** How many elements from the first on are of a simple type, which takes no conversion to see. */
function countRight(elements: readonly unknown[], type: string): number {
    let count = 0;
    if (type === 'double') while (count < elements.length && typeof elements[count] === 'number') count++;
    else if (type === 'string') while (count < elements.length && typeof elements[count] === 'string') count++;
    else if (type === 'boolean') while (count < elements.length && typeof elements[count] === 'boolean') count++;
    else if (type === 'integer') while (count < elements.length && ((elements[count] as number) | 0) === elements[count]) count++;
    return count;
}

/** Shorter arrays are converted as fast as they are compared. */
const MANY_ELEMENTS = 16;
/** So many arrays of one type can be collected beside each other, such as voltages and currents. */
const MOST_ARRAYS = 8;

/**
 * The array from which the elements were probably made: what is in the middle and near the end stands there too, or one place beside.
 * One of both may have been changed since.
 */
function findOrigin(elements: readonly unknown[], candidates: readonly (readonly unknown[])[]): readonly unknown[] | undefined {
    const hasSame = (place: number) => (known: readonly unknown[]) => [place, place - 1, place + 1].some(at => Object.is(known[at], elements[place]));
    const [inMiddle, atEnd] = [hasSame(elements.length >> 1), hasSame(elements.length - 2)];
    return candidates.find(known => inMiddle(known) && atEnd(known)) ?? candidates.find(known => inMiddle(known) || atEnd(known));
}

const DEFAULT_VALUES: Record<string, unknown> = { integer: 0, float: 0, double: 0, boolean: false, string: '' };

/** Converts values to what a place of a declared type holds, by the same rules in the editor, the build and the flow engine. */
export class TypedValues {
    private readonly converters = new Map<string, Converter>();
    /**
     * By the type of the elements, the last long arrays that were right. A flow that collects values makes each array from the
     * one before, whose elements needn't be converted again. What others may change doesn't take part.
     */
    private readonly lastElements = new Map<string, (readonly unknown[])[]>();

    constructor(
        private readonly types: KnownTypes,
        private readonly records: RecordMaker = plainRecords
    ) {}

    /** Missing values stay missing. Throws an error for the user when the value can't be of the type. */
    convert(value: unknown, valueType: string): unknown {
        return this.getConverter(valueType)(value);
    }

    getConverter(valueType: string): Converter {
        let converter = this.converters.get(valueType);
        if (!converter) {
            const convert = this.makeConverter(valueType);
            converter = convert === keep ? keep : value => (value === undefined || value === null ? value : convert(value));
            this.converters.set(valueType, converter);
        }
        return converter;
    }

    /**
     * For what an input or a parameter of a flow receives; nothing where all stays as it is. What can't be of the type passes unchanged, and
     * so do arrays, structures and objects where a simple type is declared. Only structures must be right: expressions go by the numbers
     * of their fields.
     */
    getParameterConverter(valueType: string): Converter | undefined {
        if (!hasOwnForm(valueType)) return undefined;
        const convert = this.getConverter(valueType);
        if (valueType.includes('struct:')) return convert;
        const isSimple = !isArrayType(valueType);
        return value => {
            if (isSimple && typeof value === 'object' && !(value instanceof Date)) return value;
            try {
                return convert(value);
            } catch {
                return value;
            }
        };
    }

    /** What a field of the type holds when a record leaves it out. */
    getDefaultValue(valueType: string): unknown {
        if (valueType in DEFAULT_VALUES) return DEFAULT_VALUES[valueType];
        if (valueType === 'date') return new Date(0);
        const type = isEnumType(valueType) ? this.types.getType(valueType) : undefined;
        return type?.kind === 'basic' ? (type.defaultValue ?? 0) : null;
    }

    private makeConverter(valueType: string): Converter {
        const basic = BASIC_CONVERTERS.get(valueType);
        if (basic) return basic;
        if (isEnumType(valueType)) return toInteger;
        const type = this.types.getType(valueType);
        if (type?.kind === 'array') return value => this.convertElements(value, type.elementType.valueType);
        return type?.kind === 'object' && !isObjectType(valueType) ? value => this.convertFields(value, type) : keep;
    }

    /** The array itself when all of its elements are already of the type. */
    private convertElements(value: unknown, elementType: string): unknown {
        if (!Array.isArray(value)) throw new ExpressionError(`${describe(value)} is not an array`);
        const convert = this.getConverter(elementType);
        if (convert === keep) return value;
        const first = countRight(value, elementType);
        if (first === value.length) return value;
        const lastOnes = this.lastElements.get(elementType) ?? [];
        const known = value.length >= MANY_ELEMENTS ? findOrigin(value, lastOnes) : undefined;
        let place = known ? Math.max(known.indexOf(value[first]), 0) : 0;
        let elements: unknown[] | undefined;
        for (let i = first; i < value.length; i++) {
            // An element may have been left out, or added.
            if (known && Object.is(value[i], known[place])) place++;
            else if (known && Object.is(value[i], known[place + 1])) place += 2;
            else {
                const element = convert(value[i]);
                if (!elements && !Object.is(element, value[i])) elements = value.slice();
                if (elements) elements[i] = element;
            }
        }
        const result = elements ?? value;
        if (result.length >= MANY_ELEMENTS && !this.records.isShared(value)) {
            const others = lastOnes.filter(elements => elements !== known);
            this.lastElements.set(elementType, [result, ...others].slice(0, MOST_ARRAYS));
        }
        return result;
    }

    /** A record that has exactly the fields of the type; the same one if it was right. */
    private convertFields(value: unknown, type: FieldsType): unknown {
        if (typeof value !== 'object' || Array.isArray(value) || value instanceof Date)
            throw new ExpressionError(`${describe(value)} is not a ${type.valueType}`);
        const source = value as Fields;
        const record = this.records.create(type);
        let isRight = this.records.isOfType(source, type);
        for (const { name, valueType } of type.fields) {
            const field = Object.hasOwn(source, name) ? source[name] : undefined;
            const converted = field === undefined ? this.getDefaultValue(valueType) : this.convert(field, valueType);
            record[name] = converted;
            isRight &&= Object.is(field, converted);
        }
        return isRight ? value : record;
    }
}
