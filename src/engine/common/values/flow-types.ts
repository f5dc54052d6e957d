/*
 * Keeps a registry of value types in which the basic ones are entered first and those of the map
 * after them, so a map entry takes over a name that both use. Conversions in `values` call back
 * for record classes, which are made on first need and then kept. A lookup of an unknown name
 * gives undefined and doesn't throw.
 */
import { basicFlowValueTypes, type FieldsType, type FlowType } from '../../../flow/common/types/flow-value-types.ts';
import { TypedValues } from '../../../flow/common/types/typed-values.ts';
import { FlowRecord, isJson, makeRecordClass } from './containers.ts';

/** The value types of a built project, by the numbers and names that its map gives them. */
export class FlowTypes {
    private readonly byName = new Map<string, FlowType>();
    private readonly indexes = new Map<string, number>();
    private readonly recordClasses = new Map<FieldsType, new () => FlowRecord>();

    /** Conversions to what places of declared types hold. */
    readonly values = new TypedValues(this, {
        create: type => new (this.getRecordClass(type))() as unknown as Record<string, unknown>,
        isOfType: (value, type) => value instanceof this.getRecordClass(type),
        isShared: isJson
    });

    /** Without a map only the basic types are known. */
    constructor(private readonly types: Readonly<Record<string, FlowType>> = {}) {
        for (const [index, valueType] of basicFlowValueTypes.entries()) this.add(index, { kind: 'basic', valueType });
        for (const [index, type] of Object.entries(types)) this.add(Number(index), type);
    }

    getType(valueType: string): FlowType | undefined {
        return this.byName.get(valueType);
    }

    /**
     * A map entry wins over the basic type at the same position.
     */
    getTypeByIndex(index: number): FlowType | undefined {
        return this.types[index] ?? this.getType(basicFlowValueTypes[index] ?? '');
    }

    getIndex(valueType: string): number | undefined {
        return this.indexes.get(valueType);
    }

    /** A structure of its fields in their order. */
    makeRecord(type: FieldsType, values: readonly unknown[]): FlowRecord {
        const record = new (this.getRecordClass(type))();
        // Values go in by position and unconverted; where `values` is too short the field still
        // exists, with undefined.
        for (const [index, { name }] of type.fields.entries()) (record as Record<string, unknown>)[name] = values[index];
        return record;
    }

    private add(index: number, type: FlowType): void {
        this.byName.set(type.valueType, type);
        this.indexes.set(type.valueType, index);
    }

    /**
     * One class per type object: `isOfType` tests with `instanceof`, so a second class for the
     * same type would make existing records look foreign.
     */
    private getRecordClass(type: FieldsType): new () => FlowRecord {
        let recordClass = this.recordClasses.get(type);
        if (!recordClass) this.recordClasses.set(type, (recordClass = makeRecordClass(type)));
        return recordClass;
    }
}
