import { filterInteger, filterNumber } from '../../../base/common/number-filters.ts';
import { VALIDATION_MESSAGE_REQUIRED } from '../../../base/common/validators.ts';
import { quoteText } from '../../../instrument/common/scpi/command-line.ts';
import type { CommandEnum, CommandParameter, CommandTypeEntry } from '../../../instrument/common/scpi/command-definition.ts';
import { compareMnemonic } from '../../../instrument/common/scpi/mnemonics.ts';

export type ParameterValues = ReadonlyMap<string, string>;

/** What stands after the header of a command, or what is wrong with the values, by parameter. */
export type ParametersText = { text: string; errors?: undefined } | { text?: undefined; errors: Map<string, string[]> };

const isBoolean = (value: string): boolean => [0, 1].includes(filterNumber(value));

/** Checks what the user has entered for a command, and joins it. */
export function makeParametersText(parameters: readonly CommandParameter[], values: ParameterValues, enums: readonly CommandEnum[]): ParametersText {
    const entered = parameters.map(({ name }) => values.get(name)?.trim() ?? '');
    const lastEntered = entered.findLastIndex(value => value !== '');
    const errors = new Map<string, string[]>();
    const texts: string[] = [];
    parameters.forEach((parameter, index) => {
        const value = entered[index]!;
        if (value === '') {
            // Only at the end something can be left out.
            if (!parameter.isOptional || index < lastEntered) errors.set(parameter.name, [VALIDATION_MESSAGE_REQUIRED]);
            return;
        }
        const { text, expected } = readValue(parameter.type, value, enums);
        if (text === undefined) errors.set(parameter.name, [`Expected ${joinWords(expected)} value`]);
        else texts.push(text);
    });
    if (errors.size) return { errors };
    return { text: texts.length ? ` ${texts.join(', ')}` : '' };
}

/** The value as it is sent, or the types that would be accepted. */
function readValue(types: readonly CommandTypeEntry[], value: string, enums: readonly CommandEnum[]): { text?: string; expected: string[] } {
    const expected: string[] = [];
    for (const type of types) {
        const missed = checkType(type, value, enums);
        if (missed === true) return { text: value, expected };
        if (missed) expected.push(missed);
    }
    if (types.some(({ type }) => type === 'quoted-string')) return { text: quote(value), expected };
    return expected.length ? { expected } : { text: value, expected };
}

/** True when the type accepts the value, else its name; nothing for a type that doesn't say. */
function checkType({ type, enumeration }: CommandTypeEntry, value: string, enums: readonly CommandEnum[]): true | string | undefined {
    switch (type) {
        case 'nr1':
            return !Number.isNaN(filterInteger(value)) || 'nr1';
        case 'nr2':
        case 'nr3':
            return !Number.isNaN(filterNumber(value)) || 'nr2';
        case 'boolean':
            return isBoolean(value) || 'Boolean';
        case 'discrete':
            return getMembers(enumeration, enums).some(name => compareMnemonic(name, value)) || `Discrete<${enumeration}>`;
        case 'channel-list':
            return true;
        default:
            return undefined;
    }
}

export const getMembers = (enumeration: string | undefined, enums: readonly CommandEnum[]): string[] =>
    enums.find(({ name }) => name === enumeration)?.members.map(({ name }) => name) ?? [];

/** A text that is quoted already stays so; SCPI doubles the quotes inside. */
const quote = (value: string): string => (/^(["']).*\1$/.test(value) ? value : quoteText(value));

const joinWords = (words: readonly string[]): string =>
    words.length > 1 ? `${words.slice(0, -1).join(', ')} or ${words.at(-1)}` : (words[0] ?? '');
