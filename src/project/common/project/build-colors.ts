interface BuildColor {
    id?: number;
}

/** Colours with an id stand at that index; the others fill the gaps in their order, and the first one what is left. */
export function buildColors<T extends BuildColor>(colors: readonly T[]): T[] {
    const placed: (T | undefined)[] = [];
    const hasId = ({ id }: T) => id !== undefined && id !== null;
    for (const color of colors) if (hasId(color)) placed[color.id!] = color;
    for (const color of colors) {
        if (hasId(color)) continue;
        const gap = placed.findIndex(slot => slot === undefined);
        placed[gap < 0 ? placed.length : gap] = color;
    }
    const first = placed.find(color => color !== undefined)!;
    return Array.from(placed, color => color ?? first);
}
