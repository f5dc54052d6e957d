import { editList } from '../../../instrument-lists/browser/model/edit-list.ts';
import { BaseList, type ListRecord } from '../../../instrument-lists/browser/model/instrument-list.ts';
import { unsavedCopyOf } from '../../../instrument-lists/common/lists-store.ts';
import { offerUnsavedCopy, toCopy } from '../../../ui/browser/unsaved-copy/offer-unsaved-copy.ts';
import { UnsavedCopy } from '../../../ui/browser/unsaved-copy/unsaved-copy.ts';
import { keyOfRecords } from '../../../ui/browser/view-state.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';

const nameOf = ({ id }: BaseList): string => keyOfRecords(unsavedCopyOf(id));

/** Tells the list from another one that has its id in a restored backup. Its name may be what has changed. */
const markOf = ({ instrument }: InstrumentAppStore, { type }: BaseList): string => `${type} of ${instrument.uuid}`;

/** Keeps a copy of the steps that aren't saved. */
export function keepUnsavedList(appStore: InstrumentAppStore): UnsavedCopy {
    const { undoManager } = appStore;
    const find = () => (undoManager.modified && undoManager.object instanceof BaseList ? undoManager.object : undefined);
    return new UnsavedCopy({
        get name() {
            const list = find();
            return list && nameOf(list);
        },
        get title() {
            return find()?.name ?? '';
        },
        get unsaved() {
            return find()?.toJS() ?? false;
        },
        async getContent() {
            const list = find()!;
            return toCopy(markOf(appStore, list), list.toJS());
        }
    });
}

/** Offers what was not saved of a list when a window ended unexpectedly. It comes as one change. */
export async function offerUnsavedList(appStore: InstrumentAppStore, list: BaseList): Promise<void> {
    if (appStore.undoManager.modified) return;
    const work = { name: nameOf(list), title: markOf(appStore, list), message: `"${list.name}" has changes that were not saved.` };
    await offerUnsavedCopy<Omit<ListRecord, 'id' | 'type'>>(work, ({ name, description, data }) => {
        if (appStore.navigationStore.selectedListId === list.id) editList(appStore, list, { ...(name !== undefined && { name }), description: description ?? '', data });
    });
}
