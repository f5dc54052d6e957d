/*
 * Lays out text buttons in rows, draws them as one object and turns touches and keys into a
 * selected button. Changes of texts, controls, size or style end in place, which stores an area
 * for each button, counted from the matrix's corner; hit testing and drawing both rely on these
 * areas. Events arrive in handle, move the selection and are reported by tell with the button's
 * index. When that happens, on press or on release, depends on the button's control bits.
 */
import { BaseDirection, DPI, Part, State } from '../constants/codes.ts';
import type { Point } from '../draw/line.ts';
import { type Area, areaAt, contains, heightOf, moved, widthOf } from '../draw/area.ts';
import type { Surface } from '../draw/surface.ts';
import type { TextLook } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { deviceOf, placeOf } from '../input/input-device.ts';
import { type BoxLook, drawBox, extraSizeOf, readBox } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { textLookOf, textStyleOf, write } from '../objects/write.ts';
import { moveByKey } from './matrix-keys.ts';
import { measureText, readRecolored, toCharacters } from '../text/lines.ts';

/** What a button is and does; the lowest four bits are its share of the row. */
export const Control = {
    hidden: 0x10,
    noRepeat: 0x20,
    disabled: 0x40,
    checkable: 0x80,
    checked: 0x100,
    clickTrigger: 0x200,
    popover: 0x400,
    recolor: 0x800,
    custom1: 0x4000,
    custom2: 0x8000
} as const;
const WIDTH = 15;
/**
 * Buttons with one of these bits report when they are released; others do so as soon as they are
 * pressed.
 */
const WAITS_FOR_RELEASE = Control.clickTrigger | Control.popover;
/**
 * Stands for no selection. Looking it up among the buttons is meant to find nothing, which is how
 * current becomes undefined.
 */
export const NO_BUTTON = 0xffff;
/** A button can be touched so far beside it. */
const MOST_ROOM = Math.trunc(DPI / 10);

export interface MatrixButton {
    text: string;
    control: number;
    /** From the upper left corner of the matrix. */
    area: Area;
    row: number;
}

/** Buttons in rows that are one object together. */
export class ButtonMatrix extends LvObject {
    buttons: MatrixButton[] = [];
    private rowCount = 1;
    selected = NO_BUTTON;
    hasOneChecked = false;

