import { clamp } from '../../../base/common/numbers.ts';
import type { PixelColor } from './pixel-color.ts';
import type { Surface } from './surface.ts';

/** Of a flattened curve: none of its straight pieces is longer. */
const PIECE_LENGTH = 1.5;
/** A corner of a line that is sharper than this is cut off: its tip would be this many times as long as the line is wide. */
const LONGEST_TIP = 10;

/** Lines of straight pieces, with which shapes are filled and lines are drawn. Pixels at their edges are covered in part. */
export class Outline {
    /** The coordinates of the points of each line, one behind the other. */
    readonly lines: number[][] = [];
    private current: number[] = [];

    moveTo(x: number, y: number): this {
        this.lines.push((this.current = [x, y]));
        return this;
    }

    lineTo(x: number, y: number): this {
        if (!this.current.length) return this.moveTo(x, y);
        const [lastX, lastY] = this.current.slice(-2);
        if (lastX !== x || lastY !== y) this.current.push(x, y);
        return this;
    }

    quadraticCurveTo(controlX: number, controlY: number, x: number, y: number): this {
        const [startX = x, startY = y] = this.current.slice(-2);
        const length = Math.hypot(controlX - startX, controlY - startY) + Math.hypot(x - controlX, y - controlY);
        const pieces = Math.ceil(length / PIECE_LENGTH);
        for (let piece = 1; piece <= pieces; piece++) {
            const [end, start] = [piece / pieces, 1 - piece / pieces];
            const at = (from: number, control: number, to: number) => start * start * from + 2 * start * end * control + end * end * to;
            this.lineTo(at(startX, controlX, x), at(startY, controlY, y));
        }
        return this;
    }

    /** In degrees, counted from the right over the top. */
    arc(centerX: number, centerY: number, radius: number, from: number, to: number): this {
        const pieces = Math.max(Math.ceil((Math.abs(to - from) * Math.PI * radius) / 180 / PIECE_LENGTH), 8);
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
        fillAreas(surface, this.lines, color);
    }

    stroke(surface: Surface, lineWidth: number, color: PixelColor): void {
        const areas = this.lines.flatMap(line => [...strokeLine(line, lineWidth / 2)]);
        fillAreas(surface, areas, color);
    }
}

/** The areas that a line covers: one for each piece, and one for each corner. All turn the same way, so that none takes from another. */
function* strokeLine(line: readonly number[], half: number): Generator<number[]> {
    const pieces: { x: number; y: number; dx: number; dy: number }[] = [];
    for (let at = 0; at + 3 < line.length; at += 2) {
        const [x, y, endX, endY] = line.slice(at, at + 4) as [number, number, number, number];
        const length = Math.hypot(endX - x, endY - y);
        // Across the line, as far as its edge.
        const [dx, dy] = [(-(endY - y) / length) * half, ((endX - x) / length) * half];
        yield [x + dx, y + dy, x - dx, y - dy, endX - dx, endY - dy, endX + dx, endY + dy];
        pieces.push({ x, y, dx, dy });
    }
    const isClosed = line[0] === line.at(-2) && line[1] === line.at(-1);
    for (const [index, piece] of pieces.entries()) {
        const before = pieces[index - 1] ?? (isClosed ? pieces.at(-1) : undefined);
        if (before) yield strokeCorner(before, piece, half);
    }
}

function strokeCorner(before: { dx: number; dy: number }, { x, y, dx, dy }: { x: number; y: number; dx: number; dy: number }, half: number): number[] {
    const isLeftTurn = before.dx * dy - before.dy * dx < 0;
    const side = isLeftTurn ? 1 : -1;
    const [fromX, fromY, toX, toY] = [before.dx * side, before.dy * side, dx * side, dy * side];
    const cosine = (fromX * toX + fromY * toY) / half ** 2;
    const tip = 1 / (1 + cosine);
    const hasTip = tip * 2 < LONGEST_TIP ** 2;
    const corner = [x, y, x + fromX, y + fromY, ...(hasTip ? [x + (fromX + toX) * tip, y + (fromY + toY) * tip] : []), x + toX, y + toY];
    return isLeftTurn ? corner : reversePoints(corner);
}

const reversePoints = (points: readonly number[]): number[] =>
    Array.from({ length: points.length }, (_, index) => points[points.length - 2 - (index & ~1) + (index & 1)]!);

