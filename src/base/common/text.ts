type MaybeText = string | null | undefined;

/** The trimmed text with its first character in upper case. */
export function capitalize(text: MaybeText): string {
    const trimmed = (text ?? '').trim();
    return trimmed.charAt(0).toUpperCase() + trimmed.slice(1);
}

/** A label made from an identifier or a file name: "displayName" gives "Display name", "file-name.txt" gives "File name". */
export function humanize(text: MaybeText): string {
    const trimmed = (text ?? '').trim();
    return capitalize(splitWords(trimmed.replace(extname(trimmed), '')).replace(/[^A-Za-z0-9]+/g, ' '));
}

/** Lower snake case: "HTMLParser" gives "html_parser". A text without lower-case letters stays as it is. */
export function underscore(text: MaybeText): string {
    const trimmed = (text ?? '').trim();
    if (trimmed === trimmed.toUpperCase()) return trimmed;
    // A run of capitals is one word, but for its last letter when that begins the next word.
    return splitWords(trimmed.replace(/(?<=[A-Z])[A-Z](?=[A-Z0-9 ._]|$)/g, letter => letter.toLowerCase()));
}

/** Every word with its first character in upper case and the others in lower case: "hello my_var" gives "Hello My_var". */
export function pascalCase(text: MaybeText): string {
    return (text ?? '').replace(/\w+/g, word => word.charAt(0).toUpperCase() + word.slice(1).toLowerCase());
}

/** Joins words separated by "-", "_" or white space: "foo-bar_baz qux" gives "fooBarBazQux". */
export function camelize(text: MaybeText): string {
    return (text ?? '').trim().replace(/[-_\s]+(.)?/g, (_, next: string | undefined) => next?.toUpperCase() ?? '');
}

/** A text as it stands inside an element of HTML. */
export const escapeMarkup = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

/** The text from its last "." on, with the "."; empty when there is none. */
export function extname(text: MaybeText): string {
    return /\.[^.]*$/.exec(text ?? '')?.[0] ?? '';
}

/** The order of every alphabetical list: without regard to letter case, a missing text like an empty one. */
export function stringCompare(a: MaybeText, b: MaybeText): -1 | 0 | 1 {
    const first = (a ?? '').toLocaleLowerCase();
    const second = (b ?? '').toLocaleLowerCase();
    return first < second ? -1 : first > second ? 1 : 0;
}

/** The trimmed text up to its first space. */
export function firstWord(text: MaybeText): string {
    return (text ?? '').trim().split(' ', 1)[0]!;
}

/** The text with "\\n", "\\u00B0" and the like as the characters that they name. What can't be the inside of a JSON string stays as it is. */
export function decodeEscapes(text: string): string {
    if (!text.includes('\\')) return text;
    try {
        return JSON.parse(`"${text}"`) as string;
    } catch {
        return text;
    }
}

function splitWords(text: string): string {
    return text
        .replace(/([a-z0-9])([A-Z]+)/g, '$1_$2')
        .replace(/[-\s]+/g, '_')
        .toLowerCase();
}
