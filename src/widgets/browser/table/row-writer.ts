import type { TableCell, Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { findRow, findRowChange } from './row-change.ts';

type Rows = readonly Record<string, unknown>[];

/**
 * Takes new rows into a table, at most once a frame and one after the other: what is newer takes the place of what waits. Rows that
 * stay keep their elements, so that the user can press and select them while others come.
 */
export class RowWriter {
    /** The table tells of changes now that the user hasn't made. */
    isWriting = false;
    private waiting: Rows | undefined;
    private frame = 0;
    /** The rows as the table has them, each as a text. */
    private shown: readonly string[];
    /** Fields that the user has changed since then. The flow may write their values in another way, or refuse them. */
    private readonly edited = new Set<string>();

    constructor(
        private readonly table: Tabulator,
        shown: Rows | undefined,
        private readonly onFirstColumns: () => void
    ) {
        this.shown = toTexts(shown);
        // The library tells others only of edits that have changed something.
        table.eventBus.subscribe('edit-editor-clear', () => this.writeSoon());
    }

    show(rows: Rows | undefined): void {
        this.waiting = rows ?? [];
        this.writeSoon();
    }

    private writeSoon(): void {
        if (this.waiting && !this.frame && !this.isWriting) this.frame = requestAnimationFrame(() => void this.write());
    }

    /** What the table holds, or will hold in a moment. */
    get rows(): Rows {
        return this.waiting ?? (this.table.getData() as Rows);
    }

    /** The user has changed a value in the table. Rows that came while he wrote have it too. */
    followEdit(cell: TableCell): void {
        const { table, waiting = [] } = this;
        const index = table.getRows().indexOf(cell.getRow());
        const place = this.findWaiting(index);
        const data = table.getData() as Rows;
        this.shown = toTexts(data);
        // Of a value inside a record, the whole record.
        const [name] = cell.getField().split('.') as [string];
        if (waiting[place]) this.waiting = waiting.with(place, { ...waiting[place], [name]: data[index]![name] });
        this.edited.add(name);
    }

    /** Where a row of the table stands among those that wait; less than 0 when nobody can tell. */
    private findWaiting(index: number): number {
        if (!this.waiting) return -1;
        const ignored = Object.fromEntries(Array.from(this.edited, name => [name, null]));
        const comparable = (row: string) => (this.edited.size ? JSON.stringify({ ...(JSON.parse(row) as object), ...ignored }) : row);
        return findRow(index, this.shown.map(comparable), toTexts(this.waiting).map(comparable));
    }

    stop(): void {
        cancelAnimationFrame(this.frame);
        this.waiting = undefined;
    }

    private async write(): Promise<void> {
        this.frame = 0;
        const rows = this.waiting;
        // They wait until the user has written what he writes in a cell.
        if (!rows || this.disturbsEdit(rows)) return;
        this.waiting = undefined;
        const before = this.shown;
        this.shown = toTexts(rows);
        this.edited.clear();
        this.isWriting = true;
        try {
            await this.change(before, rows);
        } catch (error) {
            console.error('A table could not take its rows:', error);
            // Nobody knows what it shows: the next rows take the place of all.
            this.shown = [];
        }
        this.isWriting = false;
        this.writeSoon();
    }

    /** The library takes away the field in which the user writes when rows come or go, and when its value changes. */
    private disturbsEdit(rows: Rows): boolean {
        const cell = this.table.modules.edit.getCurrentCell();
        if (!cell) return false;
        const change = findRowChange(this.shown, toTexts(rows));
        if (!change || change.added || change.removed || this.needsColumns(rows)) return true;
        const index = this.table.getRows().indexOf(cell.getRow());
        return change.updated.includes(index) && rows[index]![cell.getField()] !== cell.getValue();
    }

    /** Columns that the library makes of the data come with the first rows, and with rows that hold something else. */
    private needsColumns([first]: Rows): boolean {
        if (!this.table.options['autoColumns'] || !first) return false;
        const fields = new Set(this.table.getColumns().map(column => column.getField()));
        return Object.keys(first).some(name => !fields.has(name));
    }

    private async change(before: readonly string[], rows: Rows): Promise<void> {
        const { table } = this;
        const present = table.getRows();
        if (this.needsColumns(rows)) {
            const isFirst = !table.getColumns().length;
            await table.setData(structuredClone(rows));
            return isFirst ? this.onFirstColumns() : undefined;
        }
        // The user may have added or deleted some.
        const change = present.length === before.length ? findRowChange(before, this.shown) : undefined;
        if (!change) return table.replaceData(structuredClone(rows));
        for (const index of change.updated) await present[index]!.update(structuredClone(rows[index]!));
        const { removed, added, isAtTop } = change;
        if (added) await table.addData(structuredClone(isAtTop ? rows.slice(0, added) : rows.slice(-added)), isAtTop);
        if (removed) await table.deleteRow(isAtTop ? present.slice(-removed) : present.slice(0, removed));
    }
}

const toTexts = (rows: Rows = []): string[] => rows.map(row => JSON.stringify(row) ?? 'null');
