/*
 * Checks how RowWriter brings rows from the flow together with edits by the user. Small objects
 * play the table, with just the methods that a test needs, and the array "shown" holds what the
 * table displays.
 */
import { expect, test, vi } from 'vitest';
import type { TableCell, Tabulator } from '../../../ui/browser/data-table/tabulator.ts';
import { RowWriter } from './row-writer.ts';

// Frames become timers, so tests can wait for them. The two stubs belong together: clearTimeout
// takes the handle that setTimeout gives.
vi.stubGlobal('requestAnimationFrame', (draw: () => void) => setTimeout(draw));
vi.stubGlobal('cancelAnimationFrame', clearTimeout);

test('an edit that the flow refuses goes from the table, though its rows are the same as before', async () => {
    // The table gets a copy, so the edit below leaves the flow's rows as they were.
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
    writer.followEdit({ getRow: () => shown[0], getField: () => 'limit' } as unknown as TableCell);
    // The flow gives the very same rows again. Comparing them with the last ones shows no change,
    // yet 999 has to become 10 again.
    writer.show(given);
    await vi.waitFor(() => expect(shown).toEqual(given));
});

test('rows come and go when the user has written what he writes in a cell; values beside it change at once', async () => {
    const shown: Record<string, unknown>[] = [{ limit: 10, sum: 1 }];
    const row = { update: async (values: object) => Object.assign(shown[0]!, values) };
    // While this is a cell, the user is writing in it; false means that no cell is open.
    let cell: object | false = { getRow: () => row, getField: () => 'limit', getValue: () => 10 };
    const addData = async (rows: typeof shown) => shown.push(...rows);
    let endEdit = () => {};
    // Keeps the callback that the writer subscribes, so the test can end the edit itself.
    const eventBus = { subscribe: (_: string, callback: () => void) => (endEdit = callback) };
    const table = { options: {}, eventBus, modules: { edit: { getCurrentCell: () => cell } }, getRows: () => [row], addData };
    const writer = new RowWriter(table as unknown as Tabulator, structuredClone(shown), () => {});
    writer.show([{ limit: 10, sum: 2 }]);
    await vi.waitFor(() => expect(shown).toEqual([{ limit: 10, sum: 2 }]));
    const longer = [{ limit: 10, sum: 2 }, { limit: 20, sum: 3 }];
    writer.show(longer);
    // Three turns of the timer give the new row time to appear; it must not while the cell is
    // open.
    for (let frame = 0; frame < 3; frame++) await new Promise(resolve => setTimeout(resolve));
    expect(shown).toHaveLength(1);
    // The cell is closed before the callback runs, so getCurrentCell already answers false there.
    cell = false;
    endEdit();
    await vi.waitFor(() => expect(shown).toEqual(longer));
});

test('what the user writes in one cell after the other is told with the rows that have come meanwhile', () => {
    const shown: Record<string, unknown>[] = [{ name: 'first', limit: 10 }];
    const row = {};
    const edit = (field: string, value: unknown) => {
        shown[0]![field] = value;
        writer.followEdit({ getRow: () => row, getField: () => field } as TableCell);
        return writer.rows;
    };
    const table = { eventBus: { subscribe: () => {} }, getData: () => shown, getRows: () => [row] };
    const writer = new RowWriter(table as unknown as Tabulator, structuredClone(shown), () => {});
    const [second, third] = [{ name: 'second', limit: 20 }, { name: 'third', limit: 30 }];
    writer.show([second, { name: 'first', limit: 10 }]);
    // The table still has its single row at place 0, but the edit must land at place 1, where the
    // flow's newer rows have it.
    expect(edit('limit', '99')).toEqual([second, { name: 'first', limit: '99' }]);
    // The flow has made a number of it.
    writer.show([third, second, { name: 'first', limit: 99 }]);
    // The table still holds the text '99'; the told row has the flow's number 99, and only the
    // edited field is replaced.
    expect(edit('name', 'last')).toEqual([third, second, { name: 'last', limit: 99 }]);
    // Comes before any timer can fire, as the test has no await; this table has no modules or
    // addData to draw with.
    writer.stop();
});
