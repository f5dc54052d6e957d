import { clamp } from '../../../../base/common/numbers.ts';
import type { DrawnStyle } from '../../../../pages/common/device-drawing/drawn.ts';
import { drawHLine, drawText, drawVLine, fillRect, measureStr, setColor } from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';

/** Where the bar begins, and where it grows to. */
export type BarOrientation = 'left-right' | 'right-left' | 'top-bottom' | 'bottom-top';

interface BarGraphLook {
    /** Any other text means from the bottom to the top. */
    orientation?: string | undefined;
    /** Parts of the whole length, from 0 to 1. */
    value: number;
    /** Absent where there is no such line. */
    line1?: number | undefined;
    line2?: number | undefined;
    /** The value as it is written beside the bar, or in it; only where the bar lies. */
    text?: string | undefined;
    style: DrawnStyle;
    textStyle: DrawnStyle;
    line1Style: DrawnStyle;
    line2Style: DrawnStyle;
}

export function paintBarGraph(surface: Surface, look: BarGraphLook): void {
    const { width, height } = surface;
    const { orientation, style } = look;
    const isHorizontal = orientation === 'left-right' || orientation === 'right-left';
    const length = isHorizontal ? width : height;
    const toPixels = (part: number) => clamp(Math.round(length * part), 0, length);
    const bar = toPixels(look.value);

    const isForward = orientation === 'left-right' || orientation === 'top-bottom';
    const fillPart = (from: number, to: number) =>
        isHorizontal ? fillRect(surface, from, 0, to - 1, height - 1) : fillRect(surface, 0, from, width - 1, to - 1);
    const edge = isForward ? bar : length - bar;
    setColor(isForward ? style.color : style.backgroundColor);
    fillPart(0, edge);
    setColor(isForward ? style.backgroundColor : style.color);
    fillPart(edge, length);

    if (isHorizontal && look.text !== undefined) paintValue(surface, look, look.text, bar);
    for (const [part, lineStyle] of [[look.line1, look.line1Style], [look.line2, look.line2Style]] as const) {
        if (part === undefined) continue;
        const at = Math.min(toPixels(part), length - 1);
        setColor(lineStyle.color);
        if (isHorizontal) drawVLine(surface, isForward ? at : width - at, 0, height - 1);
        else drawHLine(surface, 0, isForward ? at : height - at, width - 1);
    }
}

/** Behind the end of the bar if there is room, else before it. */
function paintValue(surface: Surface, { style, textStyle }: BarGraphLook, text: string, bar: number): void {
    const { width, height } = surface;
    if (!textStyle.font) return;
    const textWidth = measureStr(text, textStyle.font, width) + style.padding.left;
    if (textWidth <= 0 || height <= 0) return;
    const isBehind = bar + textWidth <= width;
    const x = isBehind ? bar : bar - textWidth - style.padding.right;
    drawText(surface, text, x, 0, textWidth, height, textStyle, false, isBehind ? style.backgroundColor : style.color);
}
