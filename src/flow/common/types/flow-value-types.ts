/** The kinds of value that the flow engine knows, by their codes. Places without a name are the engine's own. */
export const basicFlowValueTypes = [
    'undefined',
    'null',
    'boolean',
    'int8',
    'uint8',
    'int16',
    'uint16',
    'integer',
    'uint32',
    'int64',
    'uint64',
    'float',
    'double',
    'string',
    'stringasset',
    'array:any',
    'arrayasset',
    '_t0',
    'arrayref',
    'blob',
    'stream',
    'date',
    '_t1',
    '_t2',
    '_t3',
    '_t4',
    '_t5',
    '_t6',
    '_t7',
    '_t8',
    '_t9',
    '_t10',
    '_t11',
    '_t12',
    'widget',
    'json',
    '_t13',
    'event'
] as const;

export interface BasicType {
    kind: 'basic';
    valueType: string;
    /** Of an enumeration: its first member, where that isn't 0. */
    defaultValue?: number;
}

/** A structure, an object type, or the record that an object type holds inside. */
export interface FieldsType {
    kind: 'object';
    valueType: string;
    fields: { name: string; valueType: string }[];
    fieldIndexes: Record<string, number>;
    open: boolean;
}

export interface ArrayType {
    kind: 'array';
    valueType: string;
    elementType: FlowType;
}

export type FlowType = BasicType | FieldsType | ArrayType;
