/*
 * Draws the tick marks just outside one edge of a chart, and numbers at the major ones if asked.
 * The axis picks the edge and the direction, and one loop then serves all four sides: it finds the
 * place along the edge, draws the mark outwards and writes the number beyond its end.
 */
import { Part } from '../constants/codes.ts';
import { drawLine } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { LvObject } from '../objects/object.ts';
import { sizeOfText, write } from '../objects/write.ts';
import { lineLookOf } from './line.ts';

export const ChartAxis = { primaryY: 0, secondaryY: 1, primaryX: 2, secondaryX: 4 } as const;

/** LVGL keeps the number in 15 bits. */
export const MOST_TICKS = 0x7fff;

export interface ChartTicks {
    majorLength: number;
    minorLength: number;
    majorCount: number;
    /** Ticks from one major one to the next. */
    minorCount: number;
    hasLabels: boolean;
    /** The room beside the chart that they may use. */
    size: number;
}

/** Draws the ticks and numbers that version 8 puts beside a chart. Without a range the major ticks are counted. */
export function drawChartTicks(surface: Surface, chart: LvObject, range: { min: number; max: number } | undefined, axis: number, ticks: ChartTicks): void {
    const { area, contentArea: content } = chart;
    // Counts the steps, not the marks: 5 major ticks with 4 steps between them give 16 steps and
    // 17 marks, with major ones at 0, 4, 8, 12 and 16.
    const count = Math.min((ticks.majorCount - 1) * ticks.minorCount, MOST_TICKS);
    // Also keeps a minorCount of 0 or a single major tick from dividing by zero below.
    if (count <= 0) return;
    const look = lineLookOf(chart, Part.ticks);
    const isVertical = axis === ChartAxis.primaryY || axis === ChartAxis.secondaryY;
    const isBefore = axis === ChartAxis.primaryY || axis === ChartAxis.secondaryX;
    // Less the line's width, so that the last mark stays within the content.
    const room = (isVertical ? chart.contentHeight : chart.contentWidth) - look.width;
    const start = isVertical ? content.y1 : content.x1;
    const edge = isVertical ? (isBefore ? area.x1 - 1 : area.x2 + 1) : isBefore ? area.y1 - 1 : area.y2 + 1;
    const pad = chart.style(isVertical ? (isBefore ? 'pad_left' : 'pad_right') : isBefore ? 'pad_top' : 'pad_bottom', Part.ticks);
    for (let i = 0; i <= count; i++) {
        const isMajor = i % ticks.minorCount === 0;
        const along = start + Math.trunc((room * i) / count);
        const end = edge + (isMajor ? ticks.majorLength : ticks.minorLength) * (isBefore ? -1 : 1);
        if (isVertical) drawLine(surface, { x: edge, y: along }, { x: end, y: along }, look);
        else drawLine(surface, { x: along, y: edge }, { x: along, y: end }, look);
        if (!isMajor || !ticks.hasLabels) continue;

        // Pixels count downwards but values upwards. With a range of 0 to 100 and 16 steps, the
        // mark at i = 4 is order 12 and reads 75.
        const order = isVertical ? count - i : i;
        const text = String(range ? range.min + Math.trunc((order * (range.max - range.min)) / count) : order / ticks.minorCount);
        const { width, height } = sizeOfText(chart, Part.ticks, text);
        // Text grows right and down from its corner, so before the chart it must also step back by
        // its own size.
        const beside = isBefore ? end - pad - (isVertical ? width : height) : end + pad;
        const x = isVertical ? beside : along - (width >> 1);
        const y = isVertical ? along - (height >> 1) : beside;
        write(surface, chart, Part.ticks, { x1: x, y1: y, x2: x + width, y2: y + height }, text);
    }
}
