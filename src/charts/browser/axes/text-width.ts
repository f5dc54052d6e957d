let context: CanvasRenderingContext2D | undefined;
let labelFont: string | undefined;

/** In pixels; the font as style sheets have it. */
export function textWidth(text: string, font: string): number {
    context ??= document.createElement('canvas').getContext('2d')!;
    context.font = font;
    return context.measureText(text).width;
}

/** The same of a text as axes are labelled. */
export function labelWidth(text: string): number {
    labelFont ??= `11px ${getComputedStyle(document.documentElement).getPropertyValue('--font')}`;
    return textWidth(text, labelFont);
}