/** For each pixel of the rectangle in work, by how much the coverage changes against the pixel before. All are 0 between calls. */
let changes = new Float32Array(0);

/** Fills closed areas. Where they overlap, they count once. */
function fillAreas(surface: Surface, areas: readonly (readonly number[])[], color: PixelColor): void {
    const { bounds } = surface;
    let [left, top, right, bottom] = [Infinity, Infinity, -Infinity, -Infinity];
    for (const area of areas)
        for (let at = 0; at < area.length; at += 2) {
            left = Math.min(left, area[at]!);
            right = Math.max(right, area[at]!);
            top = Math.min(top, area[at + 1]!);
            bottom = Math.max(bottom, area[at + 1]!);
        }
    left = Math.max(Math.floor(left), bounds.left);
    top = Math.max(Math.floor(top), bounds.top);
    const width = Math.min(Math.ceil(right), bounds.right) - left;
    const height = Math.min(Math.ceil(bottom), bounds.bottom) - top;
    if (!(width > 0 && height > 0)) return;
    const rowLength = width + 2;
    if (changes.length < rowLength * height) changes = new Float32Array(rowLength * height);
    for (const area of areas) {
        let [x, y] = [area.at(-2)! - left, area.at(-1)! - top];
        for (let at = 0; at < area.length; at += 2) {
            const [nextX, nextY] = [area[at]! - left, area[at + 1]! - top];
            addEdge(x, y, nextX, nextY, width, height);
            [x, y] = [nextX, nextY];
        }
    }
    for (let row = 0; row < height; row++) fillRow(surface, left, top + row, width, row * rowLength, color);
}

/** Pixels with the same coverage are filled together. */
function fillRow(surface: Surface, left: number, y: number, width: number, first: number, color: PixelColor): void {
    let sum = 0;
    let start = 0;
    for (let x = 0; x < width; x++) {
        const change = changes[first + x]!;
        if (change === 0) continue;
        if (x > start) fillCovered(surface, left + start, y, x - start, sum, color);
        start = x;
        sum += change;
    }
    fillCovered(surface, left + start, y, width - start, sum, color);
    changes.fill(0, first, first + width + 2);
}

function fillCovered(surface: Surface, x: number, y: number, length: number, sum: number, color: PixelColor): void {
    const coverage = Math.abs(sum);
    // Sums of many parts are not quite whole.
    if (coverage > 0.001) surface.fillRun(x, y, length, color, coverage > 0.999 ? 1 : coverage);
}

/** Adds what lies to the right of an edge, row by row; what comes from below is taken away. */
function addEdge(startX: number, startY: number, endX: number, endY: number, width: number, height: number): void {
    if (startY === endY) return;
    const sign = startY < endY ? 1 : -1;
    const [topX, topY, bottomX, bottomY] = sign > 0 ? [startX, startY, endX, endY] : [endX, endY, startX, startY];
    const slope = (bottomX - topX) / (bottomY - topY);
    const last = Math.min(height, Math.ceil(bottomY));
    for (let row = Math.max(0, Math.floor(topY)); row < last; row++) {
        const from = Math.max(row, topY);
        const to = Math.min(row + 1, bottomY);
        const x1 = clamp(topX + (from - topY) * slope, 0, width);
        const x2 = clamp(topX + (to - topY) * slope, 0, width);
        addPiece(row * (width + 2), Math.min(x1, x2), Math.max(x1, x2), (to - from) * sign);
    }
}

/** Adds a piece of an edge that lies within one row. */
function addPiece(first: number, left: number, right: number, height: number): void {
    const column = Math.floor(left);
    if (right <= column + 1) {
        // The pixel is covered to the right of the edge, those after it wholly.
        const covered = height * (column + 1 - (left + right) / 2);
        changes[first + column]! += covered;
        changes[first + column + 1]! += height - covered;
        return;
    }
    // A flat edge crosses several pixels: each is covered by what the edge has passed by then.
    const perPixel = height / (right - left);
    let before = 0;
    for (let x = column; x < right; x++) {
        const from = Math.max(x, left);
        const to = Math.min(x + 1, right);
        const covered = perPixel * (from - left + (to - from) * (x + 1 - (from + to) / 2));
        changes[first + x]! += covered - before;
        before = covered;
    }
    changes[first + Math.ceil(right)]! += height - before;
}
