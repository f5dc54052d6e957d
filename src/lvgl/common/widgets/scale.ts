import { DPI, Flag, Part } from '../constants/codes.ts';
import type { StyleName, StyleValue } from '../constants/style-properties.ts';
import { drawArc } from '../draw/arc.ts';
import { areaAt } from '../draw/area.ts';
import { drawLine, type LineLook, type Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { TextLook } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import { LvObject } from '../objects/object.ts';
import type { Style } from '../objects/style.ts';
import { sizeOfText, textLookOf, write } from '../objects/write.ts';
import { arcLookOf } from './arc.ts';
import type { Image } from './image.ts';
import { Line, lineLookOf } from './line.ts';

export const ScaleMode = { horizontalTop: 0, horizontalBottom: 1, verticalLeft: 2, verticalRight: 4, roundInner: 8, roundOuter: 16 } as const;
const LABEL_GAP = 15;

/** A part of a scale with styles of its own. */
export class ScaleSection {
    min = 0;
    max = 0;
    readonly styles = new Map<number, Style>();

    value<Name extends StyleName>(name: Name, part: number): StyleValue<Name> | undefined {
        return this.styles.get(part)?.values[name] as StyleValue<Name> | undefined;
    }
}

const at = (center: Point, radius: number, angle: number): Point => ({ x: center.x + radius * Math.cos((angle * Math.PI) / 180), y: center.y + radius * Math.sin((angle * Math.PI) / 180) });

/** Ticks with numbers along a line or a circle. */
export class Scale extends LvObject {
    mode: number = ScaleMode.horizontalBottom;
    min = 0;
    max = 100;
    tickCount = 11;
    majorEvery = 5;
    showsLabels = true;
    angleRange = 270;
    rotation = 135;
    texts: string[] | undefined;
    drawsTicksOnTop = false;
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

    set(changes: Partial<Pick<Scale, 'mode' | 'min' | 'max' | 'tickCount' | 'majorEvery' | 'showsLabels' | 'angleRange' | 'rotation' | 'texts' | 'drawsTicksOnTop'>>): void {
        Object.assign(this, changes);
        this.invalidate();
    }

    get isRound() {
        return this.mode === ScaleMode.roundInner || this.mode === ScaleMode.roundOuter;
    }

    addSection(): ScaleSection {
        const section = new ScaleSection();
        this.sections.push(section);
        return section;
    }

    override get extraSize(): number {
        return Math.max(super.extraSize, this.style('length', Part.indicator), 100);
    }

    private sectionAt(value: number): ScaleSection | undefined {
        return this.sections.findLast(({ min, max }) => value >= min && value <= max);
    }

    private valueAt(tick: number): number {
        return this.min + Math.trunc((tick * (this.max - this.min)) / Math.max(1, this.tickCount - 1));
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const drawMain = () => (this.isRound ? this.drawRoundMain(surface) : this.drawStraightMain(surface));
        if (this.drawsTicksOnTop) drawMain();
        for (let tick = 0; tick < this.tickCount; tick++) this.drawTick(surface, tick);
        if (!this.drawsTicksOnTop) drawMain();
    }

    private lineOf(part: number, value: number): LineLook {
        const section = this.sectionAt(value);
        const look = lineLookOf(this, part);
        return {
            ...look,
            width: section?.value('line_width', part) ?? look.width,
            color: section?.value('line_color', part) ?? look.color,
            opa: section?.value('line_opa', part) ?? look.opa,
            roundStart: false,
            roundEnd: false
        };
    }

    private get circle() {
        const { contentArea: area } = this;
        const radius = Math.trunc(Math.min(this.contentWidth, this.contentHeight) / 2);
        return { radius, center: { x: area.x1 + radius, y: area.y1 + radius } };
    }

    private drawTick(surface: Surface, tick: number): void {
        const isMajor = this.majorEvery > 0 && tick % this.majorEvery === 0;
        const part = isMajor ? Part.indicator : Part.items;
        const value = this.valueAt(tick);
        const length = this.style('length', part);
        const { from, to, label } = this.isRound ? this.roundTick(tick, length) : this.straightTick(tick, length);
        drawLine(surface, from, to, this.lineOf(part, value));
        if (isMajor && this.showsLabels) this.drawLabel(surface, this.texts ? (this.texts[tick / this.majorEvery] ?? '') : String(value), label, value);
    }

    private straightTick(tick: number, length: number): { from: Point; to: Point; label: Point } {
        const { contentArea: area, mode } = this;
        const width = lineLookOf(this).width;
        const isVertical = mode === ScaleMode.verticalLeft || mode === ScaleMode.verticalRight;
        const whole = isVertical ? this.contentHeight : this.contentWidth;
        const along = Math.trunc((tick * whole) / Math.max(1, this.tickCount - 1));
        if (isVertical) {
            const y = area.y2 - along;
            const x = mode === ScaleMode.verticalLeft ? area.x2 : area.x1;
            const side = mode === ScaleMode.verticalLeft ? -1 : 1;
            return { from: { x: x + side * (width >> 1), y }, to: { x: x + side * length, y }, label: { x: x + side * (length + LABEL_GAP), y } };
        }
        const x = area.x1 + along;
        const y = mode === ScaleMode.horizontalTop ? area.y2 : area.y1;
        const side = mode === ScaleMode.horizontalTop ? -1 : 1;
        return { from: { x, y }, to: { x, y: y + side * length }, label: { x, y: y + side * (length + LABEL_GAP) } };
    }

    private roundTick(tick: number, length: number): { from: Point; to: Point; label: Point } {
        const { center, radius } = this.circle;
        const angle = this.rotation + (tick * this.angleRange) / Math.max(1, this.tickCount - 1);
        const side = this.mode === ScaleMode.roundInner ? -1 : 1;
        return { from: at(center, radius, angle), to: at(center, radius + side * length, angle), label: at(center, radius + side * (length + LABEL_GAP), angle) };
    }

    private drawLabel(surface: Surface, text: string, place: Point, value: number): void {
        const { width, height } = sizeOfText(this, Part.indicator, text);
        const section = this.sectionAt(value);
        const look: TextLook = textLookOf(this, Part.indicator);
        const color = section?.value('text_color', Part.indicator) ?? look.color;
        write(surface, this, Part.indicator, areaAt(Math.trunc(place.x) - (width >> 1), Math.trunc(place.y) - (height >> 1), width + 1, height), text, { color });
    }

    private drawStraightMain(surface: Surface): void {
        const { contentArea: area, mode } = this;
        const look = lineLookOf(this);
        if (mode === ScaleMode.verticalLeft || mode === ScaleMode.verticalRight) {
            const x = mode === ScaleMode.verticalLeft ? area.x2 : area.x1;
            drawLine(surface, { x, y: area.y1 }, { x, y: area.y2 }, look);
        } else {
            const y = mode === ScaleMode.horizontalTop ? area.y2 : area.y1;
            drawLine(surface, { x: area.x1, y }, { x: area.x2, y }, look);
        }
    }

    private drawRoundMain(surface: Surface): void {
        const { center, radius } = this.circle;
        drawArc(surface, center, radius, this.rotation, this.rotation + this.angleRange, arcLookOf(this, Part.main));
    }

    /** Lets a line or a picture in the scale point to a value. */
    setNeedle(needle: Line | Image, length: number, value: number): void {
        this.engine.updateLayout();
        const angle = this.rotation + (Math.max(0, Math.min(this.max - this.min, value - this.min)) * this.angleRange) / Math.max(1, this.max - this.min);
        const { radius } = this.circle;
        const reach = length > 0 ? Math.min(length, radius) : radius + length;
        if (needle instanceof Line) {
            const tip = at({ x: radius, y: radius }, reach, angle);
            needle.align(1, 0, 0);
            needle.setPoints([
                { x: radius, y: radius },
                { x: Math.trunc(tip.x), y: Math.trunc(tip.y) }
            ]);
        } else needle.set({ rotation: Math.round(angle * 10) });
    }
}
