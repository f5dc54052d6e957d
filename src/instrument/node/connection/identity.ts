/*
 * Who an instrument is, by its answer to "*IDN?". Of two answers it may be sure that the same one gave them, or that it didn't, or neither:
 * texts in a form of their own can differ each time.
 */

/** Maker, model, serial number, and the version of the firmware. */
export function hasStandardFields(text: string): boolean {
    return /^[^,]*[a-z][^,]*(,[^,]*){3}$/i.test(text);
}

/** Whether these surely come from the same instrument. The version may be new, and some add how long they are on. */
export function isSameInstrument(identification: string, text: string): boolean {
    const known = identification.split(',');
    const fields = text.split(',');
    return known.length >= 4 && fields.length >= 4 && [0, 1, 2].every(index => known[index]!.trim() === fields[index]!.trim());
}

/** Maker and model, and the serial number where the version of the firmware comes after it. Texts in a form of their own may differ each time. */
export function readName(identification: string): string[] | undefined {
    const fields = identification.split(',').map(field => field.trim());
    return fields.length >= 3 && /[a-z]/i.test(fields[0]!) ? fields.slice(0, Math.min(fields.length - 1, 3)) : undefined;
}

/** Whether these surely come from different instruments. */
export function isAnotherInstrument(known: string, text: string): boolean {
    const [name, other] = [readName(known), readName(text)];
    if (!name || !other) return name !== other;
    const [maker, ...rest] = name as [string, ...string[]];
    const [otherMaker, ...otherRest] = other as [string, ...string[]];
    // The rest of something else may stand before one of them, such as a prompt.
    return !(maker.endsWith(otherMaker) || otherMaker.endsWith(maker)) || rest.some((field, index) => field !== (otherRest[index] ?? field));
}
