import { CONTENT, Part } from '../constants/codes.ts';
import type { StyleName, StyleValue } from '../constants/style-properties.ts';
import { widthOf } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import { drawText, TextAlign } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import type { Style } from '../objects/style.ts';
import { alignOf, textLookOf } from '../objects/write.ts';
import { cutsWord, endOfLine, type TextStyle, toCharacters, widthOfText } from '../text/lines.ts';

export const SpanMode = { fixed: 0, expand: 1, break: 2 } as const;
export const SpanOverflow = { clip: 0, ellipsis: 1 } as const;

/** A piece of text in its own style. */
export class Span {
    text = '';
    readonly style: Style = { values: {} };
}

interface Piece {
    span: Span;
    /** Where it begins in the text of its span. */
    from: number;
    codes: number[];
    style: TextStyle;
    width: number;
}

interface SpanLine {
    pieces: Piece[];
    width: number;
    height: number;
    baseLine: number;
}

/** How wide and high a group is that neither follows its text nor has a size. */
const UNTOLD_LENGTH = 100;

const NEW_LINE = 10;
const ELLIPSIS = toCharacters('...').codes;

/** One text of several pieces. */
export class SpanGroup extends LvObject {
    readonly spans: Span[] = [];
    mode: number = SpanMode.expand;
    overflow: number = SpanOverflow.clip;
    indent = 0;
    maxLines = -1;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'spangroup');
    }

    override get defaultWidth() {
        return CONTENT;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    addSpan(): Span {
        const span = new Span();
        this.spans.push(span);
        this.changed();
        return span;
    }

    removeSpan(span: Span): void {
        const index = this.spans.indexOf(span);
        if (index >= 0) this.spans.splice(index, 1);
        this.changed();
    }

    /** Sizes the group as its mode says. */
    refresh(): void {
        if (this.engine.traits.hasSpanModes) {
            if (this.mode === SpanMode.expand) this.setSize(CONTENT, CONTENT);
            else {
                // Text that wraps needs a width to do so.
                if (this.style('width') === CONTENT) this.setStyle('width', UNTOLD_LENGTH);
                if (this.mode === SpanMode.break) this.setStyle('height', CONTENT);
                else if (this.style('height') === CONTENT) this.setStyle('height', UNTOLD_LENGTH);
            }
        }
        this.changed();
    }

    /** Whether the text goes on without wrapping. Without modes, it does so in a group that is as wide as its text. */
    private get expands(): boolean {
        return this.engine.traits.hasSpanModes ? this.mode === SpanMode.expand : this.style('width') === CONTENT;
    }

    set(changes: Partial<Pick<SpanGroup, 'mode' | 'overflow' | 'indent' | 'maxLines'>>): void {
        Object.assign(this, changes);
        this.refresh();
    }

    private value<Name extends StyleName>({ style }: Span, name: Name): StyleValue<Name> {
        return (style.values[name] as StyleValue<Name> | undefined) ?? this.style(name);
    }

    private styleOf(span: Span): TextStyle {
        return { font: this.value(span, 'text_font'), letterSpace: this.value(span, 'text_letter_space'), lineSpace: this.value(span, 'text_line_space') };
    }

    /** Fills line after line with as much of the next piece as fits. */
    private breakSpans(maxWidth: number): SpanLine[] {
        const lines: SpanLine[] = [];
        let line: SpanLine = { pieces: [], width: this.indent, height: 0, baseLine: 0 };
        const finish = () => {
            lines.push(line);
            line = { pieces: [], width: 0, height: 0, baseLine: 0 };
        };
        for (const span of this.spans) {
            const style = this.styleOf(span);
            const { codes } = toCharacters(span.text);
            for (let from = 0; from < codes.length;) {
                let end = endOfLine(codes, from, style, maxWidth - line.width);
                const width = widthOfText(codes, from, end, style);
                if (line.pieces.length > 0 && (width > maxWidth - line.width || cutsWord(codes, end))) {
                    finish();
                    continue;
                }
                const rest = codes.slice(from, end);
                line.pieces.push({ span, from, codes: rest, style, width });
                line.width += width + (width > 0 ? style.letterSpace : 0);
                line.height = Math.max(line.height, style.font.lineHeight + style.lineSpace);
                line.baseLine = Math.max(line.baseLine, style.font.baseLine);
                from = end;
                if (from < codes.length || rest.at(-1) === NEW_LINE) finish();
            }
        }
        if (line.pieces.length > 0) finish();
        return lines;
    }

    private limit(lines: SpanLine[]): SpanLine[] {
        // LVGL counts a line when it is there: the first one always is.
        return this.maxLines >= 0 ? lines.slice(0, Math.max(1, this.maxLines)) : lines;
    }

    override get selfWidth(): number {
        return this.expands ? Math.max(0, ...this.breakSpans(Infinity).map(({ width }) => width)) : 0;
    }
    override get selfHeight(): number {
        return this.limit(this.breakSpans(this.expands ? Infinity : this.contentWidth)).reduce((sum, { height }) => sum + height, 0);
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const area = this.contentArea;
        const align = alignOf(this);
        const all = this.breakSpans(this.expands ? Infinity : widthOf(area));
        // From 9.2.2 on the number of lines only decides how high a group is that follows its text.
        const lines = this.engine.traits.isVersion8 ? this.limit(all) : all;
        const endsAtEdge = this.overflow === SpanOverflow.ellipsis || this.engine.traits.spansRunOn;
        let y = area.y1;
        surface.within(area, () => {
            lines.forEach((line, index) => {
                const next = all[index + 1];
                const isLast = endsAtEdge && next !== undefined && y + line.height + next.height > area.y2 + 1;
                if (y > area.y2) return;
                if (isLast) this.endText(line, widthOf(area));
                const rest = Math.max(0, widthOf(area) - line.width);
                let x = area.x1 + (index === 0 ? this.indent : 0) + (align === TextAlign.center ? Math.trunc(rest / 2) : align === TextAlign.right ? rest : 0);
                for (const piece of line.pieces) {
                    const { font } = piece.style;
                    const top = y + line.height - (font.lineHeight + piece.style.lineSpace) - (line.baseLine - font.baseLine);
                    this.drawPiece(surface, piece, x, top);
                    x += piece.width + (piece.width > 0 ? piece.style.letterSpace : 0);
                }
                y += line.height;
                if (isLast) y = area.y2 + 1;
            });
        });
    }

    private drawPiece(surface: Surface, { span, codes, style, width }: Piece, x: number, y: number): void {
        const look = textLookOf(this, Part.main);
        const opa = (look.opa * this.value(span, 'text_opa')) / Math.max(1, this.style('text_opa'));
        const color = span.style.values.text_color ?? look.color;
        drawText(
            surface,
            { x1: x, y1: y, x2: x + width, y2: y + style.font.lineHeight },
            { codes },
            { ...look, ...style, color, opa, align: TextAlign.left, decoration: this.value(span, 'text_decor'), maxWidth: Infinity }
        );
    }

    /** The last line that has room doesn't end with a word, but at the edge: more follows. */
    private endText(line: SpanLine, room: number): void {
        const last = line.pieces.at(-1);
        if (!last) return;
        const { span, from, style } = last;
        const before = line.width - last.width;
        const rest = toCharacters(span.text).codes.slice(from).filter(code => code !== NEW_LINE);
        if (this.overflow === SpanOverflow.ellipsis) {
            const dots = widthOfText(ELLIPSIS, 0, ELLIPSIS.length, style);
            last.codes = [...rest.slice(0, countFitting(rest, style, room - before - dots)), ...ELLIPSIS];
        } else last.codes = rest.slice(0, countFitting(rest, style, room - before) + 1);
        line.width = before + (last.width = widthOfText(last.codes, 0, last.codes.length, style));
    }
}

/** Looks at no more letters than have room: the text may be long. */
function countFitting(codes: number[], style: TextStyle, room: number): number {
    let count = 0;
    while (count < codes.length && widthOfText(codes, 0, count + 1, style) <= room) count++;
    return count;
}
