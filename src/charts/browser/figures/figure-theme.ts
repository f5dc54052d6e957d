import type { Figure } from './plotly.ts';
import type { Size } from '../../../ui/browser/popover/place.ts';
import { isDarkTheme } from '../../../ui/browser/theme/theme.ts';
import { textWidth } from '../axes/text-width.ts';

/** The look of the page around a figure, as the plotting library takes colours. */
export interface FigureColors {
    text: string;
    muted: string;
    grid: string;
    zero: string;
    track: string;
    ground: string;
    raised: string;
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
        raised: read('--bg-raised'),
        font: style.getPropertyValue('--font'),
        series: [1, 2, 3, 4].map(number => read(`--series-${number}`)),
        fill: style.getPropertyValue('--fill').trim() && read('--fill')
    };
}

/** How high the margin above a plot is that has a title or a legend, and how wide margins are otherwise; labels of axes take what they need. */
const [TITLE_MARGIN, MARGIN] = [40, 12];

const hasLegend = ({ data, layout }: Figure): boolean =>
    layout['showlegend'] ?? (data.some(({ showlegend }) => showlegend) || data.filter(({ showlegend }) => showlegend !== false).length > 1);

const getTitle = ({ layout: { title } }: Figure): string => (typeof title === 'object' ? title?.text : title) ?? '';

/** The line beside each name, and what is between two of them. */
const LEGEND_SYMBOL = 50;
const TITLE_LEFT = 20;

/** The tools of the library, as it draws them. */
const TOOLS = { width: 192, height: 24 };

/** Where the library's tools stand, in the element of the figure. */
export interface ToolsPlace {
    left: number;
    top: number;
}

/** Beside title and legend or, where there is no room, on the oldest values: the newest are those that are read. */
function placeTools(figure: Figure, margin: number, width: number, font: string): ToolsPlace {
    const title = getTitle(figure);
    const left = title ? TITLE_LEFT + textWidth(title, `600 15px ${font}`) + MARGIN : (figure.layout['margin']?.l ?? 0);
    const names = hasLegend(figure) ? figure.data.map(({ name }) => textWidth(String(name ?? ''), `13px ${font}`) + LEGEND_SYMBOL) : [];
    const right = width - names.reduce((sum, each) => sum + each, 0);
    const hasRoom = margin >= TOOLS.height && right - left >= TOOLS.width;
    if (!hasRoom) return { left: figure.layout['margin']?.l ?? 0, top: margin };
    return { left: names.length ? left : width - TOOLS.width, top: (margin - TOOLS.height) / 2 };
}

/** What a figure leaves open looks like the rest of the page. Title and legend stand in the middle of the margin above the plot. */
export function makeFigureTemplate(
    { text, muted, grid, zero, font, series, raised }: FigureColors,
    figure: Figure,
    { width, height }: Size
): { layout: Figure['layout']; tools: ToolsPlace } {
    const { margin = {} } = figure.layout;
    const isHeaded = hasLegend(figure) || getTitle(figure) !== '';
    const top: number = margin.t ?? (isHeaded ? TITLE_MARGIN : MARGIN);
    const titleLine = { y: 1 - top / 2 / height, yref: 'container', yanchor: 'middle' };
    const axis = { ticklabelstandoff: 4, gridcolor: grid, zerolinecolor: zero, linecolor: zero, tickfont: { size: 12, color: muted } };
    return {
        tools: placeTools(figure, top, width, font),
        layout: {
            margin: { t: top, r: MARGIN, b: MARGIN, l: MARGIN },
            font: { family: font, color: text, size: 13 },
            title: { font: { size: 15, weight: 600 }, x: 0, xref: 'container', xanchor: 'left', ...titleLine, pad: { l: TITLE_LEFT } },
            legend: { orientation: 'h', x: 1, xanchor: 'right', ...titleLine, bgcolor: 'rgba(0,0,0,0)' },
            paper_bgcolor: 'rgba(0,0,0,0)',
            plot_bgcolor: 'rgba(0,0,0,0)',
            colorway: series,
            modebar: { bgcolor: raised, color: muted, activecolor: text },
            xaxis: { ...axis, automargin: margin.b === undefined },
            yaxis: { ...axis, automargin: margin.l === undefined }
        }
    };
}
