import { isValidPath } from './file-names.ts';
import { parseIdentifier } from './identifier.ts';
import { filterInteger } from './number-filters.ts';
import { UNITS } from './units.ts';

export { filterFloat, filterInteger, filterNumber } from './number-filters.ts';

export const VALIDATION_MESSAGE_REQUIRED = 'Please fill out this field.';
export const VALIDATION_MESSAGE_RANGE_INCLUSIVE = 'Please enter value between ${min} and ${max}.';
export const VALIDATION_MESSAGE_RANGE_INCLUSIVE_WITHOUT_MAX = 'Please enter value greater than or equal to ${min}.';
const VALIDATION_MESSAGE_RANGE_EXCLUSIVE = 'Please enter value between (not included) ${min} and ${max}.';
const VALIDATION_MESSAGE_RANGE_EXCLUSIVE_WITHOUT_MAX = 'Please enter value greater than ${min}.';
export const VALIDATION_MESSAGE_NOT_UNIQUE = 'This field has no unique value.';
const VALIDATION_MESSAGE_INVALID_CHAR = 'Character "${char}" is not allowed.';
export const VALIDATION_MESSAGE_INVALID_VALUE = 'Invalid value.';
const VALIDATION_MESSAGE_INVALID_FILE_NAME = 'Invalid file name';
const VALIDATION_MESSAGE_INVALID_IDENTIFIER =
    'Not a valid identifier. Identifier starts with a letter or an underscore (_), followed by zero or more letters, digits, or underscores. Spaces are not allowed.';

/** The values that a user entered, by field. */
export type Values = Readonly<Record<string, any>>;

/** Checks one field: gives a message for the user, or null when the value is fine. */
export type Validator = (values: Values, fieldName: string) => string | null | Promise<string | null>;

/** A validator whose answer need not be waited for. */
export type ImmediateValidator = (values: Values, fieldName: string) => string | null;

const isMissing = (value: unknown): boolean => value === undefined || value === null;

const required: ImmediateValidator = (values, fieldName) =>
    isMissing(values[fieldName]) || String(values[fieldName]).trim() === '' ? VALIDATION_MESSAGE_REQUIRED : null;

function rangeInclusive(min: number, max?: number): ImmediateValidator {
    const message = max === undefined ? VALIDATION_MESSAGE_RANGE_INCLUSIVE_WITHOUT_MAX : VALIDATION_MESSAGE_RANGE_INCLUSIVE;
    return range(value => value < min || (max !== undefined && value > max), message, min, max);
}

function rangeExclusive(min: number, max?: number): ImmediateValidator {
    const message = max === undefined ? VALIDATION_MESSAGE_RANGE_EXCLUSIVE_WITHOUT_MAX : VALIDATION_MESSAGE_RANGE_EXCLUSIVE;
    return range(value => value <= min || (max !== undefined && value >= max), message, min, max);
}

/** What is not a number passes: other checks report it. */
function range(isOutside: (value: number) => boolean, message: string, min: number, max?: number): ImmediateValidator {
    return (values, fieldName) => {
        const value = values[fieldName];
        if (isMissing(value) || String(value).trim() === '' || !isOutside(Number(value))) return null;
        return message.replace('${min}', String(min)).replace('${max}', String(max));
    };
}

/** No other member of the collection has the same value. For a new object pass `{}`, so that every member counts. */
function unique(object: object, collection: Iterable<object>, message = VALIDATION_MESSAGE_NOT_UNIQUE): ImmediateValidator {
    return (values, fieldName) => {
        const value = values[fieldName];
        if (isMissing(value)) return null;
        for (const member of collection) if (member !== object && (member as Values)[fieldName] === value) return message;
        return null;
    };
}

const integer: ImmediateValidator = (values, fieldName) => (isNaN(filterInteger(values[fieldName])) ? VALIDATION_MESSAGE_INVALID_VALUE : null);

const optionalInteger: ImmediateValidator = (values, fieldName) => (isMissing(values[fieldName]) ? null : integer(values, fieldName));

/** A field whose text was no number has the value NaN. */
const number: ImmediateValidator = (values, fieldName) => (Number.isNaN(values[fieldName]) ? VALIDATION_MESSAGE_INVALID_VALUE : null);

/** A value that can be read in the unit of that name of `UNITS`. */
function unit(unitName: string): ImmediateValidator {
    return (values, fieldName) => {
        const value = values[fieldName];
        const number = isMissing(value) ? null : UNITS[unitName]?.parseValue(String(value));
        return typeof number === 'number' ? null : VALIDATION_MESSAGE_INVALID_VALUE;
    };
}

function invalidCharacters(characters: string): ImmediateValidator {
    return (values, fieldName) => {
        const text = String(values[fieldName] ?? '');
        const found = [...characters].find(character => text.includes(character));
        return found === undefined ? null : VALIDATION_MESSAGE_INVALID_CHAR.replace('${char}', () => found);
    };
}

const filePath: ImmediateValidator = (values, fieldName) =>
    isMissing(values[fieldName]) || isValidPath(String(values[fieldName])) ? null : VALIDATION_MESSAGE_INVALID_FILE_NAME;

/** A name that the user may give in a project; those of the system begin with "$". */
const identifierValidator: ImmediateValidator = (values, fieldName) => {
    const value = values[fieldName];
    return parseIdentifier(value) && !value.startsWith('$') ? null : VALIDATION_MESSAGE_INVALID_IDENTIFIER;
};

/** The checks that dialogs and property editors share. */
export const validators = {
    required,
    rangeInclusive,
    rangeExclusive,
    unique,
    integer,
    optionalInteger,
    number,
    unit,
    invalidCharacters,
    filePath,
    identifierValidator
};
