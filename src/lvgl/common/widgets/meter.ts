/*
 * Draws a round instrument from scales and the indicators that belong to them. Scales and
 * indicators are plain data held in two lists: adding one asks for a redraw, but a later change to
 * their fields does not, so whoever makes it must invalidate the meter. A draw goes from back to
 * front: the box, arc indicators, ticks with their labels, needles, and last the piece in the
 * middle. Values become angles through the scale of each indicator, while ticks spread evenly over
 * the range and ask the indicators for colour and width.
 */
import { Part } from '../constants/codes.ts';
import { drawArc } from '../draw/arc.ts';
import { areaAt } from '../draw/area.ts';
import { drawImage, type ImageSource } from '../draw/image.ts';
import { drawLine, type Point } from '../draw/line.ts';
import { mixColors, type Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import { drawPart, opacityOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { sizeOfText, write } from '../objects/write.ts';
import { circleIn } from './arc.ts';
import { imageLookOf } from './image.ts';
import { lineLookOf } from './line.ts';
import { turned } from './turned.ts';

export class MeterScale {
    min = 0;
    max = 100;
    angleRange = 270;
    rotation = 135;
    ticks = { count: 6, width: 2, length: 8, color: 0 };
    /**
     * With `every` at 0 no tick is major and no label is drawn. Otherwise tick 0 is major, and
     * then each tick whose index divides by `every`.
     */
    majorTicks = { every: 0, width: 0, length: 0, color: 0, labelGap: 0 };

    /**
     * Values outside the scale stop at its ends. With the defaults, 50 gives 135 + trunc(50 * 270
     * / 100) = 270 degrees. The divisor is at least 1, so a scale whose min equals its max yields
     * its rotation and not NaN.
     */
    angleOf(value: number): number {
        const inside = Math.max(this.min, Math.min(this.max, value));
        return this.rotation + Math.trunc(((inside - this.min) * this.angleRange) / Math.max(1, this.max - this.min));
    }
}

interface Kinds {
    /**
     * For lines and arcs, `radius` is a change to the radius of the meter's own circle, so -10
     * ends ten pixels inside it.
     */
    line: { width: number; color: number; radius: number };
    image: { source: ImageSource; pivot: Point };
    arc: { width: number; color: number; radius: number };
    /**
     * `isLocal` spreads the two colours between the indicator's start and end instead of over the
     * whole scale. `widthChange` is added to the width that the tick already has.
     */
    ticks: { colorStart: number; colorEnd: number; isLocal: boolean; widthChange: number };
}

/** What a meter is about to write at a tick: whoever hears of it can change the text. */
export interface TickLabel {
    tick: number;
    text: string;
}

/** Something on a scale that shows one value, or two. */
export class MeterIndicator {
    /**
     * Arcs and ticks use both values, a needle only `end`.
     */
    start = 0;
    end = 0;

    constructor(
        readonly scale: MeterScale,
        readonly look: Partial<Kinds>
    ) {}
}

/**
 * Degrees grow clockwise from the right, since y grows downwards. Fractions are kept here; callers
 * that need whole pixels cut them off themselves.
 */
const at = (center: Point, radius: number, angle: number): Point => ({
    x: center.x + radius * Math.cos((angle * Math.PI) / 180),
    y: center.y + radius * Math.sin((angle * Math.PI) / 180)
});

/** A round instrument with scales and needles; only version 8 has it. */
export class Meter extends LvObject {
    readonly scales: MeterScale[] = [];
    private readonly indicators: MeterIndicator[] = [];

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'meter');
    }

    addScale(): MeterScale {
        const scale = new MeterScale();
        this.scales.push(scale);
        this.invalidate();
        return scale;
    }

    addIndicator(scale: MeterScale, look: Partial<Kinds>): MeterIndicator {
        const indicator = new MeterIndicator(scale, look);
        this.indicators.push(indicator);
        this.invalidate();
        return indicator;
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { radius, center } = circleIn(this);
        // Arcs have a pass of their own before the scales, so that ticks, labels and needles of
        // all indicators lie over them.
        for (const { scale, look, start, end } of this.indicators) {
            if (!look.arc) continue;
            const { width, color, radius: change } = look.arc;
            drawArc(surface, center, radius + change, scale.angleOf(start), scale.angleOf(end), {
                width,
                color,
                opa: opacityOf(this, Part.main),
                isRounded: this.style('arc_rounded', Part.items) !== 0
            });
        }
        for (const scale of this.scales) this.drawScale(surface, scale);
        for (const indicator of this.indicators) this.drawNeedle(surface, indicator);
        const width = this.style('width', Part.indicator) >> 1;
        const height = this.style('height', Part.indicator) >> 1;
        drawPart(surface, this, Part.indicator, { x1: center.x - width, x2: center.x + width, y1: center.y - height, y2: center.y + height });
    }

    private drawScale(surface: Surface, scale: MeterScale): void {
        const { radius, center } = circleIn(this);
        const { ticks, majorTicks, min, max } = scale;
        const look = lineLookOf(this, Part.items);
        // A scale with fewer than two ticks draws none, which also keeps the divisions by `count -
        // 1` below from dividing by zero.
        for (let i = 0; i < ticks.count && ticks.count > 1; i++) {
            const isMajor = majorTicks.every > 0 && i % majorTicks.every === 0;
            const value = min + Math.trunc((i * (max - min)) / (ticks.count - 1));
            const tick = isMajor ? majorTicks : ticks;
            const { color, width } = this.colorTick(scale, value, tick);
            // The angle is cut to a tenth of a degree and comes from the index, not from the
            // truncated value, so ticks stay evenly spaced. Six ticks over 270 degrees from 135
            // stand at 135, 189, 243 and so on up to 405.
            const angle = Math.trunc((i * scale.angleRange * 10) / (ticks.count - 1)) / 10 + scale.rotation;
            drawLine(surface, at(center, radius, angle), at(center, radius - tick.length, angle), {
                ...look,
                color,
                width,
                roundStart: false,
                roundEnd: false
            });
            if (!isMajor) continue;
            const label: TickLabel = { tick: i, text: String(value) };
            // The text is read from `label` again after the event, so a listener has to change
            // this very object. The place of the label is not affected by it.
            this.send('DRAW_PART_BEGIN', label);
            this.drawLabel(surface, label.text, turned(center, radius - tick.length - majorTicks.labelGap, angle));
        }
    }

    /** Indicators may give the ticks between their values another colour and width. */
    private colorTick(scale: MeterScale, value: number, { color, width }: { color: number; width: number }): { color: number; width: number } {
        // Indicators apply in the order they were added: width changes add up, while the last
        // matching one decides the colour. Both ends of its range count as inside.
        for (const { scale: own, look, start, end } of this.indicators) {
            if (own !== scale || !look.ticks || value < start || value > end) continue;
            const { colorStart, colorEnd, isLocal, widthChange } = look.ticks;
            const [from, to] = isLocal ? [start, end] : [scale.min, scale.max];
            width += widthChange;
            // The weight runs from 0 at `from` to 255 at `to`. For a local range of 20 to 60, the
            // value 40 gives trunc(20 * 255 / 40) = 127.
            color = mixColors(colorEnd, colorStart, Math.trunc(((value - from) * 255) / Math.max(1, to - from)));
        }
        return { color, width };
    }

    private drawLabel(surface: Surface, text: string, place: Point): void {
        const { width, height } = sizeOfText(this, Part.ticks, text);
        write(surface, this, Part.ticks, areaAt(place.x - (width >> 1), place.y - (height >> 1), width + 1, height), text);
    }

    private drawNeedle(surface: Surface, { scale, look, end }: MeterIndicator): void {
        const { radius, center } = circleIn(this);
        const angle = scale.angleOf(end);
        if (look.line) {
            const line = lineLookOf(this, Part.items);
            // The tip is computed around zero and truncated before the centre is added, so it
            // rounds towards the centre on all sides. With the centre at 100, an offset of -10.7
            // gives 90; truncating the sum would give 89.
            const tip = at({ x: 0, y: 0 }, radius + look.line.radius, angle);
            drawLine(
                surface,
                center,
                { x: center.x + Math.trunc(tip.x), y: center.y + Math.trunc(tip.y) },
                { ...line, color: look.line.color, width: look.line.width }
            );
        }
        if (look.image) {
            // The image is placed so that its pivot falls on the centre of the meter, and turns
            // around it. Image rotation counts tenths of a degree, hence the factor 10.
            const { source, pivot } = look.image;
            drawImage(surface, center.x - pivot.x, center.y - pivot.y, source.surface, { ...imageLookOf(this, Part.items), rotation: angle * 10, pivot });
        }
    }
}
