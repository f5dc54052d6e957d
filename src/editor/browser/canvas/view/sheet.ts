import { type Rect, rectContains, rectExpand, rectIntersection } from '../../../../base/common/geometry.ts';

/** How far what is drawn can go, in pixels, before the sheet has to follow: that makes the browser lay out and layer the page again. */
const MARGIN = 100;
/** Of how much smaller a sheet would do before it is changed for that. */
const MOST_SPARE = 4;
/** Its corners stand at multiples of this. At usual scales of a screen those are whole pixels, and the sheet is sharp. */
const GRID = 20;

const places = new WeakMap<HTMLCanvasElement, Rect>();

/**
 * Empties a sheet that lies over a canvas, and answers what draws on it in the canvas's pixels. The sheet is hardly larger than the area in
 * which something will be drawn: at each picture the browser puts all of it together with all that is below, which takes long on a large
 * screen without a graphics processor.
 */
export function prepareSheet(sheet: HTMLCanvasElement, canvas: { width: number; height: number }, area: Rect): CanvasRenderingContext2D {
    const ratio = devicePixelRatio;
    const last = places.get(sheet);
    const place = placeSheet(last, area, { left: 0, top: 0, width: canvas.width, height: canvas.height });
    const { left, top, width, height } = place;
    const [pixelWidth, pixelHeight] = [Math.round(width * ratio), Math.round(height * ratio)];
    if (place !== last) {
        places.set(sheet, place);
        Object.assign(sheet.style, { left: `${left}px`, top: `${top}px`, width: `${width}px`, height: `${height}px` });
    }
    if (sheet.width !== pixelWidth || sheet.height !== pixelHeight) [sheet.width, sheet.height] = [pixelWidth, pixelHeight];
    const drawing = sheet.getContext('2d')!;
    drawing.setTransform(1, 0, 0, 1, 0, 0);
    drawing.clearRect(0, 0, pixelWidth, pixelHeight);
    drawing.setTransform(ratio, 0, 0, ratio, -left * ratio, -top * ratio);
    return drawing;
}

/** Where a sheet lies that has to hold an area, as far as that is on the canvas: where it was, unless it is too small or far too large. */
export function placeSheet(last: Rect | undefined, area: Rect, whole: Rect): Rect {
    const needed = rectIntersection(area, whole);
    if (!needed) return last ?? { ...whole, width: 0, height: 0 };
    const wanted = rectIntersection(toGrid(rectExpand(needed, MARGIN)), whole)!;
    const isEnough = last && rectContains(last, needed) && last.width * last.height <= MOST_SPARE * wanted.width * wanted.height;
    return isEnough ? last : wanted;
}

function toGrid({ left, top, width, height }: Rect): Rect {
    const [x, y] = [left, top].map(start => Math.floor(start / GRID) * GRID) as [number, number];
    const [right, bottom] = [left + width, top + height].map(end => Math.ceil(end / GRID) * GRID) as [number, number];
    return { left: x, top: y, width: right - x, height: bottom - y };
}
