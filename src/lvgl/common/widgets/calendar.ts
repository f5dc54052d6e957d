/*
 * Shows one month as a matrix of seven weekday names followed by six weeks of days, with an
 * optional header for changing the month. The shown month, today and the highlighted dates are the
 * state. Their setters store the new value and call update, which rebuilds the texts and control
 * bits and then refreshes the header. Days turns those bits into colours when a button is drawn. A
 * header works the other way round: it calls show first and sends VALUE_CHANGED afterwards, so
 * listeners already find the new month.
 */
import { CONTENT, DPI, Flag, percent } from '../constants/codes.ts';
import type { TextLook } from '../draw/text.ts';
import type { Engine } from '../engine/engine.ts';
import type { BoxLook } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { Button } from './button.ts';
import { ButtonMatrix, Control, NO_BUTTON } from './button-matrix.ts';
import { nameInChinese } from './chinese-days.ts';
import { Dropdown } from './dropdown.ts';
import { Label, LongMode } from './label.ts';

export interface CalendarDate {
    year: number;
    month: number;
    day: number;
}

const DAYS = ['Su', 'Mo', 'Tu', 'We', 'Th', 'Fr', 'Sa'];
/**
 * Six rows are the most a month needs: 31 days that begin on a Saturday fill 6 + 31 = 37 cells,
 * more than the 35 of five rows.
 */
const WEEKS = 6;
const OLDEST_YEAR = 1901;
const MONTHS = ['January', 'February', 'March', 'April', 'May', 'June', 'July', 'August', 'September', 'October', 'November', 'December'];
const PRIMARY = 0x2196f3;
const GREY = 0x9e9e9e;
const isToday = Control.custom1;
const isHighlighted = Control.custom2;

/**
 * Styles the buttons from the control bits that Calendar.update sets, so a day's look follows from
 * its bits, its index and the selection.
 */
class Days extends ButtonMatrix {
    protected override adjust(index: number, box: BoxLook, text: TextLook): void {
        const { control } = this.buttons[index]!;
        const { isVersion8 } = this.engine.traits;
        // The weekday names are disabled as well, so the text colour below also has to check the
        // index to leave them alone.
        const isOtherMonth = (control & Control.disabled) !== 0;
        if (index < DAYS.length || isOtherMonth) box.background.opa = box.border.opa = 0;
        if (index >= DAYS.length && isOtherMonth && isVersion8) text.color = GREY;
        // These come after the clearing above and override it. They don't clash with it, as update
        // marks only days of the shown month, which are not disabled.
        if (control & isHighlighted) Object.assign(box.background, { opa: index === this.selected ? 178 : 102, color: PRIMARY });
        if (control & isHighlighted && !isVersion8) box.border.color = PRIMARY;
        if (control & isToday) Object.assign(box.border, { opa: 255, color: PRIMARY, width: box.border.width + 1 });
    }
}

