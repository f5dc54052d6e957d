/** Each part that can be left out doubles the ways to look for the others; no instrument has so many in one command. */
const MOST_OPTIONAL_PARTS = 16;
const NOTHING = /(?!)/;

/**
 * An expression that accepts every way to write a command, by its syntax: "SOURce[<n>]:VOLTage[:LEVel]?" is also
 * "SOUR2:VOLT?". The groups of a match are the numeric suffixes, in order. Test it with `normalizeHeader`.
 * Syntaxes come from extensions: one whose brackets don't pair, or that would take for ever, fits nothing.
 */
export function compileHeader(syntax: string): RegExp {
    if ((syntax.match(/\[<n>\]|<n>|\[/g) ?? []).length > MOST_OPTIONAL_PARTS) return NOTHING;
    const source = withColon(syntax)
        .replace(/\[<n>\]|<n>/g, '\0')
        .replace(/[^\w:[\]\0]/g, '\\$&')
        .replaceAll('[', '(?:')
        .replaceAll(']', ')?')
        .replaceAll('\0', '(\\d*)')
        .replace(/([A-Z]+)([a-z]+)/g, (_, short: string, rest: string) => `${short}(?:${rest.toUpperCase()})?`);
    try {
        return new RegExp(`^${source}$`, 'i');
    } catch {
        return NOTHING;
    }
}

/** The short form of the last mnemonic that can't be left out: whatever way a command is written, it is there. */
export function neededMnemonic(syntax: string): string {
    let needed = syntax;
    for (let length = 0; needed.length !== length; ) {
        length = needed.length;
        needed = needed.replace(/\[[^[\]]*\]/g, ' ');
    }
    return needed.match(/[A-Z]+/g)?.at(-1) ?? '';
}

/** A typed header in the form that compiled syntaxes accept. */
export function normalizeHeader(header: string): string {
    return withColon(header);
}

/** Every mnemonic stands with its colon, the first one too; common commands have none. */
function withColon(header: string): string {
    if (/^(?:\*|:|\[:)/.test(header)) return header;
    return header.startsWith('[') ? `[:${header.slice(1)}` : `:${header}`;
}
