/*
 * Shows the chosen option of a text with one option per line, and opens a list of them that lies
 * on the screen and not inside the drop-down. The drop-down owns the list for its whole life and
 * shows or hides it through the hidden flag, which is also how it knows whether it is open. Arrow
 * keys move the mark, and only letting go or a touch in the list takes it over. The list finds its
 * rows by the line height of its label, in drawing, touching and scrolling alike.
 */
import { Align, BaseDirection, CONTENT, Direction, DPI, Flag, Part, State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import { areaAt, intersect } from '../draw/area.ts';
import { drawImage, type ImageSource } from '../draw/image.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { alignTo } from '../objects/align-to.ts';
import { drawPart } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { scrollTo } from '../objects/scroll-to.ts';
import { sizeOfText, textStyleOf, write } from '../objects/write.ts';
import { imageLookOf } from './image.ts';
import { choiceStepOf } from './key-steps.ts';
import { Label } from './label.ts';

const DOWN = '\uf078';

/** The list that a drop-down opens. */
export class DropdownList extends LvObject {
    readonly label: Label;
    /** The option under the finger. */
    private pressed: number | undefined;

    constructor(
        engine: Engine,
        private readonly owner: Dropdown
    ) {
        super(engine, owner.screen, 'dropdown.list');
        // A touch on the list must not take the focus from the drop-down, which would close the
        // list on DEFOCUSED. The screen's layout must not place it either, as open does that.
        this.flags = (this.flags & ~Flag.clickFocusable) | Flag.ignoreLayout;
        this.label = new Label(engine, this);
    }

    /** Marks the chosen option over the whole width, and the one under the finger. */
    override drawOver(surface: Surface): void {
        const { highlightsSelected, selected } = this.owner;
        const { pressed } = this;
        // An option that is both pressed and highlighted is left to the next line, which draws it
        // once with both states.
        if (pressed !== undefined && (pressed !== selected || !highlightsSelected)) this.drawOption(surface, pressed, State.pressed);
        if (highlightsSelected) this.drawOption(surface, selected, State.checked | (pressed === selected ? State.pressed : 0));
    }

    private drawOption(surface: Surface, index: number, state: number): void {
        const { font, lineSpace } = textStyleOf(this.label);
        const height = font.lineHeight + lineSpace;
        // Each row takes half the line space above and below its text. With a line height of 20
        // and a space of 10, row 2 covers 55 to 84 below the top of the label.
        const y1 = this.label.area.y1 + index * height - Math.trunc(lineSpace / 2);
        const area = { x1: this.area.x1, x2: this.area.x2, y1, y2: y1 + height - 1 };
        const own = this.state;
        // The styles depend on the state, so the list takes on the option's state while the row is
        // drawn and gets its own back afterwards.
        this.state |= state;
        surface.within(intersect(area, { ...this.area, y1: this.area.y1 + this.borderWidth, y2: this.area.y2 - this.borderWidth }), () => {
            drawPart(surface, this, Part.selected, area);
            // Writes the text of all options again in the selected style, at the place of the
            // label; the clip to the row lets only this option show.
            write(surface, this, Part.selected, this.label.area, this.label.text, { lineSpace: this.style('text_line_space') });
        });
        this.state = own;
    }

    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        const place = placeOf(event);
        if (name === 'PRESSED' && place) this.press(this.optionAt(place.y));
        else if (name === 'SCROLL_BEGIN') this.press(undefined);
        else if (name === 'RELEASED' && place && !this.engine.inputs.scrolledObject) {
            this.press(undefined);
            // The index can lie outside the options when the finger is beside the text; the owner
            // limits it.
            this.owner.choose(this.optionAt(place.y));
        }
    }

    private press(option: number | undefined): void {
        this.pressed = option;
        this.invalidate();
    }

    private optionAt(y: number): number {
        const { font, lineSpace } = textStyleOf(this.label);
        // The reverse of the rows in drawOption: with a line height of 20 and a space of 10, 54
        // below the label's top gives 59 / 30, so option 1, and 55 gives option 2.
        return Math.trunc((y - this.label.area.y1 + (lineSpace >> 1)) / (font.lineHeight + lineSpace));
    }
}

