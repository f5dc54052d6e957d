/** Empties a sheet that lies over a canvas, and answers what draws on it in the canvas's pixels. */
export function prepareSheet(sheet: HTMLCanvasElement, { width, height }: { width: number; height: number }): CanvasRenderingContext2D {
    const ratio = devicePixelRatio;
    const [pixelWidth, pixelHeight] = [Math.round(width * ratio), Math.round(height * ratio)];
    if (sheet.width !== pixelWidth || sheet.height !== pixelHeight) [sheet.width, sheet.height] = [pixelWidth, pixelHeight];
    const drawing = sheet.getContext('2d')!;
    drawing.setTransform(1, 0, 0, 1, 0, 0);
    drawing.clearRect(0, 0, pixelWidth, pixelHeight);
    drawing.setTransform(ratio, 0, 0, ratio, 0, 0);
    return drawing;
}
