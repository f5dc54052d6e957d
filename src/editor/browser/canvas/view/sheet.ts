import { type Rect, rectContains, rectExpand, rectIntersection } from '../../../../base/common/geometry.ts';

/** How far what is drawn can go, in pixels, before the sheet has to follow: that makes the browser lay out and layer the page again. */
const MARGIN = 100;
/** Of how much smaller a sheet would do before it is changed for that. */
const MOST_SPARE = 4;

/** In pixels of the screen, from the canvas's corner on. */
const places = new WeakMap<HTMLCanvasElement, Rect>();

/**
 * Empties a sheet that lies over a canvas, and answers what draws on it in the canvas's pixels. The sheet is hardly larger than the area in
 * which something will be drawn: at each picture the browser puts all of it together with all that is below, which takes long on a large
 * screen without a graphics processor.
 */
export function prepareSheet(sheet: HTMLCanvasElement, canvas: { width: number; height: number }, area: Rect): CanvasRenderingContext2D {
    const ratio = devicePixelRatio;
    const whole = toPixels({ left: 0, top: 0, width: canvas.width, height: canvas.height }, ratio);
    const last = places.get(sheet);
    const place = placeSheet(last, toPixels(area, ratio), whole);
    const { left, top, width, height } = place;
    if (place !== last) {
        places.set(sheet, place);
        [sheet.width, sheet.height] = [width, height];
        const [x, y, w, h] = [left, top, width, height].map(pixels => `${pixels / ratio}px`) as [string, string, string, string];
        Object.assign(sheet.style, { left: x, top: y, width: w, height: h });
    }
    const drawing = sheet.getContext('2d')!;
    drawing.setTransform(1, 0, 0, 1, 0, 0);
    drawing.clearRect(0, 0, width, height);
    drawing.setTransform(ratio, 0, 0, ratio, -left, -top);
    return drawing;
}

function toPixels({ left, top, width, height }: Rect, ratio: number): Rect {
    const [x, y] = [Math.floor(left * ratio), Math.floor(top * ratio)];
    return { left: x, top: y, width: Math.ceil((left + width) * ratio) - x, height: Math.ceil((top + height) * ratio) - y };
}

/** Where a sheet lies that has to hold an area, as far as that is on the canvas: where it was, unless it is too small or far too large. */
export function placeSheet(last: Rect | undefined, area: Rect, whole: Rect): Rect {
    const needed = rectIntersection(area, whole);
    if (!needed) return last ?? { ...whole, width: 0, height: 0 };
    const wanted = rectIntersection(rectExpand(needed, MARGIN), whole)!;
    const isEnough = last && rectContains(last, needed) && last.width * last.height <= MOST_SPARE * wanted.width * wanted.height;
    return isEnough ? last : wanted;
}