export class Dropdown extends LvObject {
    private items = 'Option 1\nOption 2\nOption 3';
    /** The option that is marked in the list, and the one that the drop-down shows until another is taken. */
    private marked = 0;
    /**
     * Differs from the mark only while somebody moves in the list without having taken anything.
     */
    private taken = 0;
    private fixedText: string | undefined;
    symbol: ImageSource | string | undefined = DOWN;
    direction: number = Direction.bottom;
    highlightsSelected = true;
    private readonly list: DropdownList;

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'dropdown') {
        super(engine, parent, kind);
        this.flags |= Flag.scrollOnFocus;
        this.list = new DropdownList(engine, this);
        this.list.setFlag(Flag.hidden, true);
        this.list.label.text = this.items;
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get defaultWidth() {
        return DPI;
    }
    override get defaultHeight() {
        return CONTENT;
    }

    get listObject() {
        return this.list;
    }

    get options() {
        return this.items;
    }
    set options(options: string) {
        this.items = options;
        this.list.label.text = options;
        // New options start again at the first one, through the setter, so that mark and taken
        // option both fit the new text.
        this.selected = 0;
    }

    get selected() {
        // Gives the mark, so while the list is open it already follows the arrows, ahead of the
        // text on the drop-down.
        return this.marked;
    }
    set selected(index: number) {
        this.mark(index);
        this.taken = this.marked;
        this.changed();
    }

    private mark(index: number): void {
        // Keeps the index within the options: of three, 7 becomes 2 and -1 becomes 0. An empty
        // text still splits into one option, so 0 always fits.
        this.marked = Math.max(0, Math.min(this.items.split('\n').length - 1, index));
        this.list.invalidate();
        if (this.isOpen) this.showMarked();
    }

    private showMarked(): void {
        const { label, contentHeight } = this.list;
        const { font, lineSpace } = textStyleOf(label);
        // Only a list that was cut needs scrolling; the marked row is then brought to the top.
        if (label.height > contentHeight) scrollTo(this.list, 0, this.marked * (font.lineHeight + lineSpace), false);
    }

    private get selectedText() {
        return this.items.split('\n')[this.taken] ?? '';
    }

    get text() {
        return this.fixedText;
    }
    set text(text: string | undefined) {
        this.fixedText = text;
        this.changed();
    }

    override get selfHeight(): number {
        return this.style('text_font').lineHeight;
    }

    get isOpen() {
        return !this.list.has(Flag.hidden);
    }

    open(): void {
        const { list, engine } = this;
        const { label } = list;
        this.setState(State.checked, true);
        // Put at the end of the screen's children, the list lies over the others, also over those
        // added since it was last open.
        list.moveInto(this.screen, this.screen.children.length);
        list.setFlag(Flag.hidden, false);
        // The list is first measured by its content, as a width from the last opening would hide
        // what it needs now.
        list.setStyle('width', CONTENT);
        engine.updateLayout(this);
        const isVertical = this.direction === Direction.top || this.direction === Direction.bottom;
        if (isVertical && list.width <= this.width) list.setStyle('width', this.width);

        const { direction, height } = this.fit(label.height + list.space('top') + list.space('bottom'));
        // The height has to be laid out before showMarked, which compares it with that of the
        // label.
        list.setStyle('height', height);
        engine.updateLayout(this);
        this.showMarked();
        const places: { [direction: number]: number } = {
            [Direction.bottom]: Align.outBottomLeft,
            [Direction.top]: Align.outTopLeft,
            [Direction.left]: Align.outLeftTop,
            [Direction.right]: Align.outRightTop
        };
        alignTo(list, this, places[direction]!, 0, 0);
        engine.updateLayout(this);
        // A list at the side is pushed up until it ends on the last row: on a screen 240 high, one
        // that ends at 250 moves up by 11 to 239.
        if (!isVertical && list.area.y2 >= engine.height) list.setStyle('y', list.style('y') - (list.area.y2 - engine.height) - 1);
        this.send('READY');
    }

    /** A list that is too long for its side goes where there is more room, and is cut there. */
    private fit(needed: number): { direction: number; height: number } {
        const { area, direction, engine } = this;
        const above = area.y1 - 1;
        const below = engine.height - area.y2 - 1;
        // On a screen 240 high, a drop-down from 150 to 179 has 60 rows below and 149 above. A
        // list of 100 goes above in full height; one of 180 goes there too, cut to 149. With equal
        // room it keeps its side.
        if (direction === Direction.bottom && area.y2 + needed > engine.height) {
            return area.y1 > engine.height - area.y2
                ? { direction: Direction.top, height: Math.min(needed, above) }
                : { direction, height: Math.min(needed, below) };
        }
        if (direction === Direction.top && area.y1 - needed < 0) {
            return area.y1 < engine.height - area.y2
                ? { direction: Direction.bottom, height: Math.min(needed, below) }
                : { direction, height: Math.min(needed, above) };
        }
        return { direction, height: needed };
    }

    close(): void {
        // Every closing sends CANCEL, also after a choice and when the list was closed already.
        this.setState(State.checked, false);
        this.list.setFlag(Flag.hidden, true);
        this.send('CANCEL');
    }

    /** Closes the list without a choice. */
    private leave(): void {
        // The mark goes back first, so the next opening starts at the taken option.
        this.mark(this.taken);
        this.close();
    }

    override get isEditable() {
        return true;
    }

    /** The first arrow opens the list, others move in it; letting go takes what is marked. */
    override handle(event: LvEvent): void {
        super.handle(event);
        const { name, param } = event;
        const steps = choiceStepOf(event);
        if (steps) {
            if (this.isOpen) this.mark(this.marked + steps);
            else this.open();
        } else if (name === 'KEY' && param === Key.escape) this.leave();
        else if (name === 'RELEASED') this.letGo();
        else if (name === 'DEFOCUSED' || name === 'LEAVE') this.close();
        else if (name === 'FOCUSED' && this.engine.inputs.active?.kind === 'encoder') {
            // Whoever begins to edit sees the list.
            if (this.group?.isEditing) this.open();
            else this.leave();
        }
    }

    private letGo(): void {
        const { inputs } = this.engine;
        // A release that ends a scroll is no click: it neither opens nor closes the list, and the
        // mark goes back.
        if (inputs.scrolledObject) return this.mark(this.taken);
        if (!this.isOpen) return this.open();
        this.close();
        // Confirming the same option by key or click sends no VALUE_CHANGED, whereas choose, for a
        // touch in the list, sends it each time.
        if (this.taken !== this.marked) {
            this.selected = this.marked;
            this.send('VALUE_CHANGED');
        }
        inputs.endEditing(this);
    }

    /** Takes an option that was touched in the list. */
    choose(index: number): void {
        this.selected = index;
        this.close();
        this.send('VALUE_CHANGED');
    }

    override delete(): void {
        // The list is a child of the screen and would stay behind if only the drop-down were
        // deleted.
        this.list.delete();
        super.delete();
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const { x1, x2, y1 } = this.contentArea;
        const { symbol } = this;
        const text = this.fixedText ?? this.selectedText;
        const size = sizeOfText(this, Part.main, text);
        const isSymbolLeft = this.direction === Direction.left || this.style('base_dir') === BaseDirection.rightToLeft;
        if (symbol) this.drawSymbol(surface, symbol, x1, x2, y1, isSymbolLeft);
        // Text and symbol keep to opposite ends; without a symbol the text stands in the middle of
        // the whole width.
        const left = !symbol ? this.area.x1 + Math.trunc((this.width - size.width) / 2) : isSymbolLeft ? x2 - size.width : x1;
        write(surface, this, Part.main, { x1: left, y1, x2: left + size.width, y2: y1 + size.height }, text);
    }

    private drawSymbol(surface: Surface, symbol: ImageSource | string, x1: number, x2: number, y1: number, isLeft: boolean): void {
        const size = typeof symbol === 'string' ? sizeOfText(this, Part.indicator, symbol) : symbol;
        const left = isLeft ? x1 : x2 - size.width + (this.engine.traits.isVersion8 ? 0 : 1);
        if (typeof symbol === 'string') write(surface, this, Part.indicator, areaAt(left, y1, size.width, size.height), symbol);
        else drawImage(surface, left, this.area.y1 + Math.trunc((this.height - size.height) / 2), symbol.surface, imageLookOf(this, Part.indicator));
    }
}
