import { expect, test, vi } from 'vitest';
import type { Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { RowWriter } from './row-writer.ts';

test('an edit that the flow refuses goes from the table, though its rows are the same as before', async () => {
    vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw));
    const given = [{ limit: 10 }, { limit: 20 }];
    const shown = structuredClone(given);
    const table = {
        options: {},
        getData: () => shown,
        getRows: () => shown.map(row => ({ update: async (values: object) => Object.assign(row, values) }))
    };
    const writer = new RowWriter(table as unknown as Tabulator, given, () => {});
    shown[0]!.limit = 999;
    writer.followEdit();
    writer.show(given);
    await vi.waitFor(() => expect(shown).toEqual(given));
});
