import { clamp } from '../../../base/common/numbers.ts';
import { pixelToAlpha } from '../../../assets/common/fonts/glyph-bitmap.ts';
import { type Glyph, GLYPH_EDITOR_PADDING, GLYPH_EDITOR_PIXEL_SIZE } from '../../../assets/common/fonts/glyph.ts';

const OUTER_LINE = '#ddd';
const INNER_LINE = '#999';
const BASE_LINE = '#00f';
const DIMENSION_LINE = '#aaa';
const DIMENSION_TEXT = '#999';
/** Pixels of a font beside each other in a picture as large as browsers can draw. */
const MOST_PIXELS = 1900;
/** A dimension narrower than this has its arrows outside. */
const NARROW = 30;

const size = GLYPH_EDITOR_PIXEL_SIZE;

/** Draws the pixels of a character at a place of the canvas, each as a square. */
export function drawPixels(context: CanvasRenderingContext2D, glyph: Glyph, left: number, top: number, side: number, color: string): void {
    context.fillStyle = color;
    const { width = 0, height = 0 } = glyph.glyphBitmap ?? {};
    for (let row = 0; row < Math.min(glyph.height, height); row++)
        for (let column = 0; column < Math.min(glyph.width, width); column++) {
            const alpha = pixelToAlpha(glyph.getPixel(column, row), glyph.bpp);
            if (!alpha) continue;
            context.globalAlpha = alpha / 255;
            context.fillRect(left + column * side, top + row * side, side, side);
        }
    context.globalAlpha = 1;
}

/** The character enlarged on the grid of its font, with the base line and all dimensions. */
export function drawGlyphPicture(canvas: HTMLCanvasElement, glyph: Glyph, color: string): void {
    const { font, x = 0, y = 0, width = 0, height = 0 } = glyph;
    const { ascent = 0, descent = 0 } = font;
    const [dx, lineHeight] = [Math.min(glyph.dx ?? 0, MOST_PIXELS), Math.min(font.height ?? 0, MOST_PIXELS)];
    const { left, top, right, bottom } = GLYPH_EDITOR_PADDING;
    const pixelRatio = devicePixelRatio;
    const [pictureWidth, pictureHeight] = [size * dx + left + right, size * lineHeight + top + bottom];
    Object.assign(canvas, { width: pictureWidth * pixelRatio, height: pictureHeight * pixelRatio });
    Object.assign(canvas.style, { width: `${pictureWidth}px`, height: `${pictureHeight}px` });
    const context = canvas.getContext('2d')!;
    context.scale(pixelRatio, pixelRatio);
    context.translate(left, top);

    const box = { left: x, right: x + width, top: ascent - (y + height), bottom: ascent - y };
    context.lineWidth = 0.5;
    drawGridLines(context, dx, lineHeight, box.left, box.right, box.top, box.bottom, (at, from, to) => [at, from, at, to]);
    drawGridLines(context, lineHeight, dx, box.top, box.bottom, box.left, box.right, (at, from, to) => [from, at, to, at]);
    line(context, BASE_LINE, 0, ascent, dx, ascent);
    drawPixels(context, glyph, box.left * size, box.top * size, size, color);

    context.lineWidth = 1;
    context.font = '12px Arial';
    context.textAlign = 'center';
    const across = (text: string, from: number, to: number, row: number, side: 'above' | 'below') => drawDimension(context, text, from * size, to * size, row * size, 20, side === 'above');
    /** The same, turned by a quarter: what is above lies to the left. */
    const upright = (text: string, from: number, to: number, column: number, distance: number, side: 'left' | 'right') => {
        context.save();
        context.rotate(-Math.PI / 2);
        drawDimension(context, text, -to * size, -from * size, column * size, distance, side === 'left');
        context.restore();
    };
    across(`x = ${x}px`, 0, x, 0, 'above');
    across(`Glyph width = ${width}px`, box.left, box.right, box.bottom, 'below');
    across(`Dx = ${glyph.dx ?? 0}px`, 0, dx, lineHeight, 'below');
    upright(`y = ${y}px`, box.bottom, ascent, 0, 20, 'left');
    upright(`Glyph height = ${height}px`, box.top, box.bottom, box.right, 20, 'right');
    upright(`Ascent = ${ascent}px`, 0, ascent, dx, 40, 'right');
    upright(`Descent = ${descent}px`, ascent, lineHeight, dx, 40, 'right');
    upright(`Font height = ${font.height ?? 0}px`, 0, lineHeight, dx, 80, 'right');
}

type Ends = [x1: number, y1: number, x2: number, y2: number];

function line(context: CanvasRenderingContext2D, color: string, ...ends: Ends): void {
    const [x1, y1, x2, y2] = ends.map(end => end * size) as Ends;
    context.strokeStyle = color;
    context.beginPath();
    context.moveTo(x1, y1);
    context.lineTo(x2, y2);
    context.stroke();
}

/** Lines in one direction; along the character's box they are darker. */
function drawGridLines(context: CanvasRenderingContext2D, count: number, length: number, first: number, last: number, from: number, to: number, ends: (at: number, from: number, to: number) => Ends): void {
    const inside = (value: number) => clamp(value, 0, length);
    for (let at = 0; at <= count; at++) {
        if (at < first || at > last) {
            line(context, OUTER_LINE, ...ends(at, 0, length));
            continue;
        }
        line(context, OUTER_LINE, ...ends(at, 0, inside(from)));
        line(context, INNER_LINE, ...ends(at, inside(from), inside(to)));
        line(context, OUTER_LINE, ...ends(at, inside(to), length));
    }
}

function drawDimension(context: CanvasRenderingContext2D, text: string, end1: number, end2: number, y: number, distance: number, isAbove: boolean): void {
    const [x1, x2] = [Math.min(end1, end2), Math.max(end1, end2)];
    const lineY = isAbove ? y - distance + 3 : y + distance - 3;
    const isWide = x2 - x1 > NARROW;
    context.strokeStyle = DIMENSION_LINE;
    context.fillStyle = DIMENSION_LINE;
    context.beginPath();
    for (const x of [x1, x2]) {
        context.moveTo(x, isAbove ? y - distance : y + distance);
        context.lineTo(x, y);
    }
    context.moveTo(isWide ? x1 : x1 - 18, lineY);
    context.lineTo(isWide ? x2 : x2 + 18, lineY);
    context.stroke();
    // Arrows point at the ends, from inside a wide span and from outside a narrow one.
    for (const [tip, direction] of [[x1, isWide ? 1 : -1], [x2, isWide ? -1 : 1]] as const) {
        context.beginPath();
        context.moveTo(tip, lineY);
        context.lineTo(tip + direction * 12, lineY - 3);
        context.lineTo(tip + direction * 12, lineY + 3);
        context.fill();
    }
    context.fillStyle = DIMENSION_TEXT;
    context.fillText(text, (x1 + x2) / 2, isAbove ? y - distance - 3 : y + distance + 12);
}
