/*
 * Shows a column of options that turns until the chosen one stands in the middle. All rows are the
 * text of one label, and its position follows from `row` plus the pixel offset `away`, which a
 * finger or an animation changes. Input goes through `handle` to `turnTo` or `move`; these ask for
 * a layout, and `arrange` then shifts the label. `row` is what is shown and `taken` what the user
 * has confirmed, so leaving the roller can undo steps made with keys. Painting is split as well:
 * the label leaves out the middle band, and `drawOver` writes the text there in the selected
 * style.
 */
import { CONTENT, DPI, Flag, Part } from '../constants/codes.ts';
import { type Area, intersect } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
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
    /**
     * Areas include their last pixel, so one pass ends just above the band and the other starts
     * just below it. The cast needs a Roller as the direct parent.
     */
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
    /** The row that stands in the middle, and the one to which the roller returns if the user doesn't take another. */
    private row = 0;
    private taken = 0;
    private mode: number = RollerMode.normal;
    /** How many pixels the rows are away from their place while the roller turns. */
    private away = 0;
    /** The finger has moved since it came down. */
    private hasMoved = false;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'roller');
        this.flags &= ~(Flag.scrollable | Flag.scrollChainVer);
        this.label = new RollerLabel(engine, this);
        // The label must exist by now, because `setOptions` writes its text and positions it
        // through `select`.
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

    /**
     * Items and mode must be set before `select`, which derives the row from them. Even an empty
     * text splits into one item, so divisions by the number of items are never by zero. The
     * selection goes back to the first option.
     */
    setOptions(options: string, mode: number): void {
        this.items = options.split('\n');
        this.mode = mode;
        this.label.text = mode === RollerMode.infinite ? Array<string>(PAGES).fill(options).join('\n') : options;
        this.select(0, false);
        this.changed();
    }

    get selected() {
        return this.row % this.items.length;
    }

    select(index: number, isAnimated: boolean): void {
        // An endless roller rests in its middle page, leaving three pages on either side to turn
        // into. With five options that page starts at row 15, so option 2 is row 17, and 17 % 5
        // leads back to 2.
        const firstRow = this.mode === RollerMode.infinite ? Math.trunc(PAGES / 2) * this.items.length : 0;
        this.turnTo(firstRow + Math.max(0, Math.min(this.items.length - 1, index)), isAnimated);
        this.taken = this.row;
    }

    private get rowHeight() {
        const { font, lineSpace } = textStyleOf(this);
        return font.lineHeight + lineSpace;
    }

    /** Comes to rest at a row. An endless roller goes on from the same option in its middle. */
    private turnTo(row: number, isAnimated = true): void {
        const { clock, paths } = this.engine;
        const count = this.items.length;
        const next = Math.max(0, Math.min(this.rowCount - 1, row));
        // This must be computed before `row` changes. It puts the label where it already is, seen
        // from the new row: two rows of 20 pixels further down gives 40 more, which then runs to
        // 0. An offset left by a drag or an interrupted turn is included.
        const away = this.away + (next - this.row) * this.rowHeight;
        // Moving back to the middle page shifts by whole pages, and since the text repeats, the
        // picture stays the same. With five options, row 20 becomes row 15.
        this.row = this.mode === RollerMode.infinite ? Math.trunc(PAGES / 2) * count + (next % count) : next;
        clock.stop(this, 'turn');
        const apply = (value: number) => this.move(value);
        if (isAnimated) clock.animate(this, 'turn', { from: away, to: 0, duration: this.style('anim_duration'), path: paths.easeOut, apply });
        else apply(0);
    }

    private get rowCount() {
        return this.items.length * (this.mode === RollerMode.infinite ? PAGES : 1);
    }

    private move(away: number): void {
        // `arrange` is what reads the offset, so a redraw without a layout would leave the label
        // where it was.
        this.away = away;
        this.engine.needLayout(this);
        this.invalidate();
    }

    override get isEditable() {
        return true;
    }

    /** A finger turns the roller or taps an option. Keys only show one: it counts when they take it. */
    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        const { inputs, clock, traits } = this.engine;
        const steps = choiceStepOf(event);
        const place = placeOf(event);
        // Keys move `row` but leave `taken` alone; until a release confirms the new row, losing
        // the focus turns the roller back.
        if (steps) this.turnTo(this.row + steps);
        else if (name === 'PRESSED') {
            this.hasMoved = false;
            // The offset stays as it is, so a finger catches a turning roller in mid-motion
            // instead of making it jump.
            clock.stop(this, 'turn');
        } else if (name === 'PRESSING' && place && inputs.pointer.vector.y !== 0) {
            this.hasMoved = true;
            this.move(this.away + inputs.pointer.vector.y);
        } else if (name === 'RELEASED') this.letGo(place);
        else if (name === 'CLICKED') event.isOver = this.hasMoved && traits.dragsNeverClick;
        else if (name === 'DEFOCUSED' || (name === 'FOCUSED' && inputs.active?.kind === 'encoder' && !this.group?.isEditing)) this.turnBack();
        else if (name === 'FOCUSED') this.taken = this.row;
    }

    /**
     * Without a place the row already shown is the one taken. With one, a drag ends at the row
     * nearest to rest and a tap at the row under the finger. `row` changes at once even though the
     * label still moves, so listeners already read the new selection. The event is sent even if
     * the selection is the same as before.
     */
    private letGo(place: Point | undefined): void {
        if (place) this.turnTo(this.hasMoved ? this.middleRow : this.rowAt(place));
        this.taken = this.row;
        this.engine.inputs.endEditing(this);
        this.send('VALUE_CHANGED');
    }

    private turnBack(): void {
        // The check keeps an animation that already runs towards the taken row from being started
        // afresh.
        if (this.row !== this.taken) this.turnTo(this.taken);
    }

    /** The row that comes to the middle when what the finger has thrown rests. */
    private get middleRow(): number {
        const { area, label } = this;
        const middle = area.y1 + ((area.y2 - area.y1) >> 1);
        // The predicted travel is subtracted because a downward throw brings earlier rows to the
        // middle. With the middle 100 pixels below the label's top, rows of 20 and no throw, this
        // is row 5; a further 40 pixels downwards make it row 3. `turnTo` clamps results beyond
        // the ends.
        return Math.trunc((middle - label.area.y1 - this.engine.inputs.pointer.drag.predict('y')) / this.rowHeight);
    }

    /** The room between two rows belongs to the lower one. */
    private rowAt({ y }: Point): number {
        // With lines of 16 pixels and a space of 4, a tap 16 below the label's top is still row 0,
        // and one at 17 is row 1.
        return Math.ceil((y - this.label.area.y1 - textStyleOf(this).font.lineHeight) / this.rowHeight);
    }

    setVisibleRows(rows: number): void {
        // The height is computed once from the present font and line space, so a later change of
        // either needs another call.
        this.setStyle('height', this.rowHeight * rows + 2 * this.borderWidth);
    }

    override get selfWidth(): number {
        // Both parts are measured because the selected one may have a wider font. The options
        // count once, as repeated pages add no width.
        return Math.max(sizeOfText(this, Part.main, this.options).width, sizeOfText(this, Part.selected, this.options).width);
    }

    /** The chosen option stands in the middle. */
    override arrange(): void {
        const { font } = textStyleOf(this);
        const align = alignOf(this);
        const rest = this.contentWidth - this.label.width;
        // The middle of the current row meets the middle of the content. With a content height of
        // 130, lines of 16, rows of 20 and row 2, y is 65 - 8 - 40 = 17.
        const y = Math.trunc(this.contentHeight / 2) - Math.trunc(font.lineHeight / 2) - this.row * this.rowHeight + this.away;
        this.label.setPosition(align === TextAlign.center ? Math.trunc(rest / 2) : align === TextAlign.right ? rest : 0, y);
    }

    get selectedArea(): Area {
        const { font, lineSpace } = textStyleOf(this);
        // The band is as high as the average of both fonts plus one line space: 16 and 24 with a
        // space of 4 give 24. It depends on the roller's area alone, so it stands still while the
        // label turns.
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
        // The share of the label above the middle is carried over to the height of the selected
        // text, so both scroll in step. With the middle at 65, the label's top at 17, label height
        // 96, text height 136 and correction 4, y1 is 65 - 66 - 4 = -5.
        const y1 = middle + Math.trunc(((label.area.y1 - middle) / label.height) * (height - correction)) - correction;
        const { x1, x2 } = this.contentArea;
        // The whole text is written but clipped to the band, and to the roller in case the band is
        // higher than that. The unlimited width keeps a long option from wrapping, which would
        // push later rows out of step.
        surface.within(intersect(this.selectedArea, this.area), () =>
            write(surface, this, Part.selected, { x1, x2, y1, y2: y1 + height }, label.text, { maxWidth: Infinity, lineSpace: normal.lineSpace })
        );
    }
}
