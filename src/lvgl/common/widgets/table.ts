import { BorderSide, CONTENT, DPI, Part, State } from '../constants/codes.ts';
import { Key } from '../constants/keys.ts';
import { type Area, grow, heightOf, intersect, isEmpty } from '../draw/area.ts';
import type { Point } from '../draw/line.ts';
import type { Surface } from '../draw/surface.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvEvent } from '../engine/events.ts';
import { placeOf } from '../input/input-device.ts';
import { drawBox, extraSizeOf, readBox } from '../objects/box.ts';
import { LvObject } from '../objects/object.ts';
import { scrollWithin } from '../objects/scroll-to.ts';
import { sizeOfText, textLookOf, textStyleOf, write } from '../objects/write.ts';

export const CellControl = { mergeRight: 1, cropText: 2 } as const;
export const NO_CELL = 0xffff;

interface Cell {
    text: string;
    control: number;
}

const NOTHING: Cell = { text: '', control: 0 };

export class Table extends LvObject {
    private rows: Cell[][] = [[{ text: '', control: 0 }]];
    private columns: number[] = [DPI];
    private measured: { look: unknown[]; heights: number[] } | undefined;
    selected = { row: NO_CELL, column: NO_CELL };

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'table');
        if (engine.traits.marksFirstCell) this.selected = { row: 0, column: 0 };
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

    get rowCount() {
        return this.rows.length;
    }
    set rowCount(count: number) {
        this.rows = Array.from({ length: count }, (_, row) => this.rows[row] ?? []);
        this.fillRows();
    }

    get columnCount() {
        return this.columns.length;
    }
    set columnCount(count: number) {
        this.columns = Array.from({ length: count }, (_, column) => this.columns[column] ?? DPI);
        this.fillRows();
    }

    private fillRows(): void {
        for (const row of this.rows) {
            while (row.length < this.columns.length) row.push({ text: '', control: 0 });
            row.length = this.columns.length;
        }
        this.changed();
    }

    widthOfColumn(column: number): number {
        return this.columns[column] ?? 0;
    }

    setColumnWidth(column: number, width: number): void {
        if (column >= this.columns.length) this.columnCount = column + 1;
        this.columns[column] = width;
        this.changed();
    }

    /** The text and controls at a place, without anything where there is no cell. */
    read(row: number, column: number): Readonly<Cell> {
        return this.rows[row]?.[column] ?? NOTHING;
    }

    /** The cell at a place; the table grows until it has one there. */
    cell(row: number, column: number): Cell {
        if (row < 0 || column < 0) throw new Error(`A table has no cell in row ${row} and column ${column}.`);
        if (column >= this.columns.length) this.columnCount = column + 1;
        if (row >= this.rows.length) this.rowCount = row + 1;
        this.changed();
        return this.rows[row]![column]!;
    }

    /** How wide a cell is with those that it covers. */
    private span(row: Cell[], column: number): { width: number; last: number } {
        let last = column;
        let width = this.columns[column]!;
        while (row[last]!.control & CellControl.mergeRight && last + 1 < this.columns.length) width += this.columns[++last]!;
        return { width, last };
    }

    /** How high the rows are; measured again when a cell or the look of the texts has changed. */
    private get heights(): number[] {
        const { font, letterSpace, lineSpace } = textStyleOf(this, Part.items);
        const styles = (['pad_left', 'pad_right', 'pad_top', 'pad_bottom', 'min_height', 'max_height'] as const).map(name => this.style(name, Part.items));
        const look = [font, letterSpace, lineSpace, ...styles];
        if (this.measured?.look.some((value, index) => value !== look[index]) ?? true)
            this.measured = { look, heights: this.rows.map(row => this.heightOfRow(row)) };
        return this.measured!.heights;
    }

    override changed(): void {
        this.measured = undefined;
        super.changed();
    }

    private heightOfRow(row: Cell[]): number {
        const pad = (side: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${side}`, Part.items);
        let height = this.style('text_font', Part.items).lineHeight;
        for (let column = 0; column < row.length; column++) {
            const { width, last } = this.span(row, column);
            const { text, control } = row[column]!;
            if (text && !(control & CellControl.cropText))
                height = Math.max(height, sizeOfText(this, Part.items, text, width - pad('left') - pad('right')).height);
            column = last;
        }
        const whole = height + pad('top') + pad('bottom');
        return Math.max(this.style('min_height', Part.items), Math.min(this.style('max_height', Part.items), whole));
    }

    override get selfWidth(): number {
        return this.columns.reduce((sum, width) => sum + width, -1);
    }
    override get selfHeight(): number {
        return this.heights.reduce((sum, height) => sum + height, -1);
    }

    /** The cells that show, row by row; those that others cover are left out. */
    private *places(): Generator<{ row: number; column: number; area: Area }> {
        const content = this.contentArea;
        const { heights } = this;
        let y = content.y1 - this.scroll.y;
        for (const [row, cells] of this.rows.entries()) {
            const height = heights[row]!;
            let x = content.x1 - this.scroll.x;
            for (let column = 0; column < cells.length; column++) {
                const { width, last } = this.span(cells, column);
                yield { row, column, area: { x1: x, y1: y, x2: x + width - 1, y2: y + height - 1 } };
                x += width;
                column = last;
            }
            y += height;
        }
    }

    private select(row: number, column: number): void {
        if (row === this.selected.row && column === this.selected.column) return;
        this.selected = { row, column };
        this.invalidate();
    }

    override get isEditable() {
        return true;
    }

    /** A finger chooses a cell while it lies on it, keys go from cell to cell. */
    override handle(event: LvEvent): void {
        super.handle(event);
        const { name, param } = event;
        const place = placeOf(event);
        if ((name === 'PRESSED' || name === 'PRESSING') && place) this.touch(place);
        else if (name === 'RELEASED') {
            if (this.selected.row !== NO_CELL && !this.engine.inputs.scrolledObject) this.send('VALUE_CHANGED');
            if (place) this.select(NO_CELL, NO_CELL);
        } else if (name === 'KEY') this.moveSelection(param as number);
    }

    /** LVGL forgets the border here. Beyond the last cells it means the one that would come next. */
    private touch({ x, y }: Point): void {
        const { area, scroll, heights, columns } = this;
        const find = (lengths: number[], distance: number) => {
            let end = 0;
            const index = lengths.findIndex(length => distance < (end += length));
            return index < 0 ? lengths.length : index;
        };
        this.select(find(heights, y - area.y1 - this.style('pad_top') + scroll.y), find(columns, x - area.x1 - this.style('pad_left') + scroll.x));
    }

    private moveSelection(key: number): void {
        const { row, column } = this.selected;
        if (row === NO_CELL) {
            this.select(0, 0);
            return this.showSelected();
        }
        const across = key === Key.right ? 1 : key === Key.left ? -1 : 0;
        const down = key === Key.down ? 1 : key === Key.up ? -1 : 0;
        if (!across && !down) return;
        // Beyond the end of a row the next one begins.
        const place = Math.max(0, Math.min(this.rowCount * this.columnCount - 1, row * this.columnCount + column + across));
        this.select(Math.max(0, Math.min(this.rowCount - 1, Math.trunc(place / this.columnCount) + down)), place % this.columnCount);
        if (this.selected.row === row && this.selected.column === column) return;
        this.showSelected();
        this.send('VALUE_CHANGED');
    }

    /** Scrolls until the chosen cell can be seen. */
    private showSelected(): void {
        const { selected, heights, columns, scroll, width, height } = this;
        const beyond = (lengths: number[], index: number, pad: number, scrolled: number, room: number) => {
            const start = lengths.slice(0, index).reduce((sum, length) => sum + length, pad - scrolled);
            return start < 0 ? start : Math.max(0, start + lengths[index]! - 1 - room);
        };
        scrollWithin(this, beyond(columns, selected.column, this.style('pad_left'), scroll.x, width), 0, true);
        scrollWithin(this, 0, beyond(heights, selected.row, this.style('pad_top'), scroll.y, height), true);
    }

    override draw(surface: Surface): void {
        super.draw(surface);
        const extra = extraSizeOf(this, Part.items) + this.style('border_width', Part.items);
        surface.within(this.area, () => {
            for (const { row, column, area } of this.places()) {
                if (isEmpty(intersect(grow(area, extra), surface.clip))) continue;
                this.drawCell(surface, this.rows[row]![column]!, area, row === this.selected.row && column === this.selected.column);
            }
        });
    }

    private drawCell(surface: Surface, { text, control }: Cell, area: Area, isSelected: boolean): void {
        const own = this.state;
        this.state = isSelected ? own & (State.pressed | State.focused | State.focusKey | State.edited) : own & State.disabled;
        const box = readBox(this, Part.items);
        const look = textLookOf(this, Part.items);
        this.state = own;

        // Neighbours share one border: each cell reaches half of it further.
        const { width, side } = box.border;
        const content = this.contentArea;
        const half = width >> 1;
        drawBox(
            surface,
            {
                x1: area.x1 - (side & BorderSide.left && area.x1 > content.x1 ? half : 0),
                y1: area.y1 - (side & BorderSide.top && area.y1 > content.y1 ? half : 0),
                x2: area.x2 + (side & BorderSide.right && area.x2 < content.x2 - 1 ? half + (width & 1) : 0),
                y2: area.y2 + (side & BorderSide.bottom && area.y2 < content.y2 - 1 ? half + (width & 1) : 0)
            },
            box
        );
        if (!text) return;
        const pad = (name: 'left' | 'right' | 'top' | 'bottom') => this.style(`pad_${name}`, Part.items);
        const inner = { x1: area.x1 + pad('left'), x2: area.x2 - pad('right'), y1: area.y1 + pad('top'), y2: area.y2 - pad('bottom') };
        const isCropped = (control & CellControl.cropText) !== 0;
        const hasOneLine = isCropped && this.engine.traits.cropsToOneLine;
        if (!isCropped) {
            const { height } = sizeOfText(this, Part.items, text, inner.x2 - inner.x1 + 1);
            inner.y1 = area.y1 + (heightOf(area) >> 1) - (height >> 1);
            inner.y2 = area.y1 + (heightOf(area) >> 1) + (height >> 1);
        }
        surface.within(intersect(area, surface.clip), () =>
            write(surface, this, Part.items, inner, text, { ...look, ...(hasOneLine && { maxWidth: Infinity }) })
        );
    }
}
