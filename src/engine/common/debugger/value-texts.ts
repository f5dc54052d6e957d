import { bytesToHex } from '../../../base/common/bytes.ts';
import { isCopied, FlowRecord, getRecordType } from '../values/containers.ts';
import type { FlowTypes } from '../values/flow-types.ts';
import { ObjectIds } from '../values/object-ids.ts';

/** The type "array:any", which all arrays have whose elements tell their own types. */
const ARRAY_TYPE = 15;
/** Further elements of a long array are not shown. */
export const MAX_ELEMENTS = 1000;
/** Nor is the rest of a long text, which would be sent again at every change. */
const MAX_CHARACTERS = 10_000;

/** JSON with characters of one byte only. */
export function writeText(text: string): string {
    return JSON.stringify(text).replace(/[^\x20-\x7e]/g, character => `\\u${character.charCodeAt(0).toString(16).padStart(4, '0')}`);
}

/** The same of a text that may be very long. */
export const writeBeginning = (text: string): string => writeText(text.length > MAX_CHARACTERS ? `${text.slice(0, MAX_CHARACTERS)}…` : text);

const hex = (number: number) => number.toString(16);

const writeBytes = (number: number) => bytesToHex(new Uint8Array(new Float64Array([number]).buffer));

/** Writes values as the debugger reads them. Elements of containers have addresses of their own, and are written apart. */
export class ValueTexts {
    /** Where those of each container begin, and for how many there is room. */
    private readonly elementAddresses = new WeakMap<object, { first: number; room: number }>();
    private nextAddress = 1;

    constructor(
        private readonly types: FlowTypes,
        /** What the debugger asks for by the id in a value text. */
        readonly objectIds = new ObjectIds()
    ) {}

    /** Addresses for so many values side by side. Answers the first. */
    reserve(count: number): number {
        this.nextAddress += count;
        return this.nextAddress - count;
    }

    write(value: unknown): string {
        switch (typeof value) {
            case 'number':
                return Number.isInteger(value) && Math.abs(value) < 1e15 ? String(value) : `H${writeBytes(value)}`;
            case 'string':
                return writeBeginning(value);
            case 'object':
                return value === null ? 'null' : this.writeObject(value);
            default:
                return String(value);
        }
    }

    /**
     * Every element of a container with its address, those inside elements too. Each must be written before the next is asked for: that
     * gives its own elements their addresses.
     */
    *listElements(value: unknown): Generator<{ address: number; value: unknown }> {
        const known = isCopied(value) ? this.elementAddresses.get(value) : undefined;
        // A structure without a declaration is shown as one object.
        if (!known) return;
        for (const [index, element] of elementsOf(value as object).entries()) {
            yield { address: known.first + index, value: element };
            yield* this.listElements(element);
        }
    }

    /** One element with its address; nothing for one that isn't shown. */
    findElement(container: object, key: unknown): { address: number; value: unknown } | undefined {
        const { first, room } = this.elementAddresses.get(container) ?? { first: 0, room: 0 };
        const index = Array.isArray(container) ? Number(key) : typeof key === 'number' ? key : Object.keys(container).indexOf(String(key));
        const elements = elementsOf(container);
        return index >= 0 && index < Math.min(elements.length, room) ? { address: first + index, value: elements[index] } : undefined;
    }

    private writeObject(value: object): string {
        if (value instanceof Date) return `!${writeBytes(value.getTime())}`;
        if (value instanceof Uint8Array) return `@${value.length}`;
        const type = value instanceof FlowRecord ? getRecordType(value) : undefined;
        if (!Array.isArray(value) && !type) return `#${this.objectIds.getId(value)}`;
        if (!isCopied(value)) return `#${this.objectIds.getId(value)}`;
        const elements = elementsOf(value);
        let known = this.elementAddresses.get(value);
        // An array may have grown while nobody listened.
        if (!known || known.room < elements.length) this.elementAddresses.set(value, (known = { first: this.reserve(elements.length + 1), room: elements.length }));
        const { first } = known;
        const typeIndex = type ? (this.types.getIndex(type.valueType) ?? 0) : ARRAY_TYPE;
        return `{${[first + elements.length, elements.length, typeIndex, ...elements.map((_, index) => first + index)].map(hex).join()}}`;
    }
}

function elementsOf(container: object): unknown[] {
    return Array.isArray(container) ? container.slice(0, MAX_ELEMENTS) : Object.values(container);
}
