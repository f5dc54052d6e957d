import { takeKey } from '../../../project/common/file/take-key.ts';

/*
 * A value type is written as a short text: a basic name, or "array:", "struct:", "enum:" or "object:" with what follows. Everything
 * that compares types compares these texts.
 */

const startsWith = (prefix: string) => (type: string | undefined) => type?.startsWith(prefix) ?? false;
const textAfter = (prefix: string) => (type: string) => type.slice(prefix.length);

export const isArrayType = startsWith('array:');
export const isStructType = startsWith('struct:');
export const isEnumType = startsWith('enum:');
export const isObjectType = startsWith('object:');

export const getArrayElementTypeFromType = textAfter('array:');
export const getStructTypeNameFromType = textAfter('struct:');
export const getEnumTypeNameFromType = textAfter('enum:');
export const getObjectType = textAfter('object:');

/** Whether places of the type bring what they take into a form of their own; the others hold anything. */
export const hasOwnForm = (type: string): boolean => /^(array:)*(integer|float|double|boolean|string|date|enum:.+|struct:(?!any$).+)$/.test(type);

/** The basic types of dashboards. The flow engine numbers an array type for each. */
export const BASIC_TYPE_NAMES = ['integer', 'float', 'double', 'boolean', 'string', 'date', 'blob', 'stream', 'widget', 'json', 'any'];
export const FIRMWARE_BASIC_TYPE_NAMES = ['integer', 'float', 'double', 'boolean', 'string', 'date', 'blob', 'widget', 'any'];
export const LVGL_BASIC_TYPE_NAMES = ['integer', 'float', 'double', 'boolean', 'string'];
export const LVGL_FLOW_BASIC_TYPE_NAMES = ['integer', 'float', 'double', 'boolean', 'string', 'date', 'blob', 'widget', 'event', 'any'];

const RENAMED_TYPES: Record<string, string> = {
    list: 'array',
    'struct:$ActionParams': 'struct:$ClickEvent',
    'struct:$CheckboxActionParams': 'struct:$CheckboxChangeEvent',
    'struct:$TextInputActionParams': 'struct:$TextInputChangeEvent',
    'struct:$DropDownListActionParams': 'struct:$DropDownListChangeEvent',
    'object:TCPConnection': 'object:TCPSocket'
};

/** Brings the type name of an older file up to date, in the record as it is read. */
export function migrateType(record: Record<string, any>, key = 'type'): void {
    const type = record[key];
    if (typeof type !== 'string' || type === '') return;
    if (Object.hasOwn(RENAMED_TYPES, type)) record[key] = RENAMED_TYPES[type];
    else if (type.startsWith('custom:')) record[key] = `object:${type.slice('custom:'.length)}`;
    else if (type === 'struct' || type === 'enum') {
        const nameKey = type === 'struct' ? 'structure' : 'enum';
        record[key] = `${type}:${takeKey(record, nameKey) ?? ''}`;
    }
}

/**
 * Whether a value of the source type may flow into an input of the target type. Projects that work together have structures of one
 * name, each its own; their values are converted field by field.
 */
export function isImplicitConversionPossible(sourceType: string, targetType: string): boolean {
    const plain = (type: string) => type.replace(/(struct|enum):.*\./, '$1:');
    return targetType === 'null' || sourceType === 'any' || targetType === 'any' || plain(sourceType) === plain(targetType);
}
