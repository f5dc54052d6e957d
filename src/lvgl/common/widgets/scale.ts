/*
 * Draws ticks, labels and a main line or arc along a straight or round scale, and points needles
 * at values on it. `drawScale` runs from `draw` or from `drawOver`, depending on whether the scale
 * lies under or over its children. Each tick gets a value from its index; that value picks a
 * section, whose styles replace those of the scale one property at a time. Straight and round
 * modes differ just in their geometry, so both share the tick loop and the label code. Needles are
 * not remembered: after a change of range, angles or size, `setNeedle` has to be called again.
 */
import { clamp } from '../../../base/common/numbers.ts';
import { DPI, Flag, Part } from '../constants/codes.ts';
import type { StyleName, StyleValue } from '../constants/style-properties.ts';
import { drawArc } from '../draw/arc.ts';
import { areaAt } from '../draw/area.ts';
import { drawLine, type LineLook, type Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import { drawText, type TextLook } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import type { Style } from '../objects/style.ts';
import { textLookOf } from '../objects/write.ts';
import { measureText, toCharacters } from '../text/lines.ts';
import { arcLookOf, circleIn } from './arc.ts';
import type { Image } from './image.ts';
import { Line, lineLookOf } from './line.ts';
import { turned } from './turned.ts';

export const ScaleMode = { horizontalTop: 0, horizontalBottom: 1, verticalLeft: 2, verticalRight: 4, roundInner: 8, roundOuter: 16 } as const;
/**
 * Counted on round scales from the end of the tick's length to the middle of the text, not to its
 * edge.
 */
const LABEL_GAP = 15;
/** What all ticks of a scale may cover together. */
const MOST_PIXELS = 1 << 24;

/** A part of a scale with styles of its own. */
export class ScaleSection {
    /**
     * Both ends belong to the section and are values of the scale, not tick indices. A fresh
     * section therefore covers the value 0.
     */
    min = 0;
    max = 0;
    readonly styles = new Map<number, Style>();

    /**
     * Undefined means that the section has no style for this part or that the style doesn't set
     * the property. Callers fall back with `??`, so a width or colour of 0 still counts as set.
     */
    value<Name extends StyleName>(name: Name, part: number): StyleValue<Name> | undefined {
        return this.styles.get(part)?.values[name] as StyleValue<Name> | undefined;
    }
}

/** A line or an arc as the section has it; what it doesn't say is that of the scale. */
function withSection<Look extends { width: number; color: number; opa: number }>(look: Look, section: ScaleSection | undefined, kind: 'line' | 'arc', part: number): Look {
    const { width, color, opa } = look;
    const value = (name: 'width' | 'color' | 'opa') => section?.value(`${kind}_${name}`, part);
    return { ...look, width: value('width') ?? width, color: value('color') ?? color, opa: value('opa') ?? opa };
}

function labelWithSection(look: TextLook, section: ScaleSection | undefined): TextLook {
    const { color, opa, font, letterSpace } = look;
    const value = <Name extends StyleName>(name: Name) => section?.value(name, Part.indicator);
    return {
        ...look,
        color: value('text_color') ?? color,
        opa: value('text_opa') ?? opa,
        font: value('text_font') ?? font,
        letterSpace: value('text_letter_space') ?? letterSpace
    };
}

/** Ticks with numbers along a line or a circle. */
export class Scale extends LvObject {
    mode: number = ScaleMode.horizontalBottom;
    min = 0;
    max = 100;
    tickCount = 11;
    /**
     * At 0 there are no major ticks, and so no labels either.
     */
    majorEvery = 5;
    showsLabels = true;
    angleRange = 270;
    rotation = 135;
    /**
     * One text for each major tick in order, in place of its number. Where the list is too short
     * the label is empty.
     */
    texts: string[] | undefined;
    drawsTicksOnTop = false;
    /** What is inside the scale lies under it. */
    isOverChildren = false;
    readonly sections: ScaleSection[] = [];

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'scale');
        this.flags &= ~Flag.scrollable;
    }

    override get defaultWidth() {
        return DPI;
    }
    override get defaultHeight() {
        return DPI;
    }

    /**
     * Writing the fields directly doesn't redraw; this does. A key given as undefined is assigned
     * too, so `texts: undefined` brings the numbers back.
     */
    set(
        changes: Partial<
            Pick<Scale, 'mode' | 'min' | 'max' | 'tickCount' | 'majorEvery' | 'showsLabels' | 'angleRange' | 'rotation' | 'texts' | 'drawsTicksOnTop' | 'isOverChildren'>
        >
    ): void {
        Object.assign(this, changes);
        this.invalidate();
    }

    get isRound() {
        return this.mode === ScaleMode.roundInner || this.mode === ScaleMode.roundOuter;
    }

    /**
     * Adding a section asks for no redraw, and neither does filling in its range or styles.
     */
    addSection(): ScaleSection {
        const section = new ScaleSection();
        this.sections.push(section);
        return section;
    }

    override get extraSize(): number {
        return Math.max(super.extraSize, this.style('length', Part.indicator), 100);
    }

    private sectionAt(value: number): ScaleSection | undefined {
        // Where sections overlap, the one added last wins.
        return this.sections.findLast(({ min, max }) => value >= min && value <= max);
    }

    private valueAt(tick: number): number {
        // Fractions are cut off: seven ticks over 0 to 100 have the values 0, 16, 33, 50, 66, 83
        // and 100. A single tick has the value `min`, as the divisor is at least 1.
        return this.min + Math.trunc((tick * (this.max - this.min)) / Math.max(1, this.tickCount - 1));
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        if (!this.isOverChildren) this.drawScale(surface);
    }

    override drawOver(surface: Surface): void {
        if (this.isOverChildren) this.drawScale(surface);
    }

    private drawScale(surface: Surface): void {
        const drawMain = () => (this.isRound ? this.drawRoundMain(surface) : this.drawStraightMain(surface));
        if (this.drawsTicksOnTop) drawMain();
        for (let tick = this.firstSeenTick; tick < this.tickCount; tick++) this.drawTick(surface, tick);
        if (!this.drawsTicksOnTop) drawMain();
    }

    /** Ticks as large as the scale cover each other: thousands of them would only take time. */
    private get firstSeenTick(): number {
        const reach = this.contentWidth + this.contentHeight;
        // Length and width are capped at the content's width plus height, so huge styles don't
        // count for more than could be seen. With a reach of 200 and both at least that large, a
        // tick covers 40000 pixels and the last 420 are drawn; of 1000 ticks the loop starts at
        // 580. Ordinary ticks are so small that it starts at 0.
        const sizes = [Part.items, Part.indicator].map(part => Math.min(this.style('length', part), reach) * Math.min(lineLookOf(this, part).width, reach));
        return Math.max(0, this.tickCount - Math.ceil(MOST_PIXELS / Math.max(1, ...sizes)));
    }

    private lineOf(part: number, section: ScaleSection | undefined): LineLook {
        return { ...withSection(lineLookOf(this, part), section, 'line', part), roundStart: false, roundEnd: false };
    }

    /** Major ticks are the indicator, the others are items. */
    private partOf(tick: number): number {
        return this.majorEvery > 0 && tick % this.majorEvery === 0 ? Part.indicator : Part.items;
    }

    private drawTick(surface: Surface, tick: number): void {
        const part = this.partOf(tick);
        const isMajor = part === Part.indicator;
        const value = this.valueAt(tick);
        const length = this.style('length', part);
        const { from, to } = this.isRound ? this.roundTick(tick, length) : this.straightTick(tick, length);
        drawLine(surface, from, to, this.lineOf(part, this.sectionAt(value)));
        // Only major ticks get here, so the division is whole: with `majorEvery` at 5, ticks 0, 5
        // and 10 take texts 0, 1 and 2.
        if (isMajor && this.showsLabels)
            this.drawLabel(surface, this.texts ? (this.texts[tick / this.majorEvery] ?? '') : String(value), tick, to, length, value);
    }

    /** Where the line of a straight scale lies, and to which side its ticks go. */
    private get straightLine() {
        // `at` is the coordinate that all points of the line share: x for vertical scales, y for
        // horizontal ones. `side` is -1 for ticks that go left or up and 1 for right or down.
        const { contentArea: area, mode } = this;
        const half = lineLookOf(this).width >> 1;
        if (mode === ScaleMode.verticalLeft) return { isVertical: true, at: area.x2, side: -1 };
        if (mode === ScaleMode.verticalRight) return { isVertical: true, at: area.x1, side: 1 };
        return mode === ScaleMode.horizontalTop ? { isVertical: false, at: area.y2 + half, side: -1 } : { isVertical: false, at: area.y1 + half, side: 1 };
    }

    private straightTick(tick: number, length: number): { from: Point; to: Point } {
        const { contentArea: area, tickCount } = this;
        const { isVertical, at, side } = this.straightLine;
        const whole = isVertical ? this.contentHeight : this.contentWidth;
        // The last tick is pulled back by one pixel to stay within the content. Over 100 pixels
        // with 11 ticks, tick 5 lies at 50 and tick 10 at 99. Vertical scales count this distance
        // upwards from the bottom.
        const along = Math.trunc((tick * whole) / Math.max(1, tickCount - 1)) - (tick === tickCount - 1 ? 1 : 0);
        if (isVertical) return { from: { x: at, y: area.y2 - along }, to: { x: at + side * length, y: area.y2 - along } };
        return { from: { x: area.x1 + along, y: at }, to: { x: area.x1 + along, y: at + side * length } };
    }

    /** The point of a round scale that belongs to a tick, at a distance from its circle. */
    private onCircle(tick: number, distance: number): Point {
        const { center, radius } = circleIn(this);
        // This angle keeps its fraction, unlike those of section arcs and needles, which are cut
        // to whole degrees.
        const angle = this.rotation + (tick * this.angleRange) / Math.max(1, this.tickCount - 1);
        const reach = radius + (this.mode === ScaleMode.roundInner ? -distance : distance);
        // Only what isn't turned at all isn't rounded.
        return angle % 360 === 0 ? { x: center.x + reach, y: center.y } : turned(center, reach, angle);
    }

    private roundTick(tick: number, length: number): { from: Point; to: Point } {
        // The sign makes ticks start at the same inner edge in both modes, because `onCircle`
        // subtracts the distance for inner scales and adds it for outer ones. With a line width of
        // 2 and ticks of 10, both start at radius - 2; inner ones end at radius - 12, outer ones
        // at radius + 8.
        const inset = lineLookOf(this).width * (this.mode === ScaleMode.roundInner ? 1 : -1);
        return { from: this.onCircle(tick, inset), to: this.onCircle(tick, inset + length) };
    }

    /** A text stands at the end of its tick; round scales leave a gap for it. */
    private drawLabel(surface: Surface, text: string, tick: number, end: Point, length: number, value: number): void {
        // The section's font must be in the look before the text is measured, or the label would
        // be placed by the wrong size.
        const look = labelWithSection(textLookOf(this, Part.indicator), this.sectionAt(value));
        const characters = toCharacters(text);
        const { width, height } = measureText(characters.codes, look, Infinity);
        const { mode } = this;
        const place = this.isRound ? this.onCircle(tick, length + LABEL_GAP) : end;
        // The text is first centred on its place. Straight modes then replace one coordinate so
        // that the text begins where the tick ends, and stay centred in the other direction.
        let x = place.x - (width >> 1);
        let y = place.y - (height >> 1);
        if (mode === ScaleMode.verticalLeft) x = end.x - width;
        if (mode === ScaleMode.verticalRight) x = end.x;
        if (mode === ScaleMode.horizontalTop) y = end.y - height;
        if (mode === ScaleMode.horizontalBottom) y = end.y;
        drawText(surface, areaAt(x, y, width + 1, height), characters, look);
    }

    private drawStraightMain(surface: Surface): void {
        const { contentArea: area } = this;
        const { isVertical, at } = this.straightLine;
        const look = lineLookOf(this);
        // The horizontal line starts half a major tick earlier, so that it reaches the outer edge
        // of a major tick at its start.
        const overhang = this.style('line_width', Part.indicator) >> 1;
        if (isVertical) drawLine(surface, { x: at, y: area.y1 }, { x: at, y: area.y2 + 1 }, look);
        else drawLine(surface, { x: area.x1 - overhang, y: at }, { x: area.x2, y: at }, look);
        for (const section of this.sections) {
            // A section of a straight scale runs from its first tick to its last, not to its exact
            // bounds. With ticks at each 10, a section from 12 to 47 is drawn from 20 to 40, and
            // one that contains no tick is left out.
            const ticks = Array.from({ length: this.tickCount }, (_, tick) => tick).filter(tick => this.valueAt(tick) >= section.min && this.valueAt(tick) <= section.max);
            if (ticks.length === 0) continue;
            // Half the width of each end tick, as the section styles it, is added so that the line
            // covers the outer edges of both ticks.
            const [start, end] = [ticks[0]!, ticks.at(-1)!].map(tick => ({ ...this.straightTick(tick, 0).from, half: this.lineOf(this.partOf(tick), section).width >> 1 }));
            const [from, to] = isVertical
                ? [{ x: at, y: start!.y + start!.half }, { x: at, y: end!.y - end!.half }]
                : [{ x: start!.x - start!.half, y: at }, { x: end!.x + end!.half, y: at }];
            drawLine(surface, from, to, this.lineOf(Part.main, section));
        }
    }

    private drawRoundMain(surface: Surface): void {
        const { center, radius } = circleIn(this);
        const look = arcLookOf(this, Part.main);
        // Bounds outside the scale stop at its ends. On the default scale, a section from 20 to 50
        // runs from 135 + 54 = 189 to 270 degrees.
        const angleOf = (value: number) => this.rotation + Math.trunc((clamp(value - this.min, 0, this.max - this.min) * this.angleRange) / Math.max(1, this.max - this.min));
        drawArc(surface, center, radius, this.rotation, this.rotation + this.angleRange, look);
        for (const section of this.sections)
            drawArc(surface, center, radius, angleOf(section.min), angleOf(section.max), withSection(look, section, 'arc', Part.main));
    }

    /** Lets a line or a picture in the scale point to a value. A length below 0 is what the needle lacks to the edge. */
    setNeedle(needle: Line | Image, length: number, value: number): void {
        if (!this.isRound) return;
        const range = this.max - this.min;
        const angle = this.rotation + Math.trunc((clamp(value - this.min, 0, range) * this.angleRange) / Math.max(1, range));
        // An image is just turned, in tenths of a degree; `length` has no effect on it.
        if (!(needle instanceof Line)) return needle.set({ rotation: angle * 10 });
        needle.align(1, 0, 0);
        // LVGL looks at the size that the scale was given, and at no other.
        const [width, height] = [this.style('width'), this.style('height')];
        // Otherwise the line keeps the points it had, though it has already been aligned.
        if (width !== height || this.isAutomatic('width')) return;
        const radius = Math.trunc(width / 2);
        // With a radius of 50, a length of -10 gives 40, and 80 is cut to 50. At -60 the sum is
        // below 0, so the tip falls on the centre.
        const tip = turned({ x: radius, y: radius }, clamp(length < 0 ? radius + length : length, 0, radius), angle);
        needle.setPoints([{ x: radius, y: radius }, tip]);
    }
}
