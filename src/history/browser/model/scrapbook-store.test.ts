/*
 * Runs a scrapbook store against a history page and a `localStorage` kept in a map. One scenario
 * carries its state from step to step: the order that the insertions leave is what the second
 * store reads, and the item selected near the end is the one deleted last. The steps can't be
 * reordered or run alone.
 */
import { afterAll, expect, test, vi } from 'vitest';
import { openHistoryPage } from '../testing/history-page.ts';
import type { HistoryAppStore } from './history-owner.ts';

const page = openHistoryPage();
const stored = new Map<string, string>();
vi.stubGlobal('localStorage', { getItem: (key: string) => stored.get(key) ?? null, setItem: (key: string, text: string) => stored.set(key, text) });
/**
 * Imported only now, as static imports would run before the page is opened and `localStorage` is
 * stubbed.
 */
const modules = { ...(await import('./scrapbook-store.ts')), ...(await import('./history-items.ts')), ...(await import('./history-item.ts')) };
afterAll(() => page.close());

const settled = () => page.settled();

test('items stay in the order in which the user puts them, each once, and selected while they change', async () => {
    // Lets the later message 'done' turn a row's item into another object.
    modules.registerHistoryItem({ accepts: ({ message }) => message === 'done', rank: 1, create: (...row) => new modules.HistoryItem(...row) });
    const [a, b, c] = ['1', '1', '2'].map(oid => page.activityLog.log({ oid, type: 'instrument/file-download' })) as [string, string, string];
    // One id is a number, and '999' has no row: it must drop out.
    stored.set('instrument/scrapbook/items', JSON.stringify([Number(a), '999', b]));
    const scrapbook = new modules.ScrapbookStore();
    const items = () => scrapbook.items({ instrument: { id: '0' } } as HistoryAppStore);
    const ids = () => items().map(({ id }) => id);

    // Dropped before the stored ones are there.
    await scrapbook.insertBeforeItem(undefined, a);
    expect(ids()).toEqual([b, a]);
    // `items()[1]` is a, so b, a becomes b, c, a.
    await scrapbook.insertBeforeItem(items()[1], c);
    expect(ids()).toEqual([b, c, a]);
    await scrapbook.insertBeforeItem(items()[0], a);
    expect(ids()).toEqual([a, b, c]);
    const kept = JSON.parse(stored.get('instrument/scrapbook/items')!) as { id: string; date: number }[];
    expect(kept.map(({ id }) => id)).toEqual([a, b, c]);
    // c is left out and b's date no longer fits its row, so only a remains.
    stored.set('instrument/scrapbook/items', JSON.stringify([kept[0], { ...kept[1], date: 1 }]));
    const next = new modules.ScrapbookStore();
    await next.ready;
    expect(next.items({ instrument: { id: '0' } } as HistoryAppStore).map(({ id }) => id)).toEqual([a]);

    scrapbook.showAll.value = false;
    expect(scrapbook.items({ instrument: { id: '2' } } as HistoryAppStore).map(({ id }) => id)).toEqual([c]);

    await settled();
    const [before] = items();
    scrapbook.selection.selectItems([before!]);
    page.activityLog.logUpdate({ id: a, oid: '1', message: 'done' });
    await vi.waitFor(() => expect(items()[0]).not.toBe(before));
    // The new object must take over the selection, or the deletion below would miss a.
    expect(items()[0]!.selected).toBe(true);
    scrapbook.deleteSelectedHistoryItems();
    page.activityLog.logDelete({ id: c, oid: '2' });
    await vi.waitFor(() => expect(ids()).toEqual([b]));
    await settled();
});
