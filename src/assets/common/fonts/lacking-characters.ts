/** So many are named. */
const MOST_NAMED = 10;

/** What to tell of characters that a font can't draw: the device says nothing. Nothing when it has them all. */
export function tellLackingCharacters(fontName: string, texts: readonly string[], hasCharacter: (code: number) => boolean): string | undefined {
    const lacking = [...new Set(texts.join(''))].filter(character => character >= ' ' && !hasCharacter(character.codePointAt(0)!));
    if (!lacking.length) return undefined;
    const named = lacking.slice(0, MOST_NAMED).map(character => `"${character}"`);
    return `The font "${fontName}" has no ${named.join(', ')}${lacking.length > MOST_NAMED ? ' and others' : ''}`;
}
