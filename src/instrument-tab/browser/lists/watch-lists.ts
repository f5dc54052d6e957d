/*
 * Carries what listsStore reports about one instrument's lists over into the instrumentLists
 * array, matching entries by id. Changes to a list with unsaved edits are held in `missed`, merged
 * so that later values win, and applied when undoManager.modified turns false. The returned
 * function ends both the reaction and the watch.
 */
import { action, reaction } from 'mobx';
import { type BaseList, createListObject } from '../../../instrument-lists/browser/model/instrument-list.ts';
import { type ListRow, listsStore } from '../../../instrument-lists/common/lists-store.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';

type Changes = Partial<ListRow> & { id: string };

/** Keeps the instrument's lists current until the returned function is called. */
export function watchLists({ instrument, instrumentLists, undoManager }: InstrumentAppStore): () => void {
    const placeOf = (id: string | undefined) => instrumentLists.findIndex(list => list.id === id);
    // Appends, replaces or removes in one splice. With three lists, put(-1, list) is splice(3, 0,
    // list), put(1, list) is splice(1, 1, list), and put(1) takes out the second.
    const put = (place: number, list?: BaseList) => instrumentLists.splice(place < 0 ? instrumentLists.length : place, place < 0 ? 0 : 1, ...(list ? [list] : []));
    const isEdited = (list: BaseList | undefined) => undoManager.object === list && undoManager.modified;
    const change = action((changes: Changes) => {
        const place = placeOf(changes.id);
        const list = instrumentLists[place];
        if (!list) return;
        // A new type needs a new object: the old values are kept, except `data`, which starts
        // empty unless the changes bring it.
        if (changes.type === undefined || changes.type === list.type) list.applyChanges(changes);
        else put(place, createListObject({ ...list.toJS(), ...changes, data: changes.data ?? {}, type: changes.type }));
    });
    /** What was stored of a list while it was edited. */
    let missed: Changes | undefined;
    const stopCatchingUp = reaction(
        () => undoManager.modified,
        isModified => {
            if (!isModified && missed) change(missed);
            missed = undefined;
        }
    );
    const { unwatch } = listsStore.watch(
        {
            createObject: action((row: ListRow) => put(placeOf(row.id), createListObject(row))),
            updateObject: (changes: Changes) => {
                // What is being edited is shown until that is saved or taken back.
                if (isEdited(instrumentLists[placeOf(changes.id)])) missed = { ...missed, ...changes };
                else change(changes);
            },
            deleteObject: action(({ id }) => void (placeOf(id) >= 0 && put(placeOf(id))))
        },
        { oid: instrument.id }
    );
    return () => {
        stopCatchingUp();
        unwatch();
    };
}
