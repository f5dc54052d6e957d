import type { TypedName } from '../expression/expression-scope.ts';
import { basicFlowValueTypes, type FieldsType, type FlowType } from './flow-value-types.ts';
import type { ObjectVariableType, ValueFieldDescription } from './object-variable-types.ts';
import { SYSTEM_STRUCTURES } from './system-structures.ts';
import { TypedValues } from './typed-values.ts';
import {
    BASIC_TYPE_NAMES,
    getArrayElementTypeFromType,
    getEnumTypeNameFromType,
    getObjectType,
    getStructTypeNameFromType,
    isArrayType,
    isEnumType,
    isObjectType,
    isStructType
} from './value-type-names.ts';

/** The named types of a project. */
export interface TypeSources {
    /** The project's structures, then the built-in ones. */
    structures: ReadonlyMap<string, { name: string; fields: readonly TypedName[] }>;
    /** The project's enumerations, each with the value of its first member. */
    enums: ReadonlyMap<string, number>;
    systemEnums: readonly string[];
    objectTypes: ReadonlyMap<string, ObjectVariableType>;
}

enum Group {
    BASIC = 0,
    SYSTEM_STRUCTURE = 1,
    STRUCTURE = 2,
    OBJECT = 5,
    DYNAMIC = 6
}

const GROUP_SHIFT = 13;
const ARRAY_SHIFT = 16;

/**
 * Gives every value type a number, by which the image names it. The low 13 bits count within a group of types, the next three name
 * the group, and one bit from 16 on stands for each level of array. A store that was made from the same project numbers the
 * project's types the same; types that are asked for later follow.
 */
export class TypesStore {
    private readonly records = new Map<string, { index: number; type: FlowType }>();
    private readonly counters = new Map<Group, number>();
    /** Conversions to these types. */
    readonly values = new TypedValues(this);

    constructor(private readonly sources: TypeSources) {
        for (const valueType of basicFlowValueTypes) this.register({ kind: 'basic', valueType });
        for (const { name } of SYSTEM_STRUCTURES) this.getType(`struct:${name}`);
        for (const name of sources.systemEnums) this.getType(`enum:${name}`);
        for (const name of BASIC_TYPE_NAMES) this.getType(`array:${name}`);
        for (const valueType of this.allValueTypes) this.getType(valueType);
    }

    /** Nothing for a structure that doesn't exist, and for an array of it. */
    getValueTypeIndex(valueType: string): number | undefined {
        return this.getType(valueType) && this.records.get(valueType)!.index;
    }

    getType(valueType: string): FlowType | undefined {
        return this.records.get(valueType)?.type ?? this.addType(valueType);
    }

    /** For an array the type of its elements, whatever the name. */
    getFieldType(valueType: string, fieldName: string): string | undefined {
        const type = this.getType(valueType);
        if (type?.kind === 'array') return type.elementType.valueType;
        const index = this.getFieldIndex(valueType, fieldName);
        return index === undefined ? undefined : (type as FieldsType).fields[index]!.valueType;
    }

    getFieldIndex(valueType: string, fieldName: string): number | undefined {
        const type = this.getType(valueType);
        return type?.kind === 'object' && Object.hasOwn(type.fieldIndexes, fieldName) ? type.fieldIndexes[fieldName] : undefined;
    }

    /** Plain data for the map that goes with an image: the types by their indexes. */
    get types(): Record<string, FlowType> {
        return Object.fromEntries([...this.records.values()].map(({ index, type }) => [String(index), structuredClone(type)]));
    }

    get typeIndexes(): Record<string, string> {
        return Object.fromEntries([...this.records].map(([valueType, { index }]) => [valueType, String(index)]));
    }

    private get allValueTypes(): string[] {
        const { structures, enums, objectTypes } = this.sources;
        const withArray = (type: string) => [type, `array:${type}`];
        const userStructures = [...structures.keys()].filter(name => !name.startsWith('$'));
        return [
            'undefined',
            'null',
            ...[...objectTypes.keys()].flatMap(name => withArray(`object:${name}`)),
            ...BASIC_TYPE_NAMES.flatMap(withArray),
            'array:array:integer',
            ...userStructures.flatMap(name => withArray(`struct:${name}`)),
            ...[...enums.keys()].flatMap(name => withArray(`enum:${name}`))
        ];
    }

    private addType(valueType: string): FlowType | undefined {
        if (isArrayType(valueType)) {
            const elementType = this.getType(getArrayElementTypeFromType(valueType));
            return elementType && this.register({ kind: 'array', valueType, elementType });
        }
        if (isStructType(valueType)) {
            const structure = this.sources.structures.get(getStructTypeNameFromType(valueType));
            return structure && this.registerFields(valueType, structure.fields);
        }
        const objectType = isObjectType(valueType) ? this.sources.objectTypes.get(getObjectType(valueType)) : undefined;
        if (objectType) return this.registerFields(valueType, this.describeFields(objectType.valueFieldDescriptions));
        const defaultValue = isEnumType(valueType) && this.sources.enums.get(getEnumTypeNameFromType(valueType));
        return this.register({ kind: 'basic', valueType, ...(defaultValue && { defaultValue }) });
    }

    /** Records inside an object get types of their own, named by their numbers. */
    private describeFields(descriptions: readonly ValueFieldDescription[]): TypedName[] {
        return descriptions.map(({ name, valueType }) => {
            if (typeof valueType === 'string') return { name, type: valueType };
            const fields = this.describeFields(valueType);
            const type = `dynamic:${this.counters.get(Group.DYNAMIC) ?? 0}`;
            this.registerFields(type, fields);
            return { name, type };
        });
    }

    private registerFields(valueType: string, fields: readonly TypedName[]): FlowType {
        return this.register({
            kind: 'object',
            valueType,
            fields: fields.map(({ name, type }) => ({ name, valueType: type })),
            fieldIndexes: Object.fromEntries(fields.map(({ name }, index) => [name, index])),
            open: false
        });
    }

    private register<T extends FlowType>(type: T): T {
        this.records.set(type.valueType, { index: this.makeIndex(type), type });
        return type;
    }

    private makeIndex(type: FlowType): number {
        if (type.kind === 'array') {
            const element = this.records.get(type.elementType.valueType)!.index;
            const depth = ((element >>> ARRAY_SHIFT) << 1) | 1;
            return ((depth << ARRAY_SHIFT) | (element & 0xffff)) >>> 0;
        }
        const group = groupOf(type);
        const number = this.counters.get(group) ?? 0;
        if (number >= 1 << GROUP_SHIFT) throw new Error(`The project has too many types: "${type.valueType}" has no number left`);
        this.counters.set(group, number + 1);
        return (group << GROUP_SHIFT) | number;
    }
}

function groupOf({ kind, valueType }: FlowType): Group {
    if (kind === 'basic') return Group.BASIC;
    if (valueType.startsWith('struct:$')) return Group.SYSTEM_STRUCTURE;
    if (isStructType(valueType)) return Group.STRUCTURE;
    return isObjectType(valueType) ? Group.OBJECT : Group.DYNAMIC;
}
