import { clamp } from '../../../base/common/numbers.ts';
import type { PixelColor } from './pixel-color.ts';
import type { Surface } from './surface.ts';

/*
 * How much of each pixel is covered follows from the edges alone: each adds what lies to its right. So only the changes from one pixel to
 * the next are kept, and between two changes a row is filled at once.
 */

/** For each pixel of the rectangle in work, by how much the coverage changes against the pixel before. All are 0 between calls. */
let changes = new Float32Array(0);
/** Which blocks of pixels have changes: most have none. */
let blocks = new Uint8Array(0);
const BLOCK_BITS = 5;
const BLOCK = 1 << BLOCK_BITS;
let blocksPerRow = 0;

/** The edges of areas that are filled together. Where areas overlap, they count once. */
export class Edges {
    /** Two points for each edge. */
    private points = new Float64Array(4096);
    private length = 0;
    private left = Infinity;
    private top = Infinity;
    private right = -Infinity;
    private bottom = -Infinity;

    add(startX: number, startY: number, endX: number, endY: number): void {
        if (this.length === this.points.length) {
            const larger = new Float64Array(this.length * 2);
            larger.set(this.points);
            this.points = larger;
        }
        const { points } = this;
        points[this.length++] = startX;
        points[this.length++] = startY;
        points[this.length++] = endX;
        points[this.length++] = endY;
        // Areas are closed: each point is the start of an edge.
        this.left = Math.min(this.left, startX);
        this.right = Math.max(this.right, startX);
        this.top = Math.min(this.top, startY);
        this.bottom = Math.max(this.bottom, startY);
    }

    /** Afterwards there are no edges. */
    fill(surface: Surface, color: PixelColor): void {
        const { points, length } = this;
        const { bounds } = surface;
        const left = Math.max(Math.floor(this.left), bounds.left);
        const top = Math.max(Math.floor(this.top), bounds.top);
        const width = Math.min(Math.ceil(this.right), bounds.right) - left;
        const height = Math.min(Math.ceil(this.bottom), bounds.bottom) - top;
        this.length = 0;
        this.left = this.top = Infinity;
        this.right = this.bottom = -Infinity;
        if (!(width > 0 && height > 0)) return;
        makeRoom(width, height);
        for (let at = 0; at < length; at += 4) addEdge(points[at]! - left, points[at + 1]! - top, points[at + 2]! - left, points[at + 3]! - top, width, height);
        for (let row = 0; row < height; row++) fillRow(surface, left, top + row, width, row * blocksPerRow, color);
    }
}

function makeRoom(width: number, height: number): void {
    // An edge at the right end changes the pixel behind it.
    blocksPerRow = ((width + 1) >> BLOCK_BITS) + 1;
    if (blocks.length >= blocksPerRow * height) return;
    blocks = new Uint8Array(blocksPerRow * height);
    changes = new Float32Array(blocks.length * BLOCK);
}

function fillRow(surface: Surface, left: number, y: number, width: number, firstBlock: number, color: PixelColor): void {
    let sum = 0;
    let start = 0;
    for (let block = 0; block < blocksPerRow; block++) {
        if (!blocks[firstBlock + block]) continue;
        blocks[firstBlock + block] = 0;
        const first = (firstBlock + block) << BLOCK_BITS;
        for (let at = 0; at < BLOCK; at++) {
            const change = changes[first + at]!;
            if (change === 0) continue;
            changes[first + at] = 0;
            const x = Math.min((block << BLOCK_BITS) + at, width);
            if (x > start) fillCovered(surface, left + start, y, x - start, sum, color);
            start = x;
            sum += change;
        }
    }
    if (start < width) fillCovered(surface, left + start, y, width - start, sum, color);
}

function fillCovered(surface: Surface, x: number, y: number, length: number, sum: number, color: PixelColor): void {
    const coverage = Math.abs(sum);
    // Sums of many parts are not quite whole.
    if (coverage > 0.001) surface.fillRun(x, y, length, color, coverage > 0.999 ? 1 : coverage);
}

function addEdge(startX: number, startY: number, endX: number, endY: number, width: number, height: number): void {
    if (startY === endY) return;
    const isDown = startY < endY;
    const topX = isDown ? startX : endX;
    const topY = isDown ? startY : endY;
    const bottomY = isDown ? endY : startY;
    const slope = (endX - startX) / (endY - startY);
    const last = Math.min(height, Math.ceil(bottomY));
    for (let row = Math.max(0, Math.floor(topY)); row < last; row++) {
        const from = Math.max(row, topY);
        const to = Math.min(row + 1, bottomY);
        const x1 = clamp(topX + (from - topY) * slope, 0, width);
        const x2 = clamp(topX + (to - topY) * slope, 0, width);
        addPiece(row * blocksPerRow, Math.min(x1, x2), Math.max(x1, x2), isDown ? to - from : from - to);
    }
}

function change(firstBlock: number, x: number, by: number): void {
    changes[(firstBlock << BLOCK_BITS) + x]! += by;
    blocks[firstBlock + (x >> BLOCK_BITS)] = 1;
}

/** Adds a piece of an edge that lies within one row. */
function addPiece(firstBlock: number, left: number, right: number, height: number): void {
    const column = Math.floor(left);
    if (right <= column + 1) {
        // The pixel is covered to the right of the edge, those after it wholly.
        const covered = height * (column + 1 - (left + right) / 2);
        change(firstBlock, column, covered);
        change(firstBlock, column + 1, height - covered);
        return;
    }
    // A flat edge crosses several pixels: each is covered by what the edge has passed by then.
    const perPixel = height / (right - left);
    let before = 0;
    for (let x = column; x < right; x++) {
        const from = Math.max(x, left);
        const to = Math.min(x + 1, right);
        const covered = perPixel * (from - left + (to - from) * (x + 1 - (from + to) / 2));
        change(firstBlock, x, covered - before);
        before = covered;
    }
    change(firstBlock, Math.ceil(right), height - before);
}
