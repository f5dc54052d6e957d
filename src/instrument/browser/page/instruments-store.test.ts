/*
 * Tests the list, the search, the selection and the connecting of `InstrumentsStore` against a
 * made-up map of four instruments. The module with the real instruments is replaced by an
 * observable map, which is filled anew before each test.
 */
import { observable, runInAction } from 'mobx';
import { beforeEach, expect, it, vi } from 'vitest';
import { InstrumentsStore } from './instruments-store.ts';

const connect = vi.fn(async () => {});
/**
 * Hoisted, because the factory of `vi.mock` runs before the ordinary statements here.
 */
const { instruments } = vi.hoisted(() => ({ instruments: new Map<string, any>() }));
vi.mock('../instruments.ts', () => ({ instruments: observable.map(instruments, { deep: false }) }));

let store: InstrumentsStore;
beforeEach(async () => {
    // `observable.map` copies its entries, so the tests have to change the map of the mocked
    // module, not the one above.
    const map = (await import('../instruments.ts')).instruments as Map<string, unknown>;
    runInAction(() => {
        map.clear();
        for (const [id, name] of Object.entries({ 1: 'scope B', 2: 'Scope A', 3: 'Supply', 4: 'SUPPLY' }))
            map.set(id, { id, name, defaultConnectionParameters: 'defaults', connection: { connect } });
    });
    store = new InstrumentsStore(false);
    connect.mockClear();
});

const type = (value: string) => store.onSearchChange({ currentTarget: { value } });
/**
 * Writes the listed ids in order, with the selected one in brackets.
 */
const shown = () => store.instruments.map(({ id }) => (id === store.selectedInstrumentId ? `[${id}]` : id)).join(' ');

it('lists by name, whatever the case, and searches in the same way', () => {
    // Instruments 3 and 4 differ only in case, so their names count as equal and the ids decide.
    expect(shown()).toBe('[2] 1 3 4');
    type(' PPl ');
    expect(shown()).toBe('[3] 4');
    // What is being typed stays as it is: a second word follows a blank.
    expect(store.searchText).toBe(' PPl ');
});

it('gives a restored instrument its old place among others of its name', async () => {
    const map = (await import('../instruments.ts')).instruments as Map<string, unknown>;
    const supply = map.get('3');
    runInAction(() => {
        map.delete('3');
        // Setting it again puts it at the end of the map; the order by id brings it back before 4.
        map.set('3', supply);
    });
    expect(shown()).toBe('[2] 1 3 4');
});

it('keeps a hidden selection in the side panel, and selects nothing where nothing is found', () => {
    store.select('1');
    store.search('supply');
    expect([shown(), store.selectedInstrument?.id]).toEqual(['3 4', '1']);
    // Unlike `search`, typing also moves the selection, here to nothing.
    type('oven');
    expect(store.selectedInstrument).toBeUndefined();
    store.search('');
    expect(shown()).toBe('[2] 1 3 4');
});

it('connects as the dialog around says, or else as last time or for the first time', async () => {
    store.connectionParameters = { type: 'serial' } as never;
    await store.selectedInstrumentConnect();
    // The first call has used up the parameters of the dialog, so this one falls back on the
    // defaults.
    await store.selectedInstrumentConnect();
    Object.assign(store.selectedInstrument!, { lastConnection: 'last' });
    await store.selectedInstrumentConnect();
    expect(connect.mock.calls).toEqual([[{ type: 'serial' }], ['defaults'], ['last']]);
});
