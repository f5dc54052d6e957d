/** What is shown beyond a limit that is left open, of the range of the values. */
const MARGIN = 0.1;

/** Both limits of an axis as they are given; one that isn't lies a little beyond the values. */
export function findRange(values: { min: number; max: number }, { minValue, maxValue }: { minValue?: number; maxValue?: number }): { minValue: number; maxValue: number } {
    // There may be none.
    if (!(values.min <= values.max)) return { minValue: minValue ?? 0, maxValue: maxValue ?? 1 };
    const [min, max] = [minValue ?? values.min, maxValue ?? values.max];
    const margin = MARGIN * (max - min);
    return { minValue: minValue ?? min - margin, maxValue: maxValue ?? max + margin };
}

/** So near to zero, numbers lose their digits: what differs by less can't be divided any more. */
const NOTHING = Number.MIN_VALUE / Number.EPSILON;

/** Equal values have no range: their line would lie on the edge, beside a single number. */
export function aroundValues(min: number, max: number): readonly [number, number] {
    const size = Math.abs(min);
    const room = Math.abs(max - min) < NOTHING ? MARGIN * (size < NOTHING ? 1 : size) : 0;
    return [min - room, max + room];
}
