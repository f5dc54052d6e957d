import { escapeCString as escape } from '../../../base/common/c-strings.ts';

const ESCAPES: { [letter: string]: string } = { n: '\n', r: '\r', t: '\t' };

/** Users type texts with the escapes of C: generated code holds them as they are, a preview shows what they stand for. */
export const unescapeCString = (text: string): string =>
    text.replace(/\\(?:([nrt])|u([0-9a-fA-F]{4}))/g, (_match, letter?: string, code?: string) =>
        letter ? ESCAPES[letter]! : String.fromCharCode(parseInt(code!, 16)));

/** The text as a literal of C. Escapes that the user has typed pass through. What begins with "??" can mean another character in C. */
export const escapeCString = (text: string): string => escape(text).replace(/\?\?(?=[=/'()!<>-])/g, '?\\?');
