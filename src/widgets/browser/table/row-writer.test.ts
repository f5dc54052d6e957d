import { expect, test, vi } from 'vitest';
import type { TableCell, Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { RowWriter } from './row-writer.ts';

vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw));

test('an edit that the flow refuses goes from the table, though its rows are the same as before', async () => {
    const given = [{ limit: 10 }, { limit: 20 }];
    const shown = structuredClone(given);
    const table = {
        options: {},
        eventBus: { subscribe: () => {} },
        modules: { edit: { getCurrentCell: () => false } },
        getData: () => shown,
        getRows: () => shown.map(row => ({ update: async (values: object) => Object.assign(row, values) }))
    };
    const writer = new RowWriter(table as unknown as Tabulator, given, () => {});
    shown[0]!.limit = 999;
    writer.followEdit({} as TableCell);
    writer.show(given);
    await vi.waitFor(() => expect(shown).toEqual(given));
});

test('rows come and go when the user has written what he writes in a cell; values beside it change at once', async () => {
    const shown: Record<string, unknown>[] = [{ limit: 10, sum: 1 }];
    const row = { update: async (values: object) => Object.assign(shown[0]!, values) };
    let cell: object | false = { getRow: () => row, getField: () => 'limit', getValue: () => 10 };
    const addData = async (rows: typeof shown) => shown.push(...rows);
    let endEdit = () => {};
    const eventBus = { subscribe: (_: string, callback: () => void) => (endEdit = callback) };
    const table = { options: {}, eventBus, modules: { edit: { getCurrentCell: () => cell } }, getRows: () => [row], addData };
    const writer = new RowWriter(table as unknown as Tabulator, structuredClone(shown), () => {});
    writer.show([{ limit: 10, sum: 2 }]);
    await vi.waitFor(() => expect(shown).toEqual([{ limit: 10, sum: 2 }]));
    const longer = [{ limit: 10, sum: 2 }, { limit: 20, sum: 3 }];
    writer.show(longer);
    for (let frame = 0; frame < 3; frame++) await new Promise(resolve => setTimeout(resolve));
    expect(shown).toHaveLength(1);
    cell = false;
    endEdit();
    await vi.waitFor(() => expect(shown).toEqual(longer));
});
