import {
    FLOW_VALUE_TYPE_ARRAY_ASSET,
    FLOW_VALUE_TYPE_BOOLEAN,
    FLOW_VALUE_TYPE_DATE,
    FLOW_VALUE_TYPE_DOUBLE,
    FLOW_VALUE_TYPE_FLOAT,
    FLOW_VALUE_TYPE_INT32,
    FLOW_VALUE_TYPE_JSON,
    FLOW_VALUE_TYPE_NULL,
    FLOW_VALUE_TYPE_STRING_ASSET,
    FLOW_VALUE_TYPE_UINT32,
    FLOW_VALUE_TYPE_UNDEFINED,
    getValueType
} from '../../../flow/common/types/flow-value-codes.ts';
import { fitsInteger } from '../../../flow/common/expression/compiler.ts';
import { getArrayElementTypeFromType, isArrayType } from '../../../flow/common/types/value-type-names.ts';
import type { Assets } from '../assets/asset-collector.ts';
import type { RecordWriter } from './data-buffer.ts';

/** The type under which a value is stored that may be anything: its own. */
function findOwnType(value: unknown): string {
    if (typeof value === 'number') return fitsInteger(value) ? 'integer' : 'double';
    if (typeof value === 'string' || typeof value === 'boolean') return typeof value;
    if (value instanceof Date) return 'date';
    return Array.isArray(value) ? 'array:any' : 'json';
}

/**
 * Writes the 16 bytes of a value, at a multiple of 8. The value suits its type already, or is missing. Constants of expressions name a
 * JSON document by its number; variables have the document itself, which can be a number too.
 */
export function writeValue(assets: Assets, writer: RecordWriter, value: unknown, declaredType: string, isConstant = false): void {
    // A record such as {x: 1} has fields, but no structure that declares them.
    const isOpen = (getValueType(declaredType) === FLOW_VALUE_TYPE_UINT32 || declaredType === 'struct:any') && value !== undefined && value !== null;
    const valueType = isOpen ? findOwnType(value) : declaredType;
    const code = value === undefined ? FLOW_VALUE_TYPE_UNDEFINED : value === null ? FLOW_VALUE_TYPE_NULL : getValueType(valueType);
    writer.writeUint8(code);
    writer.writeUint8(0);
    writer.writeUint16(0);
    writer.writeUint32(0);
    switch (code) {
        case FLOW_VALUE_TYPE_DOUBLE:
        case FLOW_VALUE_TYPE_DATE:
            return writer.writeDouble(Number(value));
        case FLOW_VALUE_TYPE_BOOLEAN:
            writer.writeUint32(value ? 1 : 0);
            break;
        case FLOW_VALUE_TYPE_INT32:
            writer.writeInt32(Number(value) | 0);
            break;
        case FLOW_VALUE_TYPE_FLOAT:
            writer.writeFloat(Number(value));
            break;
        case FLOW_VALUE_TYPE_JSON:
            writer.writeInt32(isConstant && declaredType === 'json' ? (value as number) : assets.registerJSONValue(value));
            break;
        case FLOW_VALUE_TYPE_STRING_ASSET:
            writer.writeObjectOffset(() => writer.writeString(String(value)));
            break;
        case FLOW_VALUE_TYPE_ARRAY_ASSET:
            writer.writeObjectOffset(() => writeElements(assets, writer, value as object, valueType), 8);
            break;
        default:
            writer.writeUint32(0);
    }
    writer.writeUint32(0);
}

/** An array's elements, or the fields of a structure in their order, behind their number and the type. */
function writeElements(assets: Assets, writer: RecordWriter, value: object, valueType: string): void {
    const elements = Array.isArray(value)
        ? value.map((element: unknown) => ({ element, type: isArrayType(valueType) ? getArrayElementTypeFromType(valueType) : 'any' }))
        : findFields(assets, value as Record<string, unknown>, valueType);
    writer.writeUint32(elements.length);
    writer.writeUint32(assets.getTypeIndex(valueType));
    for (const { element, type } of elements) writeValue(assets, writer, element, type);
}

function findFields(assets: Assets, value: Record<string, unknown>, valueType: string): { element: unknown; type: string }[] {
    const type = assets.typesStore.getType(valueType);
    if (type?.kind !== 'object') throw new Error('elementType is not struct type');
    return type.fields.map(({ name, valueType }) => ({ element: value[name], type: valueType }));
}
