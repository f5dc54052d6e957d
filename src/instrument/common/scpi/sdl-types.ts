/*
 * Turns the types of parameters and answers into SDL: a semantic type name, or an XML element that
 * differs between the two directions. Lookups go through one table with a shared fallback for
 * absent or unknown types. Enumerations bypass the table's elements, since theirs must carry the
 * escaped name of the enumeration.
 */
import type { CommandParameter, CommandResponse, CommandTypeEntry } from './command-definition.ts';

const UNKNOWN = ['Unknown', '<UnknownType />', '<UnknownType />'] as const;

/** By type: its semantic type, and its element as a parameter and as an answer. */
const SDL_TYPES: Record<string, readonly [semantic: string, parameter: string, response: string]> = {
    any: ['Unknown', '<Any />', '<Any />'],
    nr1: ['Integer', '<NonDecimalNumeric />', '<NR1Numeric />'],
    nr2: ['Real', '<DecimalNumeric />', '<NR2Numeric />'],
    nr3: ['Real', '<DecimalNumeric />', '<NR3Numeric />'],
    boolean: ['Boolean', '<NonDecimalNumeric />', '<NR1Numeric />'],
    'quoted-string': ['String', '<String />', '<String />'],
    'arbitrary-ascii': ['String', '<UnknownType />', '<ArbitraryAscii />'],
    'list-of-quoted-string': ['ArrayOfString', '<UnknownType />', '<ListOfQuotedString />'],
    'data-block': ['Block', '<DataBlock />', '<DataBlock />'],
    'non-standard-data-block': ['NonStandardBlock', '<UnknownType />', '<NonStandardDataBlock />'],
    discrete: ['String', '', ''],
    'channel-list': ['String', '<Expression><ChannelList/></Expression>', '<UnknownType />']
};

/**
 * Only the table's own keys count; a type named "constructor" would otherwise find an inherited
 * member instead of the fallback.
 */
const formsOf = (type: string | undefined) =>
    type !== undefined && Object.hasOwn(SDL_TYPES, type) ? SDL_TYPES[type] : UNKNOWN;

const enumReference = ({ enumeration }: CommandTypeEntry) =>
    `<Character><EnumRef name="${quoteAttr(enumeration)}" /></Character>`;

export function getSdlSemanticType(type: string | undefined): string {
    return formsOf(type)[0];
}

/**
 * The first accepted type decides, even when several are listed; an empty list gives "Unknown".
 */
export function getSdlSemanticTypeForParameter(parameter: CommandParameter): string {
    return getSdlSemanticType(parameter.type[0]?.type);
}

export function getSdlSemanticTypeForResponse(response: CommandResponse): string {
    return getSdlSemanticType(response.type[0]?.type);
}

/**
 * "discrete" has to be caught before the lookup, because its elements in the table are empty.
 */
export function getSdlParameterType(entry: CommandTypeEntry): string {
    return entry.type === 'discrete' ? enumReference(entry) : formsOf(entry.type)[1];
}

export function getSdlResponseType(entry: CommandTypeEntry): string {
    return entry.type === 'discrete' ? enumReference(entry) : formsOf(entry.type)[2];
}

/** Escapes a text for an XML attribute or element. */
export function quoteAttr(text: string | undefined): string {
    // The ampersand goes first, or the "&" of "&lt;" would be escaped again. A CR LF pair counts
    // as one line end and gives one reference.
    return (text ?? '')
        .replaceAll('&', '&amp;')
        .replaceAll("'", '&apos;')
        .replaceAll('"', '&quot;')
        .replaceAll('<', '&lt;')
        .replaceAll('>', '&gt;')
        .replace(/\r\n|\r|\n/g, '&#13;');
}
