import { Edges } from './fill-edges.ts';
import type { PixelColor } from './pixel-color.ts';
import type { Surface } from './surface.ts';

/** How far a flattened curve may be from the real one. */
const TOLERANCE = 0.02;
/** A corner of a line that is sharper than this is cut off: its tip would be this many times as long as the line is wide. */
const LONGEST_TIP = 10;

/** The pieces into which an arc is flattened. */
const countPieces = (radius: number, length: number): number => Math.ceil(length / Math.sqrt(8 * TOLERANCE * Math.max(radius, 1)));

/** Lines of straight pieces, with which shapes are filled and lines are drawn. Pixels at their edges are covered in part. */
export class Outline {
    /** The coordinates of the points of each line, one behind the other. */
    private readonly lines: number[][] = [];
    private current: number[] = [];

    moveTo(x: number, y: number): this {
        this.lines.push((this.current = [x, y]));
        return this;
    }

    lineTo(x: number, y: number): this {
        const { current } = this;
        if (!current.length) return this.moveTo(x, y);
        if (current.at(-2) !== x || current.at(-1) !== y) current.push(x, y);
        return this;
    }

    quadraticCurveTo(controlX: number, controlY: number, x: number, y: number): this {
        const startX = this.current.at(-2) ?? x;
        const startY = this.current.at(-1) ?? y;
        const length = Math.hypot(controlX - startX, controlY - startY) + Math.hypot(x - controlX, y - controlY);
        const pieces = countPieces(length / 2, length);
        for (let piece = 1; piece <= pieces; piece++) {
            const end = piece / pieces;
            const start = 1 - end;
            this.lineTo(
                start * start * startX + 2 * start * end * controlX + end * end * x,
                start * start * startY + 2 * start * end * controlY + end * end * y
            );
        }
        return this;
    }

    /** In degrees, counted from the right over the top. */
    arc(centerX: number, centerY: number, radius: number, from: number, to: number): this {
        const pieces = Math.max(countPieces(radius, (Math.abs(to - from) * Math.PI * radius) / 180), 1);
        for (let piece = 0; piece <= pieces; piece++) {
            const angle = ((from + ((to - from) * piece) / pieces) * Math.PI) / 180;
            this.lineTo(centerX + radius * Math.cos(angle), centerY - radius * Math.sin(angle));
        }
        return this;
    }

    close(): this {
        const [x, y] = this.current;
        return x === undefined ? this : this.lineTo(x, y!);
    }

    fill(surface: Surface, color: PixelColor): void {
        for (const line of this.lines) {
            let x = line.at(-2)!;
            let y = line.at(-1)!;
            for (let at = 0; at < line.length; at += 2) edges.add(x, y, (x = line[at]!), (y = line[at + 1]!));
        }
        edges.fill(surface, color);
    }

    stroke(surface: Surface, lineWidth: number, color: PixelColor): void {
        for (const line of this.lines) strokeLine(line, lineWidth / 2);
        edges.fill(surface, color);
    }
}

/** Of the shape in work. One list serves all, since shapes have thousands of edges and are drawn one after the other. */
const edges = new Edges();

function addArea(x1: number, y1: number, x2: number, y2: number, x3: number, y3: number, x4: number, y4: number): void {
    edges.add(x1, y1, x2, y2);
    edges.add(x2, y2, x3, y3);
    edges.add(x3, y3, x4, y4);
    edges.add(x4, y4, x1, y1);
}

/** Adds the areas that a line covers: one for each piece, and one for each corner. All turn the same way, so that none takes from another. */
function strokeLine(line: readonly number[], half: number): void {
    const last = line.length - 2;
    const isClosed = last > 2 && line[0] === line[last] && line[1] === line[last + 1];
    // Across the piece before, as far as its edge.
    let beforeX = 0;
    let beforeY = 0;
    for (let at = isClosed ? -2 : 0; at < last; at += 2) {
        const start = at < 0 ? last - 2 : at;
        const x = line[start]!;
        const y = line[start + 1]!;
        const endX = line[start + 2]!;
        const endY = line[start + 3]!;
        const scale = half / Math.hypot(endX - x, endY - y);
        const acrossX = (y - endY) * scale;
        const acrossY = (endX - x) * scale;
        if (at > 0 || (isClosed && at === 0)) addCorner(x, y, beforeX, beforeY, acrossX, acrossY, half);
        if (at >= 0) addArea(x + acrossX, y + acrossY, x - acrossX, y - acrossY, endX - acrossX, endY - acrossY, endX + acrossX, endY + acrossY);
        beforeX = acrossX;
        beforeY = acrossY;
    }
}

/** Fills the gap between two pieces, on the outer side of the corner. */
function addCorner(x: number, y: number, fromX: number, fromY: number, toX: number, toY: number, half: number): void {
    const side = fromX * toY < fromY * toX ? 1 : -1;
    const share = 1 / (1 + (fromX * toX + fromY * toY) / half ** 2);
    const hasTip = share * 2 < LONGEST_TIP ** 2;
    const startX = x + fromX * side;
    const startY = y + fromY * side;
    const endX = x + toX * side;
    const endY = y + toY * side;
    const tipX = hasTip ? x + (fromX + toX) * share * side : endX;
    const tipY = hasTip ? y + (fromY + toY) * share * side : endY;
    if (side > 0) addArea(x, y, endX, endY, tipX, tipY, startX, startY);
    else addArea(x, y, startX, startY, tipX, tipY, endX, endY);
}