export class Calendar extends LvObject {
    private today: CalendarDate = { year: 2020, month: 1, day: 1 };
    private shown = { year: 2020, month: 1 };
    private highlighted: CalendarDate[] = [];
    private isChinese = false;
    readonly days: ButtonMatrix;
    private header: { update(): void } | undefined;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'calendar');
        this.days = new Days(engine, this, 'calendar.days');
        // The days may get the focus at once: the calendar only hears what happens to them later.
        engine.welcomeNewcomers();
        // Presses land on the matrix, so its events have to bubble for listeners on the calendar
        // to get them.
        this.days.flags |= Flag.eventBubble;
        this.show(this.shown.year, this.shown.month);
    }

    override get joinsDefaultGroup() {
        return true;
    }

    override get defaultWidth() {
        return Math.trunc((DPI * 3) / 2);
    }
    override get defaultHeight() {
        return Math.trunc((DPI * 3) / 2);
    }

    setToday(today: CalendarDate): void {
        this.today = today;
        this.update();
    }

    show(year: number, month: number): void {
        this.shown = { year, month };
        this.update();
        // An existing selection moves to the first of the new month, as its old index may now
        // stand for another day. January 2020 begins on a Wednesday, so the index is 7 + 3 = 10.
        if (this.days.selected !== NO_BUTTON) this.days.select(DAYS.length + this.firstWeekday);
    }

    highlight(dates: CalendarDate[]): void {
        // The array itself is kept, so later changes to it show up at the next update.
        this.highlighted = dates;
        this.update();
    }

    /** Names the days of the Chinese calendar too. Few fonts have its characters. */
    setChinese(isChinese: boolean): void {
        this.isChinese = isChinese;
        this.update();
    }

    get month() {
        return this.shown;
    }

    /** The day on a button, or nothing on the names of the days. */
    get pressedDate(): CalendarDate | undefined {
        const { selected } = this.days;
        // With Chinese names on, the text holds a second line, as in "24\n除夕". parseInt stops at
        // the line break and gives 24.
        return selected === NO_BUTTON || selected < DAYS.length ? undefined : { ...this.shown, day: parseInt(this.days.buttons[selected]!.text) };
    }

    /** On which day of the week the month begins. */
    private get firstWeekday() {
        // UTC on both sides keeps the local time zone from shifting the day.
        return new Date(Date.UTC(this.shown.year, this.shown.month - 1, 1)).getUTCDay();
    }

    /**
     * Rebuilds all 42 days from the stored state. Texts and controls must stay in step: one
     * control for each button, and none for the line breaks among the texts.
     */
    private update(): void {
        const { year, month } = this.shown;
        const texts = [...DAYS];
        const controls = DAYS.map(() => Control.disabled | 1);
        for (let i = 0; i < WEEKS * DAYS.length; i++) {
            // Days outside the month roll over into its neighbours. For January 2020 the first
            // cell is day 1 - 3 + 0 = -2, which is 29 December 2019.
            const date = new Date(Date.UTC(year, month - 1, 1 - this.firstWeekday + i));
            // Comparing the month alone is enough, since 42 days in a row never reach the same
            // month of another year.
            const isHere = date.getUTCMonth() === month - 1;
            // Today and highlights are marked in the shown month only, not on the days of its
            // neighbours that fill up the grid.
            const matches = (other: CalendarDate) => isHere && other.year === year && other.month === month && other.day === date.getUTCDate();
            if (i % DAYS.length === 0) texts.push('\n');
            // Undefined for years outside 1901 to 2099, where the number then stands alone.
            const name = this.isChinese ? nameInChinese(date) : undefined;
            texts.push(String(date.getUTCDate()) + (name ? `\n${name}` : ''));
            controls.push(
                1 |
                    Control.noRepeat |
                    Control.clickTrigger |
                    (isHere ? 0 : Control.disabled) |
                    (matches(this.today) ? isToday : 0) |
                    (this.highlighted.some(matches) ? isHighlighted : 0)
            );
        }
        this.days.setMap(texts);
        this.days.setControls(controls);
        // The constructor gets here before there can be a header.
        this.header?.update();
    }

    /** Puts the month between two arrows over the days. */
    addArrowHeader(): LvObject {
        const header = new LvObject(this.engine, this, 'calendar.headerArrow');
        header.setSize(percent(100), Math.trunc(DPI / 3));
        // The days were created first, so the header has to move to the front of the children.
        header.moveInto(this, 0);
        const turn = (months: number) => {
            // Date.UTC carries over the year: from January 2020, -1 gives month index -1, which is
            // December 2019. Day 1 exists in each month, so no short month is skipped.
            const date = new Date(Date.UTC(this.shown.year, this.shown.month - 1 + months, 1));
            this.show(date.getUTCFullYear(), date.getUTCMonth() + 1);
            header.send('VALUE_CHANGED');
        };
        const arrow = (symbol: string, months: number) => {
            const button = new Button(this.engine, header, 'calendar.headerArrow.button');
            button.setStyle('bg_image_src', symbol);
            // A click on an arrow leaves the focus where it was.
            button.flags &= ~Flag.clickFocusable;
            this.engine.listen(button, ({ name }) => name === 'CLICKED' && turn(months));
        };
        arrow('\uf053', -1);
        // Created between the two arrows, because the order of the children puts it in the middle.
        const label = new Label(this.engine, header, 'calendar.headerArrow.label');
        label.setLongMode(LongMode.scrollCircular);
        arrow('\uf054', 1);
        this.header = { update: () => void (label.text = `${this.shown.year} ${MONTHS[this.shown.month - 1]}`) };
        this.header.update();
        return header;
    }

    /** Puts a list of years and one of months over the days. */
    addDropdownHeader(): LvObject {
        const header = new LvObject(this.engine, this, 'calendar.headerDropdown');
        header.setSize(percent(100), CONTENT);
        header.moveInto(this, 0);
        const newest = this.engine.traits.newestYear;
        // Newest first, so a year's row is its distance from the newest one. Both the listener and
        // update below rely on this order.
        const years = Array.from({ length: newest - OLDEST_YEAR + 1 }, (_, index) => newest - index);
        const list = (options: string[]) => {
            const dropdown = new Dropdown(this.engine, header, 'calendar.headerDropdown.dropdown');
            dropdown.options = options.join('\n');
            return dropdown;
        };
        const year = list(years.map(String));
        const month = list(Array.from({ length: 12 }, (_, index) => String(index + 1).padStart(2, '0')));
        const listen = (dropdown: Dropdown, choose: () => void) =>
            this.engine.listen(dropdown, ({ name }) => {
                if (name !== 'VALUE_CHANGED') return;
                choose();
                header.send('VALUE_CHANGED');
            });
        listen(year, () => this.show(years[year.selected]!, this.shown.month));
        // Rows count from 0 and months from 1. The call ends in the header's update, which writes
        // the same selection back to the lists.
        listen(month, () => this.show(this.shown.year, month.selected + 1));
        this.header = {
            update: () => {
                // A year after the newest one shows as the oldest, as LVGL has it.
                const index = newest - this.shown.year;
                year.selected = index < 0 ? years.length - 1 : index;
                month.selected = this.shown.month - 1;
            }
        };
        this.header.update();
        return header;
    }
}
