/*
 * Draws a tick box with a text beside it. The box takes its size from the line height of the font
 * plus the indicator's padding. The object sizes itself to its content by default, so selfWidth
 * and selfHeight measure the same parts that draw later places, and a change to one side needs the
 * same change on the other.
 */
import { BaseDirection, CONTENT, Flag, Part } from '../constants/codes.ts';
import { areaAt } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import { drawPart, extraSizeOf } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { sizeOfText, write } from '../objects/write.ts';

export class Checkbox extends LvObject {
    private value = 'Check box';

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'checkbox');
        this.flags |= Flag.checkable | Flag.scrollOnFocus;
        // The flag is taken away outside version 8 only.
        if (!engine.traits.isVersion8) this.flags &= ~Flag.scrollable;
    }

    override get joinsDefaultGroup() {
        return true;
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
        this.changed();
    }

    private get lineHeight() {
        return this.style('text_font').lineHeight;
    }

    /** The box is as high as the text, with its own padding. */
    private get boxSize() {
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`, Part.indicator);
        return { width: this.lineHeight + pad('left') + pad('right'), height: this.lineHeight + pad('top') + pad('bottom') };
    }

    override get selfWidth(): number {
        return this.boxSize.width + this.style('pad_column') + sizeOfText(this, Part.main, this.value).width;
    }
    override get selfHeight(): number {
        // The taller one decides, so a text of several lines can outgrow the box.
        return Math.max(this.boxSize.height, sizeOfText(this, Part.main, this.value).height);
    }

    override get extraSize(): number {
        // The indicator may draw beyond its own box, and that has to count for the whole object.
        return Math.max(super.extraSize, extraSizeOf(this, Part.indicator));
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { x1, x2, y1 } = this.contentArea;
        const { width, height } = this.boxSize;
        const text = sizeOfText(this, Part.main, this.value);
        const gap = this.style('pad_column');
        const isBackwards = this.style('base_dir') === BaseDirection.rightToLeft;
        // The right edge x2 is itself part of the area, hence the 1: with x2 = 99 and a width of
        // 20, the box covers 80 to 99.
        const boxLeft = isBackwards ? x2 - width + 1 : x1;
        drawPart(surface, this, Part.indicator, areaAt(boxLeft, y1, width, height));
        const textLeft = isBackwards ? boxLeft - gap - text.width : boxLeft + width - 1 + gap;
        // Centres the first line on the box, not the whole text. The difference is the box's
        // vertical padding, so paddings of 3 and 5 move the text down by 4.
        write(surface, this, Part.main, areaAt(textLeft, y1 + Math.trunc((height - this.lineHeight) / 2), text.width + 1, text.height), this.value);
    }
}
