import { decodeEscapes } from '../../../base/common/text.ts';
import { depthOf, getRowLength } from '../../../assets/common/fonts/glyph-bitmap.ts';
import type { CornerRadii } from '../styles/style-values.ts';
import type { DrawnBitmap, DrawnFont, DrawnGlyph, DrawnStyle } from './drawn.ts';
import { Outline } from './outline.ts';
import { packColor, parsePixelColor, type PixelColor } from './pixel-color.ts';
import type { Surface } from './surface.ts';

/*
 * Draws as the devices do. There are two current colours, shared by all who draw: whoever begins says for which project, and sets the
 * colours that he needs. Corners are inclusive: (x1, y1) to (x2, y2) covers x2 − x1 + 1 by y2 − y1 + 1 pixels.
 */

export interface DrawnProject {
    /** A colour as the project's display shows it. */
    toColorBpp(color: string): string;
}

export interface InnerRect {
    x1: number;
    y1: number;
    x2: number;
    y2: number;
}

let project: DrawnProject | undefined;
let foreground = { text: '#000000', color: packColor(0, 0, 0) };
let background = { text: '#ffffff', color: packColor(255, 255, 255) };

/** Without a project colours are drawn as they are: those in the image of a built one fit its display already. */
export function setProject(newProject: DrawnProject | undefined): void {
    project = newProject;
    // The project may have another display by now.
    converted.clear();
}

/** A screen has few colours, which are set again and again. */
const converted = new Map<string, { text: string; color: PixelColor }>();

function convert(text = '') {
    let found = converted.get(text);
    if (!found) {
        const shown = text && project ? project.toColorBpp(text) : text;
        converted.set(text, (found = { text: shown, color: parsePixelColor(shown) }));
    }
    return found;
}

export function setColor(text: string | undefined): void {
    foreground = convert(text);
}

export function setBackColor(text: string | undefined): void {
    background = convert(text);
}

/** @contract */
export const getColor = (): string => foreground.text;
/** @contract */
export const getBackColor = (): string => background.text;
/** The current colour as the pixel operations take it. */
export const getPixelColor = (): PixelColor => foreground.color;

export function fillRect(surface: Surface, x1: number, y1: number, x2: number, y2: number): void {
    surface.fillRect(x1, y1, x2 - x1 + 1, y2 - y1 + 1, foreground.color);
}

/** The inside has the background colour, the border the other. A border leaves its width to the lines that are drawn next. */
export function fillRoundedRect(
    surface: Surface,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    lineWidth: number,
    radius: number | CornerRadii
): void {
    const [left, top] = [x1 + lineWidth / 2, y1 + lineWidth / 2];
    const [right, bottom] = [x2 + 1 - lineWidth / 2, y2 + 1 - lineWidth / 2];
    const r = typeof radius === 'number' ? sameRadii(radius) : radius;
    const outline = new Outline()
        .moveTo(left + r.topLeftX, top)
        .lineTo(right - r.topRightX, top)
        .quadraticCurveTo(right, top, right, top + r.topRightY)
        .lineTo(right, bottom - r.bottomRightY)
        .quadraticCurveTo(right, bottom, right - r.bottomRightX, bottom)
        .lineTo(left + r.bottomLeftX, bottom)
        .quadraticCurveTo(left, bottom, left, bottom - r.bottomLeftY)
        .lineTo(left, top + r.topLeftY)
        .quadraticCurveTo(left, top, left + r.topLeftX, top);
    outline.fill(surface, background.color);
    if (lineWidth <= 0) return;
    outline.stroke(surface, lineWidth, foreground.color);
    surface.lineWidth = lineWidth;
}

const sameRadii = (radius: number): CornerRadii => ({
    topLeftX: radius,
    topLeftY: radius,
    topRightX: radius,
    topRightY: radius,
    bottomLeftX: radius,
    bottomLeftY: radius,
    bottomRightX: radius,
    bottomRightY: radius
});

export function drawHLine(surface: Surface, x: number, y: number, length: number): void {
    surface.fillRect(x, y + 0.5 - surface.lineWidth / 2, length + 1, surface.lineWidth, foreground.color);
}

export function drawVLine(surface: Surface, x: number, y: number, length: number): void {
    surface.fillRect(x + 0.5 - surface.lineWidth / 2, y, surface.lineWidth, length + 1, foreground.color);
}

