import {
    FLOW_VALUE_TYPE_ARRAY,
    FLOW_VALUE_TYPE_EVENT,
    FLOW_VALUE_TYPE_FLOAT,
    FLOW_VALUE_TYPE_WIDGET
} from '../../flow/common/types/flow-value-codes.ts';
import type { FieldsType } from '../../flow/common/types/flow-value-types.ts';
import { isArrayType, isObjectType } from '../../flow/common/types/value-type-names.ts';
import type { Engine } from '../../engine/common/run/engine.ts';
import { getRecordType, isCopied } from '../../engine/common/values/containers.ts';
import { createWasmValue, TypedElements, type WritableEngine } from './make-value.ts';
import { getValue, type MakeFields } from './read-value.ts';
import { CONTENT, PAYLOAD } from './value-functions.ts';

/** An object of the application, such as an instrument, as an engine knows it that only has its memory. */
export class DescribedObject {
    constructor(
        readonly type: FieldsType,
        /** As the application has last told them. */
        public fields: readonly unknown[]
    ) {}
}

/** Translates between the values that flows work with and those in the memory. */
export class EngineValues {
    private readonly objects = new Map<string, DescribedObject>();
    private lent: number[] = [];

    constructor(
        private readonly memory: WritableEngine,
        private readonly engine: Engine
    ) {}

    /** The value at an address, as flows have it. */
    take(address: number): unknown {
        const makeFields: MakeFields = (type, fields) =>
            isObjectType(type.valueType) ? this.takeObject(type, fields) : this.engine.types.makeRecord(type, fields);
        return getValue(this.memory, address, makeFields).value;
    }

    /** One object comes many times. It must be the same each time, so that it is free only when no flow holds it any more. */
    private takeObject(type: FieldsType, fields: readonly unknown[]): unknown {
        const key = keyOf(type, fields);
        let object = this.objects.get(key);
        if (object) object.fields = fields;
        else this.objects.set(key, (object = new DescribedObject(type, fields)));
        return this.engine.hostObjects.take(object, type.valueType);
    }

    /** No flow holds the object any more. */
    forget({ type, fields }: DescribedObject): void {
        this.objects.delete(keyOf(type, fields));
    }

    /** Answers the address of a new record for the caller, who frees it. */
    give(value: unknown, declaredType = 'any'): number {
        const address = createWasmValue(this.memory, this.describe(value, declaredType));
        if (address && typeof value === 'number') this.setNumberType(address, value, declaredType);
        return address;
    }

    /** The same for callers who don't free it: it stays until the engine goes on. */
    lend(value: unknown, declaredType?: string): number {
        const address = this.give(value, declaredType);
        this.lent.push(address);
        return address;
    }

    lendText(text: string): number {
        return this.memory.HEAP32[this.findContent(this.lend(text)) >> 2]!;
    }

    /** Answers where the length of an array stands, or of what is made of fields. For other values that is 0, where an empty array is. */
    lendElements(value: unknown): number {
        return this.describe(value) instanceof TypedElements ? this.findContent(this.lend(value)) : 0;
    }

    private findContent(record: number): number {
        return this.memory.HEAP32[(record + PAYLOAD) >> 2]! + CONTENT;
    }

    takeBack(): void {
        for (const address of this.lent) this.memory._valueFree(address);
        this.lent = [];
    }

    private describe(value: unknown, declaredType = 'any'): unknown {
        const { types } = this.engine;
        if (value instanceof DescribedObject) return this.describeElements(types.getIndex(value.type.valueType)!, value.fields);
        if (!isCopied(value)) return value;
        if (Array.isArray(value)) {
            const typeIndex = isArrayType(declaredType) ? types.getIndex(declaredType) : undefined;
            return this.describeElements(typeIndex ?? FLOW_VALUE_TYPE_ARRAY, value);
        }
        const type = getRecordType(value);
        return type ? this.describeElements(types.getIndex(type.valueType)!, Object.values(value)) : value;
    }

    private describeElements(typeIndex: number, elements: readonly unknown[]): TypedElements {
        return new TypedElements(typeIndex, elements.map(element => this.describe(element)));
    }

    /** Numbers don't know of what type they are; the place where they stand does. */
    private setNumberType(address: number, value: number, declaredType: string): void {
        const { HEAPU8, HEAPF32 } = this.memory;
        if (declaredType === 'widget') HEAPU8[address] = FLOW_VALUE_TYPE_WIDGET;
        else if (declaredType === 'event') HEAPU8[address] = FLOW_VALUE_TYPE_EVENT;
        else if (declaredType === 'float') {
            HEAPU8[address] = FLOW_VALUE_TYPE_FLOAT;
            HEAPF32[(address + PAYLOAD) >> 2] = value;
        }
    }
}

/** Objects have an id among their fields; those of a type without one are the same when all of their fields are. */
const keyOf = ({ valueType, fieldIndexes }: FieldsType, fields: readonly unknown[]) =>
    `${valueType} ${String(fields[fieldIndexes['id'] ?? -1] ?? fields)}`;
