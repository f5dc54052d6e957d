import { type Area, grow, heightOf, intersect, isEmpty, moved, widthOf } from './area.ts';
import { fittingRadius, RoundedArea } from './rounded.ts';
import type { Surface } from './surface.ts';

export interface Shadow {
    width: number;
    offsetX: number;
    offsetY: number;
    spread: number;
    color: number;
    opa: number;
}

const corners = new Map<string, Float32Array>();
/** A corner that is larger is calculated in cells of several pixels, among which its colour hardly changes. */
const MOST_CELLS = 512;

/** Draws the shadow of a box; nothing of it shows under the box itself. */
export function drawShadow(surface: Surface, box: Area, boxRadius: number, shadow: Shadow): void {
    const { width, opa, color } = shadow;
    const core = moved(grow(box, shadow.spread), shadow.offsetX, shadow.offsetY);
    const area = grow(core, (width >> 1) + 1);
    const visible = intersect(area, surface.clip);
    if (isEmpty(visible) || opa <= 2) return;

    // The box hides its shadow; a ring of one pixel under its edge keeps the smoothed corners dark.
    const hole = new RoundedArea(grow(box, -1), boxRadius);
    const radius = fittingRadius(core, boxRadius);
    const size = width + radius;
    const cell = Math.ceil(size / MOST_CELLS);
    const toCells = (length: number) => Math.ceil(length / cell);
    const toCell = (place: number) => Math.floor(place / cell);
    const cells = toCells(width) + toCells(radius);
    const corner = cornerOf(toCells(widthOf(core)), toCells(heightOf(core)), toCells(width), toCells(radius));
    const hidden = intersect(hole.area, visible);
    for (let y = visible.y1; y <= visible.y2; y++) {
        const row = Math.min(y - area.y1, area.y2 - y, size);
        const isMiddle = !isEmpty(hidden) && hole.cornerRow(y) < 0 && y >= hidden.y1 && y <= hidden.y2;
        for (let x = visible.x1; x <= visible.x2; x++) {
            if (isMiddle && x === hidden.x1) {
                x = hidden.x2;
                continue;
            }
            const rest = 255 - hole.coverage(x, y);
            if (rest === 0) continue;
            const column = Math.min(x - area.x1, area.x2 - x, size);
            // Beyond the corners the shadow is whole.
            const strength = row === size && column === size ? 255 : corner[Math.min(toCell(row), cells - 1) * cells + Math.max(0, cells - 1 - toCell(column))]!;
            surface.mix(surface.at(x, y), color, (strength * rest * opa) / 65025);
        }
    }
}

/** The top right corner of a shadow, 0 to 255: a round corner that is smoothed twice, each time over half the width. */
function cornerOf(boxWidth: number, boxHeight: number, width: number, radius: number): Float32Array {
    const size = width + radius;
    const key = `${width} ${radius} ${Math.min(boxWidth, size * 2)} ${Math.min(boxHeight, size * 2)}`;
    const known = corners.get(key);
    if (known) return known;
    const x2 = (width >> 1) + radius - 1 - (width & 1 ? 0 : 1);
    const y1 = (width >> 1) + 1;
    const shape = new RoundedArea({ x1: x2 - boxWidth, y1, x2, y2: y1 + boxHeight }, radius);
    let corner: Float32Array = new Float32Array(size * size);
    for (let y = 0; y < size; y++) for (let x = 0; x < size; x++) corner[y * size + x] = shape.coverage(x, y);
    const half = width === 1 ? 1 : width >> 1;
    if (half > 1) corner = smooth(corner, size, half);
    const second = half + (width & 1);
    if (width > 1 && second > 1) corner = smooth(corner, size, second);
    if (corners.size > 100) corners.clear();
    corners.set(key, corner);
    return corner;
}

/** The mean over a square window. What lies outside repeats the nearest pixel towards the box, and is empty away from it. */
function smooth(source: Float32Array, size: number, window: number): Float32Array {
    const right = window >> 1;
    const left = window & 1 ? right : right - 1;
    const rows = new Float32Array(size * size);
    for (let y = 0; y < size; y++) {
        const from = y * size;
        let sum = source[from + size - 1]! * window;
        for (let x = size - 1; x >= 0; x--) {
            rows[from + x] = sum / window;
            sum -= x + right < size ? source[from + x + right]! : 0;
            sum += source[from + Math.max(0, x - left - 1)]!;
        }
    }
    const result = new Float32Array(size * size);
    for (let x = 0; x < size; x++) {
        let sum = rows[x]! * window;
        for (let y = 0; y < size; y++) {
            result[y * size + x] = Math.max(0, Math.min(255, sum / window));
            sum -= y - right <= 0 ? rows[x]! : rows[(y - right) * size + x]!;
            sum += y + left + 1 < size ? rows[(y + left + 1) * size + x]! : rows[(size - 1) * size + x]!;
        }
    }
    return result;
}
