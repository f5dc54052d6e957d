import { clamp } from '../../../base/common/numbers.ts';
import type { AxisController } from '../axes/axis-controller.ts';
import type { RenderAlgorithm } from '../options/global-view-options.ts';
import type { ChartWaveform } from '../stack/line-controller.ts';
import { chartGround } from './chart-ground.ts';
import { LocalSamples } from './local-samples.ts';
import { toPixelColumns } from './pixel-columns.ts';
import type { WaveformLineController } from './waveform-line-controller.tsx';
import { type LineEnd, type Painting, paintColumns, paintDots, paintTops } from './waveform-painter.ts';

export interface WaveformDrawingJob {
    line: WaveformLineController;
    color: string;
    algorithm: RenderAlgorithm;
    label: string | undefined;
}

/** The canvas reaches so far beyond the plot, for dots at its edge. */
const EDGE = 5;
const LABEL_SIZE = 12;
const LABEL_MARGIN = 4;

/** Draws a line on its canvas, which covers the plot. */
export function drawWaveform(canvas: HTMLCanvasElement, job: WaveformDrawingJob): void {
    const { line, label, algorithm } = job;
    const painting = prepare(canvas, job);
    const waveform = line.getWaveformModel();
    if (!painting || !waveform?.length) return;
    const { context, width, height, ratio } = painting;
    context.save();
    context.beginPath();
    // The lowest value stands just below the plot.
    context.rect(0, 0, width * ratio, height * ratio + Math.max(Math.round(ratio), 1));
    context.clip();
    const end = line.xAxisController.logarithmic ? drawLogarithmic(painting, waveform, line.xAxisController) : drawLinear(painting, line, algorithm);
    context.restore();
    if (label && end) drawLabel(painting, label, end);
}

/** The empty canvas in the size of the plot; nothing while it has none. */
function prepare(canvas: HTMLCanvasElement, { line, color }: WaveformDrawingJob): Painting | undefined {
    const { xAxisController: xAxis, yAxisController: yAxis } = line;
    const [width, height] = [Math.floor(xAxis.distancePx), Math.floor(yAxis.distancePx)];
    const context = canvas.getContext('2d');
    if (!context || width <= 1) return undefined;
    const ratio = devicePixelRatio;
    // A new size also clears the canvas, but takes its time.
    const edge = Math.round(EDGE * ratio);
    const size = [Math.round(width * ratio) + 2 * edge, Math.round(height * ratio) + 2 * edge] as const;
    if (canvas.width !== size[0] || canvas.height !== size[1]) {
        [canvas.width, canvas.height] = size;
        const inset = `${-edge / ratio}px`;
        Object.assign(canvas.style, { left: inset, top: inset, width: `${size[0] / ratio}px`, height: `${size[1] / ratio}px` });
        context.translate(edge, edge);
    } else context.clearRect(-edge, -edge, ...size);
    context.fillStyle = context.strokeStyle = color;
    const { from, scale } = yAxis;
    const rowOf = yAxis.logarithmic ? (value: number) => height - yAxis.valueToPx(value) : (value: number) => height - (value - from) * scale;
    return { context, width, height, ratio, color, rowOf };
}

function drawLinear(painting: Painting, line: WaveformLineController, algorithm: RenderAlgorithm): LineEnd {
    const range = line.shownRange;
    if (algorithm === 'gradually' && range.samplesPerPixel >= 1) {
        const { from: lowest, scale } = line.yAxisController;
        line.dotsPicture?.paint(painting, { from: range.from, samplesPerPixel: range.samplesPerPixel, width: range.pixels, height: painting.height, lowest, pixelsPerValue: scale });
        return undefined;
    }
    const shown = line.readShown(range);
    if (range.samplesPerPixel < 1 && 'exact' in shown) return paintDots(painting, shown.exact, range);
    const columns = toPixelColumns(shown, range);
    const end = paintColumns(algorithm)(painting, columns);
    return end && { ...end, tops: columns.max };
}

/** A logarithmic axis belongs to a spectrum, which is here. */
function drawLogarithmic(painting: Painting, { source, samplingRate, length }: ChartWaveform, xAxis: AxisController): undefined {
    if (!(source instanceof LocalSamples)) return;
    /** The first sample that lies to the right. */
    const indexAfter = (px: number) => clamp(Math.floor(xAxis.pxToValue(px) * samplingRate) + 1, 0, length);
    let next = indexAfter(-0.5);
    const tops = new Float64Array(painting.width + 1).map((_, column) => {
        const first = next;
        next = indexAfter(column + 0.5);
        return first < next ? source.pyramid.summarize(first, next).max : NaN;
    });
    paintTops(painting, tops);
}

/** Above the end of the line, as far as the canvas reaches, and readable also on a thick line. */
function drawLabel({ context, ratio, width, height, color, rowOf }: Painting, label: string, { x, y, tops }: NonNullable<LineEnd>): void {
    context.font = `${LABEL_SIZE * ratio}px ${getComputedStyle(document.documentElement).getPropertyValue('--font')}`;
    context.textBaseline = 'top';
    const labelWidth = Math.ceil(context.measureText(label).width / ratio) + 2 * LABEL_MARGIN;
    const labelHeight = LABEL_SIZE + 2 * LABEL_MARGIN;
    const left = clamp(Math.round(x - labelWidth), 0, Math.max(width - labelWidth, 0));
    const highest = tops?.subarray(left, left + labelWidth).reduce((row, value) => (rowOf(value) < row ? rowOf(value) : row), y) ?? y;
    const top = clamp(Math.floor(highest - labelHeight), 0, Math.max(height - labelHeight, 0));
    const place = [(left + LABEL_MARGIN) * ratio, (top + LABEL_MARGIN) * ratio] as const;
    context.save();
    // Where there is no room above them, the values go on between the letters.
    context.strokeStyle = chartGround();
    context.lineWidth = 3 * ratio;
    context.lineJoin = 'round';
    context.strokeText(label, ...place);
    context.fillStyle = color;
    context.fillText(label, ...place);
    context.restore();
}
