import type { QelObject } from '../../../project/common/model/qel-object.ts';

/** One field that expressions can read from an object. */
export interface ValueFieldDescription {
    name: string;
    /** A value type name, or the fields of a record inside. */
    valueType: string | ValueFieldDescription[];
    getFieldValue(value: any): unknown;
}

/** A kind of object that lives outside the flow engine, such as an instrument or a connection. */
export interface ObjectVariableType {
    /** Lets the user choose how the object is made; answers nothing when the user cancels. */
    editConstructorParams?(variable: QelObject, params: unknown, isRuntime: boolean): Promise<unknown>;
    /** While a project runs the object may connect at once. Nothing for parameters that are stored from when the variable had another type. */
    createValue(params: any, isRuntime: boolean): unknown;
    /** How the object can be made again. Most keep it themselves, as `constructorParams`. */
    getConstructorParams?(value: any): unknown;
    destroyValue(value: any): void;
    /** The live object that a stored value stands for; null when it is gone. */
    getValue?(value: any): unknown;
    /** Completes when stored values can be found. */
    ready?(): Promise<void>;
    valueFieldDescriptions: ValueFieldDescription[];
}

export const constructorParamsOf = (type: ObjectVariableType, value: unknown): unknown =>
    type.getConstructorParams ? type.getConstructorParams(value) : (value as { constructorParams?: unknown } | null | undefined)?.constructorParams;

/** How an object is doing, as status views show it. */
export interface ObjectStatus {
    label?: string;
    /** The address of an image, or SVG text. */
    image?: string;
    /** A CSS colour, or "loader". */
    color?: string;
    error?: string;
}

/** The types that every project with flows has, by name. */
export const objectVariableTypes = new Map<string, ObjectVariableType>();

/** Called once by the module that owns the type, while it loads. */
export function registerObjectVariableType(name: string, type: ObjectVariableType): void {
    objectVariableTypes.set(name, createObjectVariableType(type));
}

const STATUS_FIELDS: ValueFieldDescription[] = (['label', 'image', 'color', 'error'] as const).map(name => ({
    name,
    valueType: 'string',
    getFieldValue: (status: ObjectStatus | undefined) => status?.[name]
}));

/** Flows take a plain record for JSON, whose fields they read themselves: an object has a prototype of its own. */
function asObject(value: unknown): unknown {
    const isPlain = typeof value === 'object' && value !== null && Object.getPrototypeOf(value) === Object.prototype;
    if (isPlain) Reflect.setPrototypeOf(value, Object.create(Object.prototype));
    return value;
}

/** The type with one more field, "status", which all objects have. */
export function createObjectVariableType(type: ObjectVariableType): ObjectVariableType {
    return {
        ...type,
        createValue: (params, isRuntime) => asObject(type.createValue(params, isRuntime)),
        valueFieldDescriptions: [
            ...type.valueFieldDescriptions,
            { name: 'status', valueType: STATUS_FIELDS, getFieldValue: (value: { status?: ObjectStatus }) => value.status }
        ]
    };
}
