import type { RenderAlgorithm } from '../options/global-view-options.ts';
import type { PixelColumns } from './pixel-columns.ts';
import type { SamplesAtHand, ShownRange } from './shown-samples.ts';

/** A canvas on which lengths are the page's pixels, and where a value stands on it. */
export interface Painting {
    context: CanvasRenderingContext2D;
    width: number;
    height: number;
    /** Pixels of the screen in each of the page's. */
    ratio: number;
    color: string;
    /** From the top. */
    rowOf: (value: number) => number;
}

/** How a line ends at the right, for its label; with the largest value of each column where they are known. */
export type LineEnd = { x: number; y: number; tops?: Float64Array } | undefined;

const THIN_LINE = 0.4;
const MAX_DOT_RADIUS = 4;

/** Each column from its smallest to its largest sample, and on to the column before: so a single sample among thousands can be seen. */
export function paintMinMax(painting: Painting, { min, max }: PixelColumns): LineEnd {
    const { context, ratio, rowOf, height } = painting;
    const thinnest = Math.max(Math.round(ratio), 1);
    const limit = height * ratio + thinnest;
    let lastTop = NaN;
    let lastBottom = NaN;
    let end: LineEnd;
    for (let column = 0; column < min.length; column++) {
        const top = Math.round(rowOf(max[column]!) * ratio);
        const bottom = Math.max(Math.round(rowOf(min[column]!) * ratio), top + thinnest);
        if (Number.isNaN(top)) {
            lastTop = lastBottom = NaN;
            continue;
        }
        const from = Math.max(top > lastBottom ? lastBottom : top, -thinnest);
        const to = Math.min(bottom < lastTop ? lastTop : bottom, limit);
        const left = Math.round(column * ratio);
        if (to > from) context.fillRect(left, from, Math.round((column + 1) * ratio) - left, to - from);
        lastTop = top;
        lastBottom = bottom;
        end = { x: column, y: (top + bottom) / 2 / ratio };
    }
    return end;
}

/** A dot for each column, at its average. */
export function paintAverage({ context, ratio, rowOf }: Painting, { mean }: PixelColumns): LineEnd {
    let end: LineEnd;
    context.beginPath();
    for (let column = 0; column < mean.length; column++) {
        const y = rowOf(mean[column]!);
        if (!Number.isFinite(y)) continue;
        context.moveTo((column + 1) * ratio, y * ratio);
        context.arc(column * ratio, y * ratio, ratio, 0, 2 * Math.PI);
        end = { x: column, y };
    }
    context.fill();
    return end;
}

/** Fewer samples than pixels: a dot for each, and thin lines between them. */
export function paintDots(painting: Painting, { first, numbers }: SamplesAtHand, { from, samplesPerPixel }: ShownRange): LineEnd {
    const { context, ratio, rowOf, width, height } = painting;
    const radius = Math.max(1, Math.min(MAX_DOT_RADIUS, 0.75 / Math.sqrt(samplesPerPixel)));
    const dots = new Path2D();
    const lines = new Path2D();
    let end: LineEnd;
    let isConnected = false;
    const last = Math.min(Math.ceil(from + width * samplesPerPixel) + 1 - first, numbers.length - 1);
    for (let index = Math.max(Math.floor(from) - 1 - first, 0); index <= last; index++) {
        const x = Math.round((first + index - from) / samplesPerPixel);
        const y = Math.round(rowOf(numbers[index]!));
        if (Number.isNaN(y)) {
            isConnected = false;
            continue;
        }
        if (x >= 0 && x <= width && y >= 0 && y <= height) {
            dots.moveTo((x + radius) * ratio, y * ratio);
            dots.arc(x * ratio, y * ratio, radius * ratio, 0, 2 * Math.PI);
        }
        if (isConnected) lines.lineTo(x * ratio, y * ratio);
        else lines.moveTo(x * ratio, y * ratio);
        isConnected = true;
        if (x <= width) end = { x, y };
    }
    context.lineWidth = THIN_LINE * ratio;
    context.stroke(lines);
    // The lines end at the plot's edge, the dots there are whole.
    context.restore();
    context.fill(dots);
    context.save();
    return end;
}

/** Points that have none beside them also get a dot. */
const LONELY_DISTANCE = 3;
const DOT_RADIUS = 1.5;

/** A thin line through the largest value of each column, for logarithmic axes. */
export function paintTops({ context, ratio, rowOf }: Painting, tops: Float64Array): void {
    const points = [...tops].flatMap((value, x) => (Number.isFinite(value) ? [{ x, y: Math.round(rowOf(value)) }] : []));
    context.lineWidth = ratio;
    context.beginPath();
    for (const { x, y } of points) context.lineTo(x * ratio, y * ratio);
    context.stroke();
    context.beginPath();
    points.forEach(({ x, y }, index) => {
        const isLonely = (neighbour: { x: number } | undefined) => !neighbour || Math.abs(neighbour.x - x) > LONELY_DISTANCE;
        if (!isLonely(points[index - 1]) || !isLonely(points[index + 1])) return;
        context.moveTo((x + DOT_RADIUS) * ratio, y * ratio);
        context.arc(x * ratio, y * ratio, DOT_RADIUS * ratio, 0, 2 * Math.PI);
    });
    context.fill();
}

export const paintColumns = (algorithm: RenderAlgorithm) => (algorithm === 'avg' ? paintAverage : paintMinMax);
