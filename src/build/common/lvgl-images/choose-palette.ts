/*
 * A colour is a word with red in its highest byte, then green, blue and opacity. Distances between colours weigh red, green and blue as
 * the eye does.
 */

const SHIFTS = [24, 16, 8, 0] as const;
export const COLOR_WEIGHTS = [0.2126, 0.7152, 0.0722, 1] as const;

/** Colours that are near each other: a range of the list, and how far they lie apart. */
interface Group {
    from: number;
    to: number;
    means: number[];
    /** The sum of all squared distances from the mean. */
    spread: number;
    /** By which of the four they differ most. */
    widest: number;
}

/** At most so many colours that stand for all of these, which are put into another order. */
export function* choosePalette(colors: Uint32Array, count: number): Generator<void, number[]> {
    const groups = colors.length > 0 ? [measure(colors, 0, colors.length)] : [];
    while (groups.length > 0 && groups.length < count) {
        yield;
        const widest = groups.reduce((one, other) => (other.spread > one.spread ? other : one));
        if (widest.spread < 1e-6) break;
        const middle = divide(colors, widest);
        groups.splice(groups.indexOf(widest), 1, measure(colors, widest.from, middle), measure(colors, middle, widest.to));
    }
    return groups.map(({ means }) => SHIFTS.reduce<number>((color, shift, channel) => color + Math.round(means[channel]!) * 2 ** shift, 0));
}

function measure(colors: Uint32Array, from: number, to: number): Group {
    // In variables of their own, because this loop takes most of the time.
    let [r, g, b, a, rr, gg, bb, aa] = [0, 0, 0, 0, 0, 0, 0, 0];
    for (let at = from; at < to; at++) {
        const color = colors[at]!;
        const [red, green, blue, alpha] = [color >>> 24, (color >>> 16) & 0xff, (color >>> 8) & 0xff, color & 0xff];
        r += red;
        g += green;
        b += blue;
        a += alpha;
        rr += red * red;
        gg += green * green;
        bb += blue * blue;
        aa += alpha * alpha;
    }
    const count = to - from;
    const sums = [r, g, b, a];
    const spreads = [rr, gg, bb, aa].map((squares, channel) => COLOR_WEIGHTS[channel]! * Math.max(squares - sums[channel]! ** 2 / count, 0));
    return { from, to, means: sums.map(sum => sum / count), spread: spreads.reduce((all, one) => all + one), widest: spreads.indexOf(Math.max(...spreads)) };
}

/** Puts what lies above the mean behind the rest, and answers where it begins. */
function divide(colors: Uint32Array, { from, to, means, widest }: Group): number {
    const shift = SHIFTS[widest]!;
    const mean = means[widest]!;
    let middle = from;
    for (let at = from; at < to; at++) {
        const color = colors[at]!;
        if (((color >>> shift) & 0xff) > mean) continue;
        colors[at] = colors[middle]!;
        colors[middle++] = color;
    }
    return middle;
}
