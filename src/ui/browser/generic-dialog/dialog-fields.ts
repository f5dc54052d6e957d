import type { IObservableValue } from 'mobx';
import type { ComponentType, ReactNode } from 'react';
import { readNumber } from '../../../base/common/number-filters.ts';
import { humanize } from '../../../base/common/text.ts';
import { UNITS } from '../../../base/common/units.ts';
import { VALIDATION_MESSAGE_REQUIRED, validators as checks } from '../../../base/common/validators.ts';
import type { FieldComponentProps } from './field-component.tsx';

export type FieldValues = Readonly<Record<string, any>>;

export type EnumItem = string | number | { id: string | number; label: string; image?: string | undefined };

export interface DialogField {
    /** The key in the initial values and in the result. */
    name: string;
    displayName?: string | null | undefined;
    type?: 'integer' | 'optional-integer' | 'number' | 'string' | 'password' | 'radio' | 'enum' | 'boolean' | 'range' | 'button' | ComponentType<FieldComponentProps> | undefined;
    /** A key of `UNITS`: the field holds a number, written with its unit. */
    unit?: string | undefined;
    enumItems?: readonly EnumItem[] | ((texts: FieldValues) => readonly EnumItem[]) | IObservableValue<EnumItem[]> | undefined;
    /** Asked with the converted values; while it gives false the field is neither shown nor checked. */
    visible?: ((values: FieldValues) => boolean) | undefined;
    /** When it is empty, that is all that is said about it. */
    required?: boolean | undefined;
    validators?: readonly ((values: FieldValues, fieldName: string) => string | null | undefined)[] | undefined;
    /** What stands in the field until the user writes something there himself. It follows the other fields. */
    suggest?: ((texts: FieldValues) => unknown) | undefined;
    formText?: ReactNode | ((texts: FieldValues) => ReactNode);
    inputGroupButton?: ReactNode;
    checkboxStyleSwitch?: boolean | undefined;
    minValue?: number | undefined;
    maxValue?: number | undefined;
    /** A view of one's own gets no label cell. */
    fullLine?: boolean | undefined;
    enclosureClassName?: string | undefined;
    /** Views of one's own read further members. */
    [member: string]: unknown;
}

export interface DialogDefinition {
    title?: string | undefined;
    size?: 'large' | 'small' | 'medium' | undefined;
    className?: string | undefined;
    /** Shown above the fields. */
    error?: unknown;
    fields: readonly DialogField[];
}

export const fieldLabel = (field: DialogField): string => field.displayName ?? humanize(field.name);

export const itemId = (item: EnumItem): string | number => (typeof item === 'object' ? item.id : item);
export const itemLabel = (item: EnumItem): string => (typeof item === 'object' ? item.label : humanize(String(item)));

export function enumItemsOf(field: DialogField, texts: FieldValues): readonly EnumItem[] {
    const items = field.enumItems;
    if (!items) return [];
    if (typeof items === 'function') return items(texts);
    return 'get' in items ? items.get() : items;
}

export const findItem = (items: readonly EnumItem[], text: unknown): EnumItem | undefined =>
    text == null ? undefined : items.find(item => String(itemId(item)) === String(text));

/** What the field shows of an initial value: numbers with a unit as text, all else unchanged. A slider always has a value. */
export function toFieldText(field: DialogField, value: unknown): unknown {
    if (field.type === 'range' && !field.unit) return value ?? field.minValue ?? 0;
    const unit = field.unit && UNITS[field.unit];
    return unit && typeof value === 'number' ? unit.formatValue(value) : value;
}

/** Digits that are no part of a longer number: neither "1.9", "1,5" and "1 000" nor "1e3" begin with the integer 1. */
const INTEGER_START = /^\s*[+-]?\d+(?!['.,\s]*\d|e[+-]?\d)/i;

/** The integer that the text begins with, such as 12 of "12abc". */
function readInteger(text: unknown): number {
    return typeof text === 'number' ? Math.trunc(text) : parseInt(INTEGER_START.exec(String(text))?.[0] ?? '', 10);
}

/** The typed value of what stands in a field. A text that is no value gives `undefined` or NaN, which the checks refuse. */
export function fromFieldText(field: DialogField, text: unknown, texts: FieldValues): unknown {
    if (field.unit) return text == null ? undefined : (UNITS[field.unit]?.parseValue(String(text)) ?? undefined);
    switch (field.type) {
        case 'integer':
            return readInteger(text);
        case 'optional-integer':
            return String(text ?? '').trim() === '' ? undefined : readInteger(text);
        case 'number':
            return readNumber(text);
        case 'range':
            return Number(text);
        case 'radio':
            return text == null ? text : String(text);
        case 'enum': {
            const items = enumItemsOf(field, texts);
            const item = findItem(items, text) ?? (text ? undefined : items[0]);
            return item === undefined ? undefined : itemId(item);
        }
        default:
            return text;
    }
}

/** The messages for one field, built-in checks first. */
export function checkField(field: DialogField, values: FieldValues, text: unknown): string[] {
    if (field.required && String(text ?? '').trim() === '') return [VALIDATION_MESSAGE_REQUIRED];
    const all = [
        field.type === 'integer' && checks.integer,
        field.type === 'optional-integer' && checks.optionalInteger,
        field.type === 'number' && !field.unit && checks.number,
        field.unit && checks.unit(field.unit),
        ...(field.validators ?? [])
    ];
    return all.flatMap(check => (check && check(values, field.name)) || []);
}