/** @contract */
export function fillCircle(surface: Surface, x: number, y: number, radius: number): void {
    new Outline().arc(x, y, radius, 0, 360).fill(surface, foreground.color);
}

export function drawBitmap(surface: Surface, bitmap: DrawnBitmap, x: number, y: number, width: number, height: number): void {
    surface.drawBitmap(bitmap, x, y, width, height);
}

// Texts

/** How far the text moves the pen; at most as far as the limit, if there is one. */
export function measureStr(text: string, font: DrawnFont | undefined, maxWidth = 0): number {
    let width = 0;
    for (let at = 0; at < text.length; at++) {
        const dx = font?.getGlyph(text.charCodeAt(at))?.dx ?? 0;
        if (maxWidth > 0 && width + dx > maxWidth) return maxWidth;
        width += dx;
    }
    return width;
}

/** Draws a character with the pen at the top of the line, and answers how far the pen moves. */
export function drawGlyph(surface: Surface, x: number, y: number, encoding: number, font: DrawnFont | undefined): number {
    const glyph = font?.getGlyph(encoding);
    if (!glyph?.pixels) return 0;
    const top = y + font!.ascent - (glyph.y + glyph.height);
    if (glyph.width > 0 && glyph.height > 0) drawGlyphPixels(surface, Math.round(x + glyph.x), Math.round(top), glyph, font!.bpp);
    return glyph.dx ?? 0;
}

/** Opaque by its whole box, except with 8 bits a pixel, and over a transparent ground. */
export function drawGlyphPixels(surface: Surface, left: number, top: number, { width, height, pixels }: DrawnGlyph, bpp: number): void {
    const depth = depthOf(bpp);
    const greatest = (1 << depth) - 1;
    const shades = depth === 8 || !(background.color >>> 24) ? getCoverages(greatest) : getShades(greatest);
    const rowLength = getRowLength(width, depth);
    for (let row = 0; row < height; row++)
        for (let column = 0; column < width; column++) {
            const bit = column * depth;
            const value = (pixels![row * rowLength + (bit >> 3)]! >> (8 - depth - (bit & 7))) & greatest;
            surface.drawPixel(left + column, top + row, shades[value]!);
        }
}

const shadesOf = { foreground: NaN, background: NaN, greatest: 0, colors: new Uint32Array(16) };

/** The colours between the current ones, one for each value of a pixel. The last ones are kept for the next glyph. */
function getShades(greatest: number): Uint32Array {
    const [over, under] = [foreground.color, background.color];
    const { colors } = shadesOf;
    if (shadesOf.foreground === over && shadesOf.background === under && shadesOf.greatest === greatest) return colors;
    for (let value = 0; value <= greatest; value++) {
        const mix = (shift: number) => {
            const [to, from] = [(over >>> shift) & 255, (under >>> shift) & 255];
            return Math.round(from + ((to - from) * value) / greatest);
        };
        colors[value] = packColor(mix(0), mix(8), mix(16));
    }
    Object.assign(shadesOf, { foreground: over, background: under, greatest });
    return colors;
}

const coveragesOf = { foreground: NaN, greatest: 0, colors: new Uint32Array(256) };

/** The foreground with more and more opacity. */
function getCoverages(greatest: number): Uint32Array {
    const { color } = foreground;
    const { colors } = coveragesOf;
    if (coveragesOf.foreground === color && coveragesOf.greatest === greatest) return colors;
    for (let value = 0; value <= greatest; value++) colors[value] = ((color & 0xffffff) | (Math.round((255 * value) / greatest) << 24)) >>> 0;
    Object.assign(coveragesOf, { foreground: color, greatest });
    return colors;
}

/** Draws a text with the pen at the top left corner. */
export function drawStr(surface: Surface, text: string, x: number, y: number, _width: number, _height: number, font: DrawnFont | undefined): void {
    for (let at = 0; at < text.length; at++) x += drawGlyph(surface, x, y, text.charCodeAt(at), font);
}

// Styles

export const styleIsHorzAlignLeft = ({ alignHorizontal }: DrawnStyle): boolean => alignHorizontal === 'left';
export const styleIsHorzAlignRight = ({ alignHorizontal }: DrawnStyle): boolean => alignHorizontal === 'right';
export const styleIsVertAlignTop = ({ alignVertical }: DrawnStyle): boolean => alignVertical === 'top';
export const styleIsVertAlignBottom = ({ alignVertical }: DrawnStyle): boolean => alignVertical === 'bottom';
/** @contract */
export const styleGetFont = ({ font }: DrawnStyle): DrawnFont | undefined => font;

