import { action, observable } from 'mobx';
import { guid } from '../../base/common/guid.ts';
import '../../platform/browser/database/connect.ts';
import type { StoreWriter } from '../../platform/common/database/database-backend.ts';
import type { WatchFilter } from '../../platform/common/database/store.ts';
import type { InstrumentExtensionDescriptor } from '../common/extension/instrument-extension.ts';
import { instrumentStore } from '../common/instrument-store.ts';
import { changeGroupName } from '../common/shortcut-groups.ts';
import { InstrumentObject } from './instrument-object.ts';

/** The live objects of stored instruments, by their ids, kept current from now on. */
export function watchInstruments(filter?: WatchFilter): { objects: ReadonlyMap<string, InstrumentObject>; ready: Promise<void> } {
    const objects = observable.map<string, InstrumentObject>([], { deep: false });
    const { ready } = instrumentStore.watch(
        {
            createObject: action(row => void objects.set(row.id, new InstrumentObject(row))),
            updateObject: action(changes => objects.get(changes.id)?.update(changes)),
            deleteObject: action(({ id }) => void (id !== undefined && objects.delete(id)))
        },
        filter
    );
    return { objects, ready };
}

const stored = watchInstruments();

/** Every instrument that isn't deleted, by its id. */
export const instruments = stored.objects;

export const findInstrumentByUuid = (uuid: string): InstrumentObject | undefined => [...instruments.values()].find(instrument => instrument.uuid === uuid);

/** Completes when the instruments of the database are there. */
export const instrumentsReady = stored.ready;

/** With its id, where another one is called the same. */
export function getDistinctName({ id, name }: InstrumentObject): string {
    return [...instruments.values()].some(other => other.id !== id && other.name === name) ? `[${id}] ${name}` : name;
}

/** Adds an instrument of the extension's kind and gives its id. */
export function createInstrument(extension: Pick<InstrumentExtensionDescriptor, 'id' | 'commandsProtocol' | 'commandLineEnding'>): Promise<string> {
    return instrumentStore.createObject({
        uuid: guid(),
        instrumentExtensionId: extension.id,
        autoConnect: false,
        recordHistory: true,
        commandsProtocol: extension.commandsProtocol,
        commandLineEnding: extension.commandLineEnding
    });
}

/** Lets every instrument that shows the group follow its new name. Call it in the transaction that renames the group. */
export function changeGroupNameInInstruments(writer: StoreWriter, oldName: string, newName?: string): void {
    for (const { id, selectedShortcutGroups } of instruments.values()) {
        const groups = changeGroupName(selectedShortcutGroups, oldName, newName);
        if (groups !== selectedShortcutGroups) writer.update(instrumentStore, { id, selectedShortcutGroups: groups });
    }
}

/** No instrument shows the group any more. Call it in the transaction that deletes the group. */
export function deleteGroupInInstruments(writer: StoreWriter, groupName: string): void {
    changeGroupNameInInstruments(writer, groupName);
}
