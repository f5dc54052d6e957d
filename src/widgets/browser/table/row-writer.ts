import { objectEqual } from '../../../base/common/objects.ts';
import type { Tabulator } from '../../../ui/browser/data-table/tabulator.ts';

type Rows = readonly Record<string, unknown>[];

/** Takes new rows into a table, at most once a frame and one after the other: what is newer takes the place of what waits. */
export class RowWriter {
    private waiting: Rows | undefined;
    private isWriting = false;
    private frame = 0;

    constructor(
        private readonly table: Tabulator,
        private shown: Rows | undefined
    ) {}

    show(rows: Rows | undefined): void {
        this.waiting = rows ?? [];
        if (!this.frame && !this.isWriting) this.frame = requestAnimationFrame(() => void this.write());
    }

    stop(): void {
        cancelAnimationFrame(this.frame);
        this.waiting = undefined;
    }

    private async write(): Promise<void> {
        this.frame = 0;
        const rows = this.waiting;
        this.waiting = undefined;
        if (!rows || objectEqual(rows, this.shown)) return;
        this.shown = rows;
        this.isWriting = true;
        try {
            await this.table.replaceData(structuredClone(rows));
        } catch (error) {
            console.error('A table could not take its rows:', error);
        }
        this.isWriting = false;
        if (this.waiting) this.show(this.waiting);
    }
}
