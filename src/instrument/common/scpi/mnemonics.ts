/** What is typed for a syntax when nothing optional is: SOURce[<n>]:VOLTage[:LEVel] gives SOURce1:VOLTage. */
export function makeItShort(syntax: { name: string }): string {
    return syntax.name
        .replaceAll('[<n>]', '1')
        .replaceAll('<n>', '')
        .replace(/\[.*?\]/g, '')
        .replace(/^:/, '');
}

/** The syntax's name when the typed text fits it: each of its parts occurs in the name, in order and in its own mnemonic. */
export function matchCommand(syntax: { name: string } | undefined, text: string): string | undefined {
    if (!syntax) return undefined;
    const name = syntax.name.toLowerCase();
    const parts = text.toLowerCase().split(':');
    let position = 0;
    for (const [index, part] of parts.entries()) {
        const found = name.indexOf(part, position);
        if (found < 0) return undefined;
        position = found + 1;
        if (index === parts.length - 1) break;
        const colon = name.indexOf(':', position);
        if (colon < 0) return undefined;
        position = colon + 1;
    }
    return syntax.name;
}

/** Whether a typed value means this mnemonic: MAXimum can be typed as max, maxi or maximum, but not as ma. */
export function compareMnemonic(mnemonic: string, typed: string): boolean {
    if (typed.length > mnemonic.length) return false;
    if (mnemonic.slice(0, typed.length).toLowerCase() !== typed.toLowerCase()) return false;
    const next = mnemonic[typed.length];
    return next === undefined || next !== next.toUpperCase();
}
