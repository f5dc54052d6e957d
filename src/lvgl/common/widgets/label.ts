/*
 * Shows text that wraps, ends in dots, is cut off or scrolls inside its area. Setting the text or
 * the recolor switch converts the string into characters, and measuring, scrolling and drawing
 * work from that result. New text, a new size or a changed style leads to scrollIfNeeded(), which
 * in the two scrolling modes starts or stops an animation; the animation only writes offset and
 * asks for a redraw. draw() reads offset, mode and selection and leaves the stored characters as
 * they are.
 */
import { Flag, Part, CONTENT, isPercent } from '../constants/codes.ts';
import { type Area, heightOf, widthOf } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import { drawText, TextAlign } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import { alignOf, textLookOf, textStyleOf } from '../objects/write.ts';
import { breakLines, type Characters, endOfLine, measureText, readRecolored, type TextStyle, toCharacters, widthOfText } from '../text/lines.ts';

export const LongMode = { wrap: 0, dot: 1, scroll: 2, scrollCircular: 3, clip: 4 } as const;

const [LINE_END, SPACE] = [10, 32];
const DOTS = toCharacters('...').codes;
/** Between the end of a text that runs round and its next beginning. */
const ROUND_GAP_CHARACTERS = 3;
const PAUSE = 300;
const NOWHERE = 0xffff;

