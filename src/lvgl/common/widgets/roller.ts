import { CONTENT, DPI, Flag, Part } from '../constants/codes.ts';
import { type Area, intersect } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import { TextAlign } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { drawPart } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { alignOf, sizeOfText, textStyleOf, write } from '../objects/write.ts';
import { choiceStepOf } from './key-steps.ts';
import { Label } from './label.ts';

export const RollerMode = { normal: 0, infinite: 1 } as const;
/** How often an endless roller repeats its options. */
const PAGES = 7;

/** The options without those in the selected band, which are drawn there in their own style. */
class RollerLabel extends Label {
    override draw(surface: Surface): void {
        const band = (this.parent as Roller).selectedArea;
        const { clip } = surface;
        surface.within({ ...clip, y2: band.y1 - 1 }, () => super.draw(surface));
        surface.within({ ...clip, y1: band.y2 + 1 }, () => super.draw(surface));
    }
}

export class Roller extends LvObject {
    private readonly label: Label;
    private items: string[] = ['Option 1', 'Option 2', 'Option 3', 'Option 4', 'Option 5'];
    private index = 0;
    private mode: number = RollerMode.normal;
    /** The middle option, between two while it moves; in thousandths. */
    private shown = 0;
    /** Where the finger was last, and whether it has moved since it came down. */
    private touch = { y: 0, isTurning: false };

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'roller');
        this.flags &= ~(Flag.scrollable | Flag.scrollChainVer);
        this.label = new RollerLabel(engine, this);
        this.setOptions(this.items.join('\n'), RollerMode.normal);
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get defaultWidth() {
        return CONTENT;
    }
    override get defaultHeight() {
        return DPI;
    }

    get options() {
        return this.items.join('\n');
    }

    setOptions(options: string, mode: number): void {
        this.items = options.split('\n');
        this.mode = mode;
        this.label.text = mode === RollerMode.infinite ? Array<string>(PAGES).fill(options).join('\n') : options;
        this.select(0, false);
        this.changed();
    }

    get selected() {
        return this.index % this.items.length;
    }

    select(index: number, isAnimated: boolean): void {
        const last = this.items.length - 1;
        const chosen = Math.max(0, Math.min(last, index));
        this.index = this.mode === RollerMode.infinite ? Math.trunc(PAGES / 2) * this.items.length + chosen : chosen;
        const { clock } = this.engine;
        const apply = (value: number) => this.show(value);
        clock.stop(this, 'select');
        if (isAnimated)
            clock.animate(this, 'select', {
                from: this.shown,
                to: this.index * 1000,
                duration: this.style('anim_duration'),
                path: this.engine.paths.easeOut,
                apply
            });
        else apply(this.index * 1000);
    }

    private show(value: number): void {
        this.shown = value;
        this.engine.needLayout(this);
        this.invalidate();
    }

    override get isEditable() {
        return true;
    }

    /** A finger turns the roller or taps an option; a key chooses the next one. */
    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        if (name === 'KEY') {
            const steps = choiceStepOf(event);
            if (steps) this.turnTo(this.index + steps);
            return;
        }
        const isTouch = name === 'PRESSED' || name === 'PRESSING' || name === 'RELEASED';
        const place = placeOf(event);
        if (!isTouch || !place) return;
        const { y } = place;
        const { font, lineSpace } = textStyleOf(this);
        const height = font.lineHeight + lineSpace;
        if (name === 'PRESSED') this.touch = { y, isTurning: false };
        else if (name === 'RELEASED')
            this.turnTo(this.touch.isTurning ? Math.round(this.shown / 1000) : this.index + Math.round((y - this.area.y1 - this.height / 2) / height));
        else if (y !== this.touch.y) {
            this.engine.clock.stop(this, 'select');
            this.show(this.shown - ((y - this.touch.y) * 1000) / height);
            this.touch = { y, isTurning: true };
        }
    }

    /** Comes to rest at a row. An endless roller goes on from the same option in its middle. */
    private turnTo(row: number): void {
        const before = this.selected;
        const count = this.items.length;
        const index = this.mode === RollerMode.infinite ? ((row % count) + count) % count : row;
        if (this.mode === RollerMode.infinite) this.shown += (Math.trunc(PAGES / 2) * count + index - row) * 1000;
        this.select(index, true);
        if (this.selected !== before) this.send('VALUE_CHANGED');
    }

    setVisibleRows(rows: number): void {
        const { font, lineSpace } = textStyleOf(this);
        this.setStyle('height', (font.lineHeight + lineSpace) * rows + 2 * this.borderWidth);
    }

    override get selfWidth(): number {
        return Math.max(sizeOfText(this, Part.main, this.options).width, sizeOfText(this, Part.selected, this.options).width);
    }

    /** The chosen option stands in the middle. */
    override arrange(): void {
        const { font, lineSpace } = textStyleOf(this);
        const align = alignOf(this);
        const rest = this.contentWidth - this.label.width;
        const y = Math.trunc(this.contentHeight / 2) - Math.trunc(font.lineHeight / 2) - Math.trunc((this.shown * (font.lineHeight + lineSpace)) / 1000);
        this.label.setPosition(align === TextAlign.center ? Math.trunc(rest / 2) : align === TextAlign.right ? rest : 0, y);
    }

    get selectedArea(): Area {
        const { font, lineSpace } = textStyleOf(this);
        const height = Math.trunc((font.lineHeight + this.style('text_font', Part.selected).lineHeight) / 2) + lineSpace;
        const y1 = this.area.y1 + Math.trunc(this.height / 2) - Math.trunc(height / 2);
        return { x1: this.area.x1, x2: this.area.x2, y1, y2: y1 + height };
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        drawPart(surface, this, Part.selected, this.selectedArea);
    }

    override drawOver(surface: Surface): void {
        const { label } = this;
        const normal = textStyleOf(this);
        const font = this.style('text_font', Part.selected);
        const middle = this.area.y1 + Math.trunc(this.height / 2);
        // A larger font for the chosen option needs the whole text to lie accordingly higher.
        const lines = label.text.split('\n').length;
        const height = lines * (font.lineHeight + normal.lineSpace) - normal.lineSpace;
        const correction = Math.trunc((font.lineHeight - normal.font.lineHeight) / 2);
        const y1 = middle + Math.trunc(((label.area.y1 - middle) / label.height) * (height - correction)) - correction;
        const { x1, x2 } = this.contentArea;
        surface.within(intersect(this.selectedArea, this.area), () =>
            write(surface, this, Part.selected, { x1, x2, y1, y2: y1 + height }, label.text, { maxWidth: Infinity, lineSpace: normal.lineSpace })
        );
    }
}
