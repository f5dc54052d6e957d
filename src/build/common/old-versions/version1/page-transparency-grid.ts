/*
 * Finds the parts of a page that no opaque rectangle covers, and answers them as few-sided work
 * for the device: rectangles that don't overlap. The constructor cuts the page at the edges of the
 * rectangles and marks the covered cells. `getTransparentRectangles` then joins free cells and
 * marks them as well, so it uses the grid up: a second call finds nothing.
 */
import type { ObjectRect } from '../../../../project/common/model/class-info.ts';

/** The edges of all rectangles cut a page into cells, each of which is covered as a whole, or not at all. */
export class PageTransparencyGrid {
    /** Where the columns and rows begin, and where the last one ends. */
    private readonly columns: readonly number[];
    private readonly rows: readonly number[];
    /** Column by column. */
    private readonly isOpaque: Uint8Array;

    /**
     * A page of 100 × 50 at 0, 0 with a rectangle of 30 × 20 at 20, 10 gets the columns 0, 20, 50,
     * 100 and the rows 0, 10, 30, 50. Of its 9 cells the one in the middle is covered, at 1 * 3 +
     * 1 = 4.
     */
    constructor({ left, top, width, height }: ObjectRect, opaque: readonly ObjectRect[]) {
        const rects = opaque.filter(({ width, height }) => width > 0 || height > 0);
        this.columns = cut(left, left + width, rects.flatMap(({ left, width }) => [left, left + width]));
        this.rows = cut(top, top + height, rects.flatMap(({ top, height }) => [top, top + height]));
        this.isOpaque = new Uint8Array(this.columnCount * this.rowCount);
        for (const rect of rects) this.addOpaqueRect(rect);
    }

    private get columnCount(): number {
        return this.columns.length - 1;
    }

    private get rowCount(): number {
        return this.rows.length - 1;
    }

    private addOpaqueRect({ left, top, width, height }: ObjectRect): void {
        const { columns, rows, columnCount, rowCount } = this;
        // The rows from `firstRow` up to but without `endRow` lie wholly inside the rectangle. One
        // that begins above the page starts with row 0.
        const firstRow = rows.findIndex(row => row >= top);
        const endRow = rows.findLastIndex(row => row <= top + height);
        // This holds for a rectangle wholly above or below the page.
        if (firstRow < 0 || firstRow >= endRow) return;
        // The rows of a column lie side by side, so one `fill` covers them.
        for (let column = 0; column < columnCount; column++)
            if (columns[column]! >= left && columns[column + 1]! <= left + width) this.isOpaque.fill(1, column * rowCount + firstRow, column * rowCount + endRow);
    }

    /** What nothing covers, in rectangles that reach as far to the right as they can, and then as far down. */
    getTransparentRectangles(): ObjectRect[] {
        const rectangles: ObjectRect[] = [];
        for (let column = 0; column < this.columnCount; column++)
            for (let row = 0; row < this.rowCount; row++) if (this.isFree(column, column + 1, row)) rectangles.push(this.takeMaxRectAtCell(column, row));
        return rectangles;
    }

    /**
     * Width goes first: in the example of the constructor the cell at 0, 0 grows to 100 × 10, and
     * the next one, at 0, 10, to 20 × 40. A row is added if it is free over the whole width.
     */
    private takeMaxRectAtCell(column: number, row: number): ObjectRect {
        const { columns, rows } = this;
        let endColumn = column + 1;
        while (endColumn < this.columnCount && this.isFree(endColumn, endColumn + 1, row)) endColumn++;
        let endRow = row + 1;
        while (endRow < this.rowCount && this.isFree(column, endColumn, endRow)) endRow++;
        // Marking the cells keeps the caller's loop from starting another rectangle in them.
        for (let taken = column; taken < endColumn; taken++) this.isOpaque.fill(1, taken * this.rowCount + row, taken * this.rowCount + endRow);
        const [left, top] = [columns[column]!, rows[row]!];
        return { left, top, width: columns[endColumn]! - left, height: rows[endRow]! - top };
    }

    private isFree(column: number, endColumn: number, row: number): boolean {
        for (; column < endColumn; column++) if (this.isOpaque[column * this.rowCount + row]) return false;
        return true;
    }
}

/**
 * Edges on or beyond the border are dropped and equal ones merged, so no cell between them is
 * empty. The order must be ascending, and without a comparison `sort` would put 100 before 20.
 */
function cut(start: number, end: number, edges: readonly number[]): number[] {
    const inside = new Set(edges.filter(edge => edge > start && edge < end));
    return [start, ...[...inside].sort((a, b) => a - b), end];
}