const hasRadius = (radii: CornerRadii): boolean => Object.values(radii).some(radius => radius > 0);

/**
 * Draws borders and ground of a style, and answers what is inside the borders. The ground has the colour given, else the style's
 * background colour or, without `isBackground`, its colour.
 */
export function drawBackground(
    surface: Surface,
    x: number,
    y: number,
    width: number,
    height: number,
    style: DrawnStyle,
    isBackground: boolean,
    color = isBackground ? style.backgroundColor : style.color
): InnerRect {
    const inner = { x1: x, y1: y, x2: x + width - 1, y2: y + height - 1 };
    if (!(width > 0 && height > 0)) return inner;
    const { alpha } = surface;
    surface.alpha = (alpha * style.opacity) / 255;
    const { top, right, bottom, left } = style.borderSize;
    const border = Math.max(top, right, bottom, left);
    if (hasRadius(style.borderRadius)) {
        setColor(style.borderColor);
        setBackColor(color);
        fillRoundedRect(surface, inner.x1, inner.y1, inner.x2, inner.y2, border, style.borderRadius);
        shrink(inner, border, border, border, border);
    } else {
        if (border > 0) {
            setColor(style.borderColor);
            drawBorders(surface, inner, style);
            shrink(inner, top, right, bottom, left);
        }
        setColor(color);
        fillRect(surface, inner.x1, inner.y1, inner.x2, inner.y2);
        if (style.backgroundImage) drawBitmap(surface, style.backgroundImage, x, y, width, height);
    }
    surface.alpha = alpha;
    return inner;
}

function drawBorders(surface: Surface, { x1, y1, x2, y2 }: InnerRect, { borderSize: { top, right, bottom, left } }: DrawnStyle): void {
    if (left > 0) fillRect(surface, x1, y1, x1 + left - 1, y2);
    if (top > 0) fillRect(surface, x1, y1, x2, y1 + top - 1);
    if (right > 0) fillRect(surface, x2 - right + 1, y1, x2, y2);
    if (bottom > 0) fillRect(surface, x1, y2 - bottom + 1, x2, y2);
}

function shrink(rect: InnerRect, top: number, right: number, bottom: number, left: number): void {
    rect.x1 += left;
    rect.y1 += top;
    rect.x2 -= right;
    rect.y2 -= bottom;
}

/** Where a text of this size begins inside the borders of its style. */
export function placeText({ x1, y1, x2, y2 }: InnerRect, width: number, height: number, style: DrawnStyle): { left: number; top: number } {
    const { padding } = style;
    let left = Math.max(Math.floor(x1 + (x2 - x1 + 1 - width) / 2), x1);
    if (styleIsHorzAlignLeft(style)) left = x1 + padding.left;
    else if (styleIsHorzAlignRight(style)) left = x2 - padding.right - width;
    let top = Math.floor(y1 + (y2 - y1 + 1 - height) / 2);
    if (styleIsVertAlignTop(style)) top = y1 + padding.top;
    else if (styleIsVertAlignBottom(style)) top = y2 - padding.bottom - height;
    return { left, top };
}

/**
 * Draws a text as the style places it, over the style's ground unless that is to be skipped. "\n" and the like in the text stand for the
 * characters that they name. An inverse text has the colours of text and ground exchanged.
 */
export function drawText(
    surface: Surface,
    text: string,
    x: number,
    y: number,
    width: number,
    height: number,
    style: DrawnStyle,
    isInverse: boolean,
    backgroundColor = style.backgroundColor,
    skipBackground = false
): void {
    const { color, font } = style;
    const inner = skipBackground
        ? { x1: x, y1: y, x2: x + width - 1, y2: y + height - 1 }
        : drawBackground(surface, x, y, width, height, style, false, isInverse ? color : backgroundColor);
    if (!font) return;
    const decoded = decodeEscapes(text);
    const textWidth = measureStr(decoded, font);
    if (!textWidth || !font.height) return;
    const { left, top } = placeText(inner, textWidth, font.height, style);
    setBackColor(isInverse ? color : backgroundColor);
    setColor(isInverse ? backgroundColor : color);
    drawStr(surface, decoded, left, top, textWidth, font.height, font);
}
