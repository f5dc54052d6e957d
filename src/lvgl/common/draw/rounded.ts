import { type Area, heightOf, widthOf } from './area.ts';

/** How finely the edge of a corner is measured: lines per pixel. */
const LINES = 4;
const corners = new Map<number, Uint8Array>();

/** How much of each pixel of a top left corner is covered, 0 to 255, row by row. */
function cornerOf(radius: number): Uint8Array {
    let corner = corners.get(radius);
    if (corner) return corner;
    corner = new Uint8Array(radius * radius);
    for (let y = 0; y < radius; y++) {
        for (let line = 0; line < LINES; line++) {
            const distance = radius - y - (line + 0.5) / LINES;
            const edge = radius - Math.sqrt(radius * radius - distance * distance);
            for (let x = Math.floor(edge); x < radius; x++) corner[y * radius + x]! += (Math.min(1, x + 1 - edge) * 255) / LINES;
        }
    }
    // The sum of rounded quarters stays a little under 255.
    for (let i = 0; i < corner.length; i++) if (corner[i]! >= 252) corner[i] = 255;
    if (corners.size > 200) corners.clear();
    corners.set(radius, corner);
    return corner;
}

/** A radius can't be larger than half of the shorter side. */
export const fittingRadius = (area: Area, radius: number) => Math.max(0, Math.min(radius, Math.min(widthOf(area), heightOf(area)) >> 1));

/** A rectangle with round corners that tells, row by row, how much of each pixel it covers. */
export class RoundedArea {
    readonly radius: number;
    private readonly corner: Uint8Array;

    constructor(
        readonly area: Area,
        radius: number
    ) {
        this.radius = fittingRadius(area, radius);
        this.corner = this.radius > 0 ? cornerOf(this.radius) : new Uint8Array();
    }

    /** Which row of the corner's table a row of pixels uses; -1 between the corners. */
    cornerRow(y: number): number {
        const { area, radius } = this;
        if (y < area.y1 + radius) return y - area.y1;
        return y > area.y2 - radius ? area.y2 - y : -1;
    }

    coverage(x: number, y: number): number {
        const { area, radius } = this;
        if (x < area.x1 || x > area.x2 || y < area.y1 || y > area.y2) return 0;
        const row = this.cornerRow(y);
        if (row < 0) return 255;
        const column = x < area.x1 + radius ? x - area.x1 : x > area.x2 - radius ? area.x2 - x : -1;
        return column < 0 ? 255 : this.corner[row * radius + column]!;
    }
}