export class Label extends LvObject {
    private value = 'Text';
    private characters: Characters = toCharacters('Text');
    longMode: number = LongMode.wrap;
    private isRecolored = false;
    private offset = { x: 0, y: 0 };
    private selection = { from: NOWHERE, to: NOWHERE };

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'label') {
        super(engine, parent, kind);
        this.flags &= ~Flag.clickable;
    }

    override get defaultWidth() {
        return CONTENT;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    get text() {
        return this.value;
    }

    set text(text: string) {
        this.value = text;
        this.read();
    }

    setRecolor(isRecolored: boolean): void {
        this.isRecolored = isRecolored;
        this.read();
    }

    setLongMode(mode: number): void {
        this.longMode = mode;
        // Modes that don't scroll leave scrollIfNeeded() at once and never reset offset, so a
        // left-over shift would stay in the drawn text and a running animation would go on
        // changing it.
        this.offset = { x: 0, y: 0 };
        this.engine.clock.stop(this);
        this.changed();
    }

    select(ends: { from?: number; to?: number }): void {
        Object.assign(this.selection, ends);
        this.invalidate();
    }

    private read(): void {
        this.characters = this.isRecolored ? readRecolored(this.value) : toCharacters(this.value);
        this.changed();
        this.scrollIfNeeded();
    }

    /** Where the width follows from the text there is nothing to break the lines at, except a largest width. */
    private get breakWidth(): number {
        // A width that is given or set by the layout is used as it is. Otherwise a largest width
        // below 0x1fff, or one in percent of the parent, counts less the space at both sides: 200
        // with 10 left and 10 right breaks at 180.
        const width = this.style('width');
        if (width !== CONTENT || this.isSizedByLayout.width) return this.contentWidth;
        const most = this.style('max_width');
        return isPercent(most) || most < 0x1fff
            ? this.resolve('max_width', this.parent?.contentWidth ?? 0) - this.space('left') - this.space('right')
            : Infinity;
    }

    override get selfWidth(): number {
        return this.style('width') === CONTENT ? measureText(this.characters.codes, textStyleOf(this), this.breakWidth).width : 0;
    }

    override get selfHeight(): number {
        const isOneLine = this.longMode === LongMode.scroll || this.longMode === LongMode.scrollCircular;
        return measureText(this.characters.codes, textStyleOf(this), isOneLine ? Infinity : this.breakWidth).height;
    }

    override resized(): void {
        this.scrollIfNeeded();
    }

    override styleChanged(...names: Parameters<LvObject['styleChanged']>): void {
        super.styleChanged(...names);
        // Fields get their first values only after the constructor of LvObject has returned, so a
        // style change during that constructor would find no characters yet.
        if (this.characters) this.scrollIfNeeded();
    }

    /** A text that is longer than its label moves to and fro, or runs round. */
    private scrollIfNeeded(): void {
        const { clock } = this.engine;
        const isCircular = this.longMode === LongMode.scrollCircular;
        if (!isCircular && this.longMode !== LongMode.scroll) return;
        const style = textStyleOf(this);
        const size = measureText(this.characters.codes, style, Infinity);
        const room = { x: widthOf(this.contentArea), y: heightOf(this.contentArea) };
        // One axis moves at a time, and the width goes first: only a text whose lines all fit
        // sideways may move up and down.
        this.scrollAlong('x', size.width, room.x, isCircular ? this.roundGap(style) : 0);
        if (size.width <= room.x) this.scrollAlong('y', size.height, room.y, isCircular ? style.font.lineHeight : 0);
        else clock.stop(this, 'y');
    }

    private roundGap(style: TextStyle): number {
        return widthOfText([32, 32], 0, 1, style) * ROUND_GAP_CHARACTERS;
    }

    private scrollAlong(axis: 'x' | 'y', length: number, room: number, gap: number): void {
        const { clock } = this.engine;
        if (length <= room) {
            clock.stop(this, axis);
            this.offset[axis] = 0;
            return;
        }
        // A text 200 wide in a room of 120 moves 80 to and fro. Running round with a gap of 12 it
        // moves 212, which brings the second copy exactly to where the first began, so the restart
        // isn't seen.
        const distance = gap > 0 ? length + gap : length - room;
        const { scrollSpeed, isVersion8 } = this.engine.traits;
        const speed = (isVersion8 && this.style('anim_speed')) || scrollSpeed;
        // A distance of 212 at a speed of 30 gives 7066 after truncation; outside version 8 this
        // is rounded up to 7070. The lower bound of 1 keeps a short distance at a high speed from
        // giving a duration of 0.
        const exact = (!isVersion8 && this.style('anim_duration')) || Math.max(1, Math.trunc((distance * 1000) / speed));
        // From version 9 on, times that follow from a speed are whole hundredths of a second.
        const duration = isVersion8 ? exact : Math.ceil(exact / 10) * 10;
        clock.animate(this, axis, {
            from: 0,
            to: -distance,
            duration,
            repeatCount: Infinity,
            ...(gap === 0 && { playbackDuration: duration, playbackDelay: PAUSE, repeatDelay: PAUSE }),
            ...(this.style('anim') || {}),
            // Stands after the spread of the anim style, which may replace the settings above but
            // not this one.
            apply: value => {
                this.offset[axis] = value;
                this.invalidate();
            }
        });
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const area = this.contentArea;
        const style = textStyleOf(this);
        const isClipped = this.longMode !== LongMode.wrap && this.longMode !== LongMode.dot;
        const characters = this.longMode === LongMode.dot ? this.withDots(style, area) : this.characters;
        const { from, to } = this.selection;
        const look = {
            ...textLookOf(this),
            align: this.alignFor(style, area),
            offsetX: this.offset.x,
            offsetY: this.offset.y,
            ...(isClipped && { maxWidth: Infinity }),
            ...(from !== NOWHERE &&
                to !== NOWHERE && {
                    selection: { from, to, color: this.style('text_color', Part.selected), background: this.style('bg_color', Part.selected) }
                })
        };
        surface.within(isClipped ? area : surface.clip, () => {
            drawText(surface, area, characters, look);
            if (this.longMode !== LongMode.scrollCircular) return;
            // The text follows itself.
            const size = measureText(characters.codes, style, Infinity);
            if (size.width > widthOf(area)) drawText(surface, area, characters, { ...look, offsetX: this.offset.x + size.width + this.roundGap(style) });
            else if (size.height > heightOf(area))
                drawText(surface, area, characters, { ...look, offsetY: this.offset.y + size.height + style.font.lineHeight });
        });
    }

    /** A text that has to scroll begins at the left. */
    private alignFor(style: TextStyle, area: Area): number {
        // The animation counts its offset from the left edge. Centred or aligned to the right, an
        // overlong text would start elsewhere and the distance would no longer bring its end into
        // view.
        const scrolls = this.longMode === LongMode.scroll || this.longMode === LongMode.scrollCircular;
        return scrolls && measureText(this.characters.codes, style, Infinity).width > widthOf(area) ? TextAlign.left : alignOf(this);
    }

    /** Ends a text that is too high with three dots. */
    private withDots(style: TextStyle, area: Area): Characters {
        const { codes, colors } = this.characters;
        const lines = breakLines(codes, style, widthOf(area));
        // The last row needs no space below it, hence the added lineSpace: with a height of 50,
        // lines of 16 and a space of 2, 52 / 18 gives 2 rows. Even a label too low for one line
        // keeps one.
        const rows = Math.max(1, Math.trunc((heightOf(area) + style.lineSpace) / (style.font.lineHeight + style.lineSpace)));
        if (lines.length <= rows) return this.characters;
        const last = lines[rows - 1]!;
        const room = widthOf(area) - widthOfText(DOTS, 0, DOTS.length, style) - style.letterSpace;
        const { isVersion8 } = this.engine.traits;
        // From version 9 on the last line may end within a word; before, not with a space.
        let end = isVersion8 ? last.to : endOfLine(codes, last.from, style, Infinity);
        while (end > last.from && widthOfText(codes, last.from, end, style) > room) end--;
        // A line end kept here would push the dots into a row of their own below the last one.
        if (codes[end - 1] === LINE_END || (isVersion8 && codes[end - 1] === SPACE)) end--;
        return { codes: [...codes.slice(0, end), ...DOTS], ...(colors && { colors: colors.slice(0, end) }) };
    }
}
