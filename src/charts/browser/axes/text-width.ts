let context: CanvasRenderingContext2D | undefined;

/** In pixels, of a text as axes are labelled. */
export function labelWidth(text: string): number {
    if (!context) {
        context = document.createElement('canvas').getContext('2d')!;
        context.font = `11px ${getComputedStyle(document.documentElement).getPropertyValue('--font')}`;
    }
    return context.measureText(text).width;
}
