import { Flag, Part } from '../constants/codes.ts';
import { type Area, grow, heightOf, intersect, isEmpty, widthOf } from '../draw/area.ts';
import { drawImage, type ImageLook, plainImage, transformedArea } from '../draw/image.ts';
import type { Point } from '../draw/line.ts';
import { Surface } from '../draw/surface.ts';
import { drawWithinRounded } from '../draw/within-rounded.ts';
import { drawBorder, readBox, transformed } from './box.ts';
import type { LvObject } from './object.ts';
import { drawScrollbars } from './scrolling.ts';

/** Of a layer that is drawn whole before it is rotated or scaled. A larger one is cut to what can show. */
const WHOLE_LAYER = 2 ** 22;
/** Of any layer. A larger one finds no memory in LVGL either, and stays away. */
const MOST_PIXELS = 2 ** 26;

/** Draws an object with all that is in it, as far as the surface's clip lets it. */
export function drawObject(surface: Surface, object: LvObject): void {
    if (object.has(Flag.hidden)) return;
    const look = readLayer(object);
    if (!look) return drawTree(surface, object);

    const whole = object.drawnArea;
    const isTransformed = look.rotation !== 0 || look.scaleX !== 256 || look.scaleY !== 256;
    const area = !isTransformed ? intersect(whole, surface.clip) : sizeOf(whole) <= WHOLE_LAYER ? whole : intersect(whole, areaBefore(surface.clip, object, look));
    if (isEmpty(area) || sizeOf(area) > MOST_PIXELS || isEmpty(intersect(areaOnScreen(object), surface.clip))) return;
    const layer = new Surface(area);
    drawTree(layer, object);
    const pivot = { x: look.pivot.x + object.area.x1 - area.x1, y: look.pivot.y + object.area.y1 - area.y1 };
    drawImage(surface, area.x1, area.y1, layer, { ...look, pivot });
}

const sizeOf = (area: Area) => widthOf(area) * heightOf(area);

/** What came from an area before the object was scaled and rotated. */
function areaBefore(area: Area, object: LvObject, { rotation, scaleX, scaleY, pivot }: ImageLook): Area {
    const from = ({ x1, y1 }: Area) => ({ x: pivot.x + object.area.x1 - x1, y: pivot.y + object.area.y1 - y1 });
    const upright = transformedArea(area, { rotation: -rotation, scaleX: 256, scaleY: 256, pivot: from(area) });
    const back = (scale: number) => 65536 / Math.max(1, scale);
    return grow(transformedArea(upright, { rotation: 0, scaleX: back(scaleX), scaleY: back(scaleY), pivot: from(upright) }), 2);
}

/** What has to be drawn on its own before it meets what is under it: opaque together, rotated, scaled or blended. */
function readLayer(object: LvObject): ImageLook | undefined {
    const opa = object.style('opa_layered');
    const blendMode = object.style('blend_mode');
    const transform = readTransform(object);
    if (opa >= 253 && blendMode === 0 && !transform) return undefined;
    return { ...plainImage, opa, blendMode, losesEnds: !object.engine.traits.isVersion8, ...transform };
}

function readTransform(object: LvObject): Pick<ImageLook, 'rotation' | 'scaleX' | 'scaleY' | 'pivot'> | undefined {
    const rotation = object.style('transform_rotation');
    const scaleX = object.style('transform_scale_x');
    const scaleY = object.engine.traits.scalesByAxis ? object.style('transform_scale_y') : scaleX;
    if (rotation === 0 && scaleX === 256 && scaleY === 256) return undefined;
    return { rotation, scaleX, scaleY, pivot: { x: object.resolve('transform_pivot_x', object.width), y: object.resolve('transform_pivot_y', object.height) } };
}

/** Where a place that the user sees was before the object was scaled and rotated. */
export function placeBefore(object: LvObject, { x, y }: Point): Point {
    const transform = readTransform(object);
    if (!transform) return { x, y };
    const { rotation, scaleX, scaleY, pivot } = transform;
    const center = { x: object.area.x1 + pivot.x, y: object.area.y1 + pivot.y };
    const angle = (-rotation * Math.PI) / 1800;
    const along = (x - center.x) * Math.cos(angle) - (y - center.y) * Math.sin(angle);
    const across = (x - center.x) * Math.sin(angle) + (y - center.y) * Math.cos(angle);
    return { x: center.x + Math.round((along * 256) / Math.max(1, scaleX)), y: center.y + Math.round((across * 256) / Math.max(1, scaleY)) };
}

/** The same after all that its parents do to it, too. */
export const placeWithin = (object: LvObject, at: Point): Point => placeBefore(object, object.parent ? placeWithin(object.parent, at) : at);

/** What an object, or a part of it, covers after the object's own rotation and scale and those of its parents. */
export function areaOnScreen(object: LvObject, part = object.drawnArea): Area {
    let area = part;
    for (let each: LvObject | undefined = object; each; each = each.parent) {
        const transform = readTransform(each);
        if (!transform) continue;
        const pivot = { x: transform.pivot.x + each.area.x1 - area.x1, y: transform.pivot.y + each.area.y1 - area.y1 };
        // Pixels mix with their neighbours.
        area = grow(transformedArea(area, { ...transform, pivot }), 1);
    }
    return area;
}

function drawTree(surface: Surface, object: LvObject): void {
    const drawnArea = object.drawnArea;
    const { overflowReachesFar } = object.engine.traits;
    const childrenArea = !object.has(Flag.overflowVisible) ? object.area : overflowReachesFar ? surface.clip : drawnArea;
    surface.within(drawnArea, () => object.draw(surface));
    if (object.children.length > 0) surface.within(childrenArea, () => drawChildren(surface, object));
    surface.within(drawnArea, () => {
        object.drawOver(surface);
        drawScrollbars(surface, object);
        if (object.style('border_post') && object.borderWidth > 0) drawBorder(surface, transformed(object, Part.main, object.area), readBox(object, Part.main));
    });
}

function drawChildren(surface: Surface, object: LvObject): void {
    const radius = object.style('radius');
    if (radius === 0 || !object.style('clip_corner')) {
        for (const child of object.children) drawObject(surface, child);
        return;
    }
    drawWithinRounded(surface, object.area, radius, layer => {
        for (const child of object.children) drawObject(layer, child);
    });
}
