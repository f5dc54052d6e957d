import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';

/** The look of the page around a figure, as the plotting library takes colours. */
export interface FigureColors {
    text: string;
    muted: string;
    grid: string;
    zero: string;
    track: string;
    ground: string;
    font: string;
    series: string[];
    /** The colour that a style gives to what shows a value. */
    fill: string | undefined;
}

let pixel: CanvasRenderingContext2D | undefined;

/** Whatever form a colour of a style sheet has: red, green and blue, and how much of them is seen. */
function toRgba(color: string): string {
    pixel ??= new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true }) as unknown as CanvasRenderingContext2D;
    pixel.clearRect(0, 0, 1, 1);
    pixel.fillStyle = color;
    pixel.fillRect(0, 0, 1, 1);
    const [red, green, blue, alpha] = pixel.getImageData(0, 0, 1, 1).data;
    return `rgba(${red},${green},${blue},${(alpha! / 255).toFixed(3)})`;
}

/** To be called while drawing: whoever does so follows the theme. */
export function readFigureColors(element: Element): FigureColors {
    isDarkTheme();
    const style = getComputedStyle(element);
    const read = (name: string) => toRgba(style.getPropertyValue(name).trim());
    return {
        text: read('--text'),
        muted: read('--text-muted'),
        grid: read('--grid'),
        zero: read('--border-strong'),
        track: read('--track'),
        ground: read('--bg'),
        font: style.getPropertyValue('--font'),
        series: [1, 2, 3, 4].map(number => read(`--series-${number}`)),
        fill: style.getPropertyValue('--fill').trim() && read('--fill')
    };
}

/** How high the margin above a plot is where its figure doesn't say. */
const TOP_MARGIN = 100;

/** What a figure leaves open looks like the rest of the page. Title and legend stand in the middle of the margin above the plot. */
export function makeFigureTemplate({ text, muted, grid, zero, font, series }: FigureColors, height: number, topMargin: number = TOP_MARGIN): object {
    const titleLine = { y: 1 - topMargin / 2 / height, yref: 'container', yanchor: 'middle' };
    const axis = { ticklabelstandoff: 4, gridcolor: grid, zerolinecolor: zero, linecolor: zero, tickfont: { size: 12, color: muted } };
    return {
        layout: {
            font: { family: font, color: text, size: 13 },
            title: { font: { size: 15, weight: 600 }, x: 0, xref: 'container', xanchor: 'left', ...titleLine, pad: { l: 20 } },
            legend: { orientation: 'h', x: 1, xanchor: 'right', ...titleLine, bgcolor: 'rgba(0,0,0,0)' },
            paper_bgcolor: 'rgba(0,0,0,0)',
            plot_bgcolor: 'rgba(0,0,0,0)',
            colorway: series,
            modebar: { bgcolor: 'rgba(0,0,0,0)', color: muted, activecolor: text },
            xaxis: axis,
            yaxis: axis
        }
    };
}
