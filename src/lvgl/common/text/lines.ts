import { advanceOf, type Font } from './font.ts';

export interface TextStyle {
    font: Font;
    letterSpace: number;
    lineSpace: number;
}

/** A text as a list of character codes, each with its own colour where the text asks for one. */
export interface Characters {
    codes: number[];
    colors?: (number | undefined)[];
}

export const toCharacters = (text: string): Characters => ({ codes: Array.from(text, character => character.codePointAt(0)!) });

/** Reads texts that colour their words: "#ff0000 red# black". Two "#" stand for one. */
export function readRecolored(text: string): Characters {
    const codes: number[] = [];
    const colors: (number | undefined)[] = [];
    let color: number | undefined;
    for (let i = 0; i < text.length;) {
        const code = text.codePointAt(i)!;
        const start = text[i] === '#' && color === undefined && /^#([0-9a-f]{6}) /i.exec(text.slice(i, i + 8));
        if (start) {
            color = parseInt(start[1]!, 16);
            i += 8;
        } else if (text[i] === '#' && color !== undefined) {
            color = undefined;
            i++;
        } else {
            codes.push(code);
            colors.push(color);
            i += (text[i] === '#' && text[i + 1] === '#') || code > 0xffff ? 2 : 1;
        }
    }
    return { codes, colors };
}

const NEW_LINE = 10;
const RETURN = 13;
const isLineEnd = (code: number | undefined) => code === NEW_LINE || code === RETURN;
const BREAKS = new Set(Array.from(' ,.;:-_)]}', character => character.charCodeAt(0)));
/** Scripts that may break after every character. */
const isWholeWord = (code: number) =>
    (code >= 0x2e80 && code <= 0x9fff) || (code >= 0xac00 && code <= 0xd7af) || (code >= 0xf900 && code <= 0xfaff) || (code >= 0xff00 && code <= 0xffef);

/** Whether a line that ends here would cut a word in two. */
export function cutsWord(codes: number[], at: number): boolean {
    const mayEnd = (code: number | undefined) => code === undefined || isLineEnd(code) || BREAKS.has(code);
    return !mayEnd(codes[at - 1]) && !mayEnd(codes[at]) && !isWholeWord(codes[at]!);
}

export function widthOfText(codes: number[], from: number, to: number, { font, letterSpace }: TextStyle): number {
    let width = 0;
    for (let i = from; i < to; i++) {
        const advance = advanceOf(font, codes[i]!, codes[i + 1] ?? 0);
        if (advance > 0) width += advance + letterSpace;
    }
    return width > 0 ? width - letterSpace : 0;
}

/** Where the line that begins at `from` ends. A line end belongs to its line; at least one character does. */
export function endOfLine(codes: number[], from: number, style: TextStyle, maxWidth: number): number {
    let at = from;
    let room = maxWidth;
    while (at < codes.length && room > 0) {
        const word = nextWord(codes, at, style, room, at === from);
        room -= word.width;
        if (word.end === at) break;
        at = word.end;
        if (isLineEnd(codes[from])) break;
        if (isLineEnd(codes[at])) {
            at++;
            break;
        }
    }
    return Math.min(codes.length, Math.max(at, from + 1));
}

/** The next word, or nothing when it doesn't fit; the first word of a line is cut instead. */
function nextWord(codes: number[], from: number, { font, letterSpace }: TextStyle, room: number, isFirst: boolean): { end: number; width: number } {
    let width = 0;
    let fitting = 0;
    let cut = -1;
    let at = from;
    for (; at < codes.length; at++) {
        const code = codes[at]!;
        const advance = advanceOf(font, code, codes[at + 1] ?? 0);
        if (advance > 0) width += advance + letterSpace;
        if (cut < 0 && width - letterSpace > room) cut = at;
        const isBreak = isLineEnd(code) || BREAKS.has(code);
        if (isBreak && at > from) break;
        if (cut < 0) fitting = width;
        if (isBreak || isWholeWord(code) || isWholeWord(codes[at + 1] ?? 0)) {
            at++;
            break;
        }
    }
    if (cut < 0) return { end: at, width: fitting };
    return isFirst ? { end: cut, width: fitting } : { end: from, width: 0 };
}

export interface Line {
    from: number;
    to: number;
    width: number;
}

/** Breaks a text into lines. A line end at the very end opens one more, empty line. */
export function breakLines(codes: number[], style: TextStyle, maxWidth: number): Line[] {
    const lines: Line[] = [];
    for (let from = 0; from < codes.length;) {
        const to = endOfLine(codes, from, style, maxWidth);
        lines.push({ from, to, width: widthOfText(codes, from, to, style) });
        from = to;
    }
    if (lines.length === 0 || isLineEnd(codes.at(-1))) lines.push({ from: codes.length, to: codes.length, width: 0 });
    return lines;
}

export const heightOfLines = (count: number, { font, lineSpace }: TextStyle) => count * (font.lineHeight + lineSpace) - lineSpace;

export function measureText(codes: number[], style: TextStyle, maxWidth: number): { width: number; height: number } {
    const lines = breakLines(codes, style, maxWidth);
    return { width: lines.reduce((widest, { width }) => Math.max(widest, width), 0), height: heightOfLines(lines.length, style) };
}
