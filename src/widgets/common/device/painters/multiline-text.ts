/*
 * Paints a text in as many lines as fit the inner area within its padding. A LineBreaker first
 * yields the lines with their places counted from the top of that room; paintMultilineText then
 * shifts the whole block for the vertical alignment and each line for the horizontal one. The
 * breaker holds one open line, which addParagraph fills word by word and endLine stores and
 * replaces, so an instance serves for a single text.
 */
import { decodeEscapes } from '../../../../base/common/text.ts';
import type { DrawnFont } from '../../../../pages/common/device-drawing/drawn.ts';
import {
    drawBackground,
    drawStr,
    measureStr,
    setBackColor,
    setColor,
    styleIsHorzAlignLeft,
    styleIsHorzAlignRight,
    styleIsVertAlignBottom,
    styleIsVertAlignTop
} from '../../../../pages/common/device-drawing/qel-gui-draw.ts';
import type { Surface } from '../../../../pages/common/device-drawing/surface.ts';
import type { TextLook } from './text.ts';

interface Indents {
    /** Of the very first line. */
    firstLineIndent: number;
    /** Of all others. */
    hangingIndent: number;
}

interface Line {
    text: string;
    y: number;
    /** With the indent. */
    width: number;
    indent: number;
}

export function paintMultilineText(surface: Surface, { text, style, ...indents }: TextLook & Indents): void {
    const { font, padding } = style;
    const inner = drawBackground(surface, 0, 0, surface.width, surface.height, style, true);
    // Lines stand closer than the font is high: 18 apart for a height of 20.
    const lineHeight = Math.floor(0.9 * (font?.height ?? 0));
    // With a line height of 0 the open line would never move down, and the loop in addParagraph
    // might not end.
    if (!font || lineHeight <= 0) return;
    const left = inner.x1 + padding.left;
    const top = inner.y1 + padding.top;
    const room = { width: inner.x2 - padding.right - left + 1, height: inner.y2 - padding.bottom - top + 1 };

    const lines = new LineBreaker(font, lineHeight, room, indents).breakText(decodeEscapes(text));
    // The last line counts with its full font height: lines at 0, 18 and 36 in a font of 20 make
    // 56, so in a room of 100 a centred block is shifted by 22.
    const textHeight = (lines.at(-1)?.y ?? -lineHeight) + font.height;
    let shift = Math.floor((room.height - textHeight) / 2);
    if (styleIsVertAlignTop(style)) shift = 0;
    else if (styleIsVertAlignBottom(style)) shift = room.height - textHeight;

    setBackColor(style.backgroundColor);
    setColor(style.color);
    for (const line of lines) {
        let start = Math.floor((room.width - line.width) / 2);
        if (styleIsHorzAlignLeft(style)) start = 0;
        else if (styleIsHorzAlignRight(style)) start = room.width - line.width;
        // The width includes the indent, so alignment places both together and the text itself
        // starts behind the indent.
        drawStr(surface, line.text, left + start + line.indent, top + shift + line.y, line.width, lineHeight, font);
    }
}

/** Breaks a text at its spaces and line feeds into the lines that fit. */
class LineBreaker {
    private readonly lines: Line[] = [];
    private readonly spaceWidth: number;
    private line: Line;

    constructor(
        private readonly font: DrawnFont,
        private readonly lineHeight: number,
        private readonly room: { width: number; height: number },
        private readonly indents: Indents
    ) {
        this.spaceWidth = font.getGlyph(32)?.dx ?? 0;
        this.line = { text: '', y: 0, width: indents.firstLineIndent, indent: indents.firstLineIndent };
    }

    breakText(text: string): Line[] {
        const paragraphs = text.split('\n');
        for (const [index, paragraph] of paragraphs.entries()) {
            // The lines stored so far remain and the rest of the text is dropped.
            if (!this.addParagraph(paragraph)) return this.lines;
            this.endLine();
            // Extra space between paragraphs, 3 for a line height of 18. It must follow endLine,
            // which has just created the line that is moved.
            this.line.y += Math.floor(0.2 * this.lineHeight);
            if (index < paragraphs.length - 1 && !this.hasRoom) return this.lines;
        }
        return this.lines;
    }

    private get hasRoom(): boolean {
        return this.line.y + this.lineHeight <= this.room.height;
    }

    /** False when there is no room left. */
    private addParagraph(paragraph: string): boolean {
        // Runs of spaces count as one. An empty paragraph still yields one empty word, so it
        // passes through here like any other.
        for (const word of paragraph.replace(/ +$/, '').split(/ +/)) {
            const width = measureStr(word, this.font);
            // A word too wide even for an empty line moves that line down until the room is used
            // up, which ends the loop and the text.
            while (this.line.width + this.gap + width > this.room.width) {
                this.endLine();
                if (!this.hasRoom) break;
            }
            if (!this.hasRoom) return false;
            this.line.width += this.gap + width;
            this.line.text += (this.line.text && ' ') + word;
        }
        return true;
    }

    /** Before the next word. */
    private get gap(): number {
        return this.line.text ? this.spaceWidth : 0;
    }

    private endLine(): void {
        const { line, lineHeight, indents } = this;
        // An empty line isn't stored, but the next one still starts a line height lower, so blank
        // lines in the text stay visible as space.
        if (line.text && line.width > 0) this.lines.push(line);
        this.line = { text: '', y: line.y + lineHeight, width: indents.hangingIndent, indent: indents.hangingIndent };
    }
}
