import type { RectObject } from '../../../project/common/model/rect-object.ts';

/** The width of a text in pixels. */
export type MeasureText = (text: string, size: number) => number;

interface GaugeContent {
    width: number;
    height: number;
    margin: Pick<RectObject, 'top' | 'right' | 'bottom' | 'left'>;
    hasTitle: boolean;
    /** The ends of the dial. */
    range: readonly [number, number];
    /** What stands inside it. */
    reading: string;
}

export interface GaugeLayout {
    margin: { t: number; r: number; b: number; l: number };
    marks: { value: number; text: string }[];
    readingSize: number;
}

export const LABEL_SIZE = 12;
export const TITLE_SIZE = 15;
/** From the dial to its labels, and how high they are. */
const [LABEL_DISTANCE, LABEL_HEIGHT] = [9, 1.3 * LABEL_SIZE];
const TITLE_HEIGHT = 2 * TITLE_SIZE;
/** The library's own: how far the dial's hole reaches, and how much of that a text may fill. */
const FREE_SHARE = 0.75 * 0.9;

/** Makes the dial as large as its labels allow: all of them stand inside the widget, whatever margins it has. */
export function layOutGauge({ width, height, margin, hasTitle, range, reading }: GaugeContent, measure: MeasureText): GaugeLayout {
    const { top = 0, right = 0, bottom = 0, left = 0 } = margin;
    const marks = getMarks(range);
    const center = (left + width - right) / 2;
    const middle = (top + height - bottom) / 2;
    const room = Math.min(center, width - center);
    const above = middle - LABEL_DISTANCE - LABEL_HEIGHT - (hasTitle ? TITLE_HEIGHT : 0);
    const radii = marks.map(({ value, text }) => {
        const side = Math.abs(Math.cos((Math.PI * (value - range[0])) / (range[1] - range[0])));
        const length = measure(text, LABEL_SIZE);
        return side < 0.1 ? Infinity : (room - length) / side - LABEL_DISTANCE;
    });
    // The dial stands in the middle of its room: half of it is above, its foot half of it below.
    const radius = Math.max(Math.min(...radii, width / 2, height - top - bottom, 2 * above, 2 * (height - middle - LABEL_HEIGHT / 2)), 8);
    return {
        margin: { t: top, r: width - center - radius, b: bottom, l: center - radius },
        marks,
        readingSize: fitReading(reading, radius * FREE_SHARE, Math.max(Math.min(width, height) / 7, LABEL_SIZE), measure)
    };
}

/** The corners of a text that stands on the foot of the dial touch the circle inside it at most. */
function fitReading(text: string, radius: number, size: number, measure: MeasureText): number {
    return Math.min(size, (size * radius) / Math.hypot(measure(text, size) / 2, 1.2 * size));
}

/** Both ends, and round numbers between them where there is room. */
function getMarks([from, to]: readonly [number, number]): GaugeLayout['marks'] {
    const span = Math.abs(to - from);
    if (!(span > 0) || !Number.isFinite(span)) return [from, to].map(value => ({ value, text: writeMark(value) }));
    const magnitude = 10 ** Math.floor(Math.log10(span / 5));
    const step = magnitude * [1, 2, 5, 10].find(factor => span / (factor * magnitude) <= 5.001)!;
    const [low, high] = [Math.min(from, to), Math.max(from, to)];
    const between: number[] = [];
    for (let count = Math.ceil((low + step / 2) / step); count * step <= high - step / 2; count++) between.push(count * step);
    return [low, ...between, high].map(value => ({ value, text: writeMark(value) }));
}

/** Short enough for a dial: 0.2, 18.5, 20k. */
function writeMark(value: number): string {
    const [size, unit] = ([[1e9, 'G'], [1e6, 'M'], [1e4, 'k']] as const).find(([size]) => Math.abs(value) >= size) ?? [1, ''];
    return Number((value / (unit === 'k' ? 1e3 : size)).toPrecision(4)) + unit;
}
