import { action, observable, type ObservableMap } from 'mobx';
import type { StoreCollection, StoreOperation, WriteOptions } from './store.ts';

/** What an object of a collection may do when it appears or goes; not for records that were merely read. */
export interface StoredObjectHooks {
    afterCreate?(): void;
    afterRestore?(): void;
    afterDelete?(): void;
}

export interface ObjectsCollection<Live> extends StoreCollection<any> {
    /** By id. */
    readonly objects: ObservableMap<string, Live>;
}

export interface CollectionOptions<Live> {
    /** For collections of the trash. */
    skipHooks?: boolean;
    /** Makes the live object of a record, where the store's declaration can't: because it differs between processes. */
    create?: (row: any) => Live;
}

/** The live objects of a watched store, in an observable map. */
export function createStoreObjectsCollection<Live extends object = any>(options: CollectionOptions<Live> = {}): ObjectsCollection<Live> {
    const { skipHooks = false, create } = options;
    const objects = observable.map<string, Live>([], { deep: false });

    return {
        objects,
        createObject: action((row: any, op: StoreOperation) => {
            const object: Live & StoredObjectHooks = create ? create(row) : row;
            objects.set(row.id, object);
            if (skipHooks) return;
            if (op === 'create') object.afterCreate?.();
            else if (op === 'restore') object.afterRestore?.();
        }),
        updateObject: action((changes: { id: string }) => {
            const object = objects.get(changes.id);
            if (!object) return;
            // Plain records aren't observable by themselves: a new one in the map is.
            if (Object.getPrototypeOf(object) === Object.prototype) objects.set(changes.id, { ...object, ...changes });
            else Object.assign(object, changes);
        }),
        deleteObject: action((gone: { id?: string; oid?: string }, _op: StoreOperation, { deletePermanently }: WriteOptions = {}) => {
            const remove = (id: string) => {
                const object = objects.get(id) as (Live & StoredObjectHooks) | undefined;
                if (!skipHooks && !deletePermanently) object?.afterDelete?.();
                objects.delete(id);
            };
            if (gone.id !== undefined) remove(gone.id);
            else for (const [id, object] of [...objects]) if ((object as { oid?: string }).oid === gone.oid) remove(id);
        })
    };
}