    constructor(engine: Engine, parent: LvObject | undefined, kind = 'buttonmatrix') {
        super(engine, parent, kind);
        // Fields get their first values only after the base constructor, so the default buttons
        // have to be made here.
        this.setMap(['Btn1', 'Btn2', 'Btn3', '\n', 'Btn4', 'Btn5']);
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get defaultWidth() {
        return DPI * 2;
    }
    override get defaultHeight() {
        return DPI;
    }

    /** Takes the texts of the buttons; "\n" begins a new row. */
    setMap(texts: string[]): void {
        let row = 0;
        this.buttons = [];
        for (const text of texts) {
            // Every button starts with a share of 1 and nothing else set. Controls don't survive a
            // new map, so they have to be given after it.
            if (text === '\n') row++;
            else this.buttons.push({ text, control: 1, area: areaAt(0, 0, 0, 0), row });
        }
        // One that ends with the end of a row has an empty one below.
        this.rowCount = row + 1;
        this.place();
    }

    setControls(controls: number[]): void {
        // Replaces the whole control, share included. Buttons beyond the end of a shorter list
        // keep theirs.
        this.buttons.forEach((button, index) => (button.control = controls[index] ?? button.control));
        this.place();
    }

    setControl(index: number, control: number, isOn: boolean): void {
        const button = this.buttons[index];
        if (!button) return;
        // The marks are taken from all buttons first, this one included, and the next line sets
        // its own again. The other order would leave none checked.
        if (isOn && this.hasOneChecked && control & Control.checked) for (const each of this.buttons) each.control &= ~Control.checked;
        button.control = isOn ? button.control | control : button.control & ~control;
        // Only redraws. A new share of the row needs setButtonWidth, which also places the buttons
        // again.
        this.invalidate();
    }

    /** Of several checked buttons none stays, but for the first one. */
    setOneChecked(isOn: boolean): void {
        this.hasOneChecked = isOn;
        for (const button of this.buttons.slice(1)) button.control &= ~Control.checked;
        this.invalidate();
    }

    setButtonWidth(index: number, width: number): void {
        const button = this.buttons[index];
        if (!button) return;
        // The width has to fit into the lowest four bits: 16 would set the bit for hidden instead.
        button.control = (button.control & ~WIDTH) | width;
        this.place();
    }

    select(index: number): void {
        // An index without a button, such as the -1 of a search that found nothing, clears the
        // selection.
        this.selected = this.buttons[index] ? index : NO_BUTTON;
        this.invalidate();
    }

    override resized(): void {
        this.place();
    }

    override styleChanged(...names: Parameters<LvObject['styleChanged']>): void {
        super.styleChanged(...names);
        // While the base constructor runs, this class has no buttons yet, and a call from there
        // would fail in place.
        if (this.buttons) this.place();
    }

    /** Shares out the room: rows are equally high, buttons as wide as their share says. */
    private place(): void {
        this.invalidate();
        const rows = this.rowCount;
        // Version 8 forgets the border here.
        const { isVersion8 } = this.engine.traits;
        const left = isVersion8 ? this.style('pad_left') : this.space('left');
        const top = isVersion8 ? this.style('pad_top') : this.space('top');
        const rowGap = this.style('pad_row');
        const gap = this.style('pad_column');
        const height = this.contentHeight - rowGap * (rows - 1);
        const isBackwards = this.style('base_dir') === BaseDirection.rightToLeft;
        for (let row = 0; row < rows; row++) {
            // A row without buttons still takes its height. Its sum of shares is 0, but nothing is
            // divided by it, since the loop over its buttons doesn't run.
            const buttons = this.buttons.filter(button => button.row === row);
            const width = Math.max(0, this.contentWidth - gap * (buttons.length - 1));
            // A share of 0 counts as 1, so a button never loses its width for that and the sum
            // stays above zero.
            const units = buttons.reduce((sum, { control }) => sum + Math.max(1, control & WIDTH), 0);
            // Both edges are worked out from the top and not from the row before, so rounding
            // doesn't add up: a height of 100 in three rows without gaps gives 0 to 32, 33 to 65
            // and 66 to 99.
            const y1 = top + Math.trunc((height * row) / rows) + row * rowGap;
            const y2 = top + Math.trunc((height * (row + 1)) / rows) + row * rowGap - 1;
            let unit = 0;
            buttons.forEach((button, index) => {
                const share = Math.max(1, button.control & WIDTH);
                // Gaps are taken off first and put back by index: 110 pixels with gaps of 5 leave
                // 100, and shares of 1, 2 and 1 get 0 to 24, 30 to 79 and 85 to 109.
                const x1 = Math.trunc((width * unit) / units) + index * gap;
                const x2 = Math.trunc((width * (unit + share)) / units) + index * gap - 1;
                unit += share;
                // Mirrors the row for right-to-left: the first button of that example moves from 0
                // to 24 over to 85 to 109. The edges change places so that x1 stays the left one.
                button.area = isBackwards
                    ? { x1: left + this.contentWidth - 1 - x2, y1, x2: left + this.contentWidth - 1 - x1, y2 }
                    : { x1: left + x1, y1, x2: left + x2, y2 };
            });
        }
    }

    /** The button that a finger means: each reaches over half of the gap beside it, and the outermost over the padding. */
    private buttonAt({ x, y }: Point): number {
        const { x1, y1 } = this.area;
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`);
        const room = (side: 'left' | 'right' | 'top' | 'bottom') => Math.min(MOST_ROOM, pad(side));
        // Slightly more than half, so that no pixel between two buttons is lost: a gap of 4 gives
        // 3 and one of 5 gives 4, up to the limit.
        const half = (gap: number) => Math.min(MOST_ROOM, Math.trunc(gap / 2) + 1 + (gap & 1));
        const across = half(this.style('pad_column'));
        const down = half(this.style('pad_row'));
        // The widened areas can overlap within a gap, and then the button that comes first in the
        // map wins. A button at the padding reaches into it instead of half a gap, with two pixels
        // of tolerance at the right and the bottom.
        const index = this.buttons.findIndex(({ area }) =>
            contains(
                {
                    x1: area.x1 - (area.x1 <= pad('left') ? room('left') : across),
                    y1: area.y1 - (area.y1 <= pad('top') ? room('top') : down),
                    x2: area.x2 + (area.x2 >= this.width - pad('right') - 2 ? room('right') : across),
                    y2: area.y2 + (area.y2 >= this.height - pad('bottom') - 2 ? room('bottom') : down)
                },
                x - x1,
                y - y1
            )
        );
        return index < 0 ? NO_BUTTON : index;
    }

    override get isEditable() {
        return true;
    }

    override handle(event: LvEvent): void {
        super.handle(event);
        const { name } = event;
        const place = placeOf(event);
        if (name === 'PRESSED') this.press(place);
        else if (name === 'PRESSING' && place) this.slide(this.buttonAt(place));
        else if (name === 'LONG_PRESSED_REPEAT') {
            // Repeats go through tell as well, so a disabled button stays silent however long it
            // is held.
            if (this.current && !(this.current.control & Control.noRepeat)) this.tell();
        } else if (name === 'RELEASED') this.finishPress();
        else if (name === 'PRESS_LOST') this.select(NO_BUTTON);
        else if (name === 'FOCUSED') this.beginWithKeys(event);
        else if (name === 'DEFOCUSED' || name === 'LEAVE') {
            // Version 9 keeps the selection when the focus goes or the finger leaves; version 8
            // clears it.
            if (this.engine.traits.isVersion8) this.select(NO_BUTTON);
        } else if (name === 'KEY') this.select(moveByKey(this, event.param as number));
    }

    private get current(): MatrixButton | undefined {
        return this.buttons[this.selected];
    }

    isAble(index: number): boolean {
        // An index without a button counts as able. Who needs a real button has to check for that
        // too, as tell does.
        return !((this.buttons[index]?.control ?? 0) & (Control.hidden | Control.disabled));
    }

    /** Says which button was pressed, if it can be. */
    private tell(): void {
        if (this.current && this.isAble(this.selected)) this.send('VALUE_CHANGED', this.selected);
    }

    private press(place: Point | undefined): void {
        // A press without a place, as from a key, keeps the button that was selected before.
        if (place) {
            const under = this.buttonAt(place);
            // Version 8 also selects a hidden or disabled button under the finger, but tell
            // doesn't report it.
            this.select(this.isAble(under) || this.engine.traits.isVersion8 ? under : NO_BUTTON);
        }
        if (this.current && !(this.current.control & WAITS_FOR_RELEASE)) this.tell();
    }

    /** Who slides off a button doesn't press it. In version 8 he presses the next one. */
    private slide(under: number): void {
        if (under === this.selected) return;
        // Once the selection is gone, coming back to the button during the same press doesn't
        // bring it back.
        if (!this.engine.traits.isVersion8) return this.current && this.select(NO_BUTTON);
        this.select(under);
        // The next button has to be held for the full time before it repeats; otherwise it would
        // inherit the time of the one before.
        this.engine.inputs.active?.restartLongPress();
        if (this.current && !(this.current.control & WAITS_FOR_RELEASE)) this.tell();
    }

    private finishPress(): void {
        const { current, selected } = this;
        if (!current) return;
        const { control } = current;
        // Where only one may be checked, pressing the checked one leaves it checked. Another one
        // is checked by setControl, which clears the rest.
        if (control & Control.checkable && !(control & Control.disabled) && !(this.hasOneChecked && control & Control.checked))
            this.setControl(selected, Control.checked, !(control & Control.checked));
        // Comes after the toggling, so that whoever hears of the press already finds the new
        // state. Buttons that reported when pressed aren't reported twice.
        if (control & WAITS_FOR_RELEASE) this.tell();
    }

    /** Arrow keys need a button to begin at. */
    private beginWithKeys(event: LvEvent): void {
        const device = deviceOf(event);
        // An encoder chooses buttons only while its group is editing; before that, turning it
        // isn't meant for them.
        const hasKeys = device?.kind === 'keypad' || (device?.kind === 'encoder' && this.group?.isEditing);
        if (this.current || !hasKeys) return;
        // Takes the first button that is neither hidden nor disabled, and with one choice only the
        // checked one. If there is none, select turns the -1 into no selection.
        this.select(this.buttons.findIndex(({ control }, index) => this.isAble(index) && (!this.hasOneChecked || control & Control.checked)));
    }

    override get extraSize(): number {
        return Math.max(super.extraSize, extraSizeOf(this, Part.items));
    }

    /** Lets widgets made of buttons change how one looks. */
    protected adjust(_index: number, _box: BoxLook, _text: TextLook): void {}

    override draw(surface: Surface): void {
        super.draw(surface);
        this.buttons.forEach((button, index) => {
            // A hidden button keeps its place in the row, since the layout counts it like the
            // others.
            if (!(button.control & Control.hidden)) this.drawButton(surface, button, index);
        });
    }

    private stateOf({ control }: MatrixButton, index: number): number {
        const checked = control & Control.checked ? State.checked : 0;
        // A disabled button shows neither press nor focus, even when it is selected. Of the others
        // only the selected one takes these states from the matrix.
        if (control & Control.disabled) return checked | State.disabled;
        return index === this.selected ? checked | (this.state & (State.pressed | State.focused | State.focusKey | State.edited)) : checked;
    }

    private drawButton(surface: Surface, button: MatrixButton, index: number): void {
        const own = this.state;
        // Styles are looked up by the object's state, so the matrix takes on the button's state
        // while its looks are read. It has to be given back before anything else relies on it.
        this.state = this.stateOf(button, index);
        const box = readBox(this, Part.items);
        const look = textLookOf(this, Part.items);
        const isRaised = (this.state & State.pressed) !== 0 && (button.control & Control.popover) !== 0;
        this.state = own;

        // Runs after the styles are read and before anything is drawn, so a derived widget can
        // change both looks for this button.
        this.adjust(index, box, look);
        const area = moved(button.area, this.area.x1, this.area.y1);
        const height = heightOf(area);
        // A pressed popover grows upwards by its own height: a button from 100 to 139 is drawn
        // from 60 to 139.
        if (isRaised) area.y1 -= height;
        drawBox(surface, area, box);
        // Only version 8 reads color marks in the text; elsewhere they remain ordinary characters.
        const characters = button.control & Control.recolor && this.engine.traits.isVersion8 ? readRecolored(button.text) : toCharacters(button.text);
        const size = measureText(characters.codes, textStyleOf(this, Part.items), this.width);
        const x = area.x1 + Math.trunc((widthOf(area) - size.width) / 2);
        // Raised text is centered in the upper half: with a height of 20 in that example it starts
        // at 90 less 20, which is 70.
        const y = area.y1 + Math.trunc((heightOf(area) - size.height) / 2) - (isRaised ? height >> 1 : 0);
        write(surface, this, Part.items, { x1: x, y1: y, x2: x + size.width, y2: y + size.height }, characters, look);
    }
}
