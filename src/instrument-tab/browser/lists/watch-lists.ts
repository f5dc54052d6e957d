import { action } from 'mobx';
import { type BaseList, createListObject } from '../../../instrument-lists/browser/model/instrument-list.ts';
import { type ListRow, listsStore } from '../../../instrument-lists/common/lists-store.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';

/** Keeps the instrument's lists current until the returned function is called. */
export function watchLists({ instrument, instrumentLists, undoManager }: InstrumentAppStore): () => void {
    const placeOf = (id: string | undefined) => instrumentLists.findIndex(list => list.id === id);
    const put = (place: number, list?: BaseList) => instrumentLists.splice(place < 0 ? instrumentLists.length : place, place < 0 ? 0 : 1, ...(list ? [list] : []));
    const { unwatch } = listsStore.watch(
        {
            createObject: action((row: ListRow) => put(placeOf(row.id), createListObject(row))),
            updateObject: action((changes: Partial<ListRow> & { id: string }) => {
                const place = placeOf(changes.id);
                const list = instrumentLists[place];
                // What is being edited is newer than what was just stored of it.
                if (!list || (undoManager.object === list && undoManager.modified)) return;
                if (changes.type === undefined || changes.type === list.type) list.applyChanges(changes);
                else put(place, createListObject({ ...list.toJS(), ...changes, data: changes.data ?? {}, type: changes.type }));
            }),
            deleteObject: action(({ id }) => void (placeOf(id) >= 0 && put(placeOf(id))))
        },
        { oid: instrument.id }
    );
    return unwatch;
}
