import type { Store } from '../../../platform/common/database/store.ts';
import { listsStore } from '../../common/lists-store.ts';
import type { BaseList, ListChanges } from './instrument-list.ts';
import type { ListInstrument } from './list-instrument.ts';

/** Whoever holds the lists of an instrument and lets the user edit them: the instrument's tab. */
export interface ListOwner {
    readonly instrument: ListInstrument;
    readonly instrumentLists: readonly BaseList[];
    readonly undoManager: {
        addCommand(label: string, store: Store, object: { readonly id: string }, command: { execute(): void; undo(): void }): void;
        undo(): void;
        redo(): void;
    };
}

type DataChanges = Record<string, unknown>;

/** Changes a list as one step of undo. When the list has changed meanwhile, `before` tells what undo brings back. */
export function editList(owner: ListOwner, list: BaseList, changes: ListChanges, before: ListChanges = readFields(list, changes)): void {
    owner.undoManager.addCommand(`Edit ${list.type} list`, listsStore, list, {
        execute: () => list.applyChanges(changes),
        undo: () => list.applyChanges(before)
    });
}

/** The same for fields of its data. */
export const editListData = (owner: ListOwner, list: BaseList, data: DataChanges, before?: DataChanges): void =>
    editList(owner, list, { data }, before && { data: before });

/** What the list has now where it is going to change. */
function readFields(list: BaseList, { data, ...fields }: ListChanges): ListChanges {
    const now = list.toJS();
    const pick = (from: object, names: object) => Object.fromEntries(Object.keys(names).map(name => [name, (from as DataChanges)[name]]));
    return { ...pick(now, fields), ...(data && { data: pick(now.data, data) }) };
}
