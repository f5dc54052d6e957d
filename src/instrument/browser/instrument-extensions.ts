import { observable, runInAction } from 'mobx';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import type { InstrumentExtensionDescriptor } from '../common/extension/instrument-extension.ts';
import { instrumentExtensionsService } from '../common/extension/instrument-extensions-service.ts';
import { CommandCatalog } from '../common/scpi/command-catalog.ts';

/** Where loaded extensions are found. What it reads should be observable, so that instruments follow what is installed. */
export type FindInstrumentExtension = (id: string) => InstrumentExtensionDescriptor | undefined;

const source = observable.box<FindInstrumentExtension>(() => undefined, { deep: false });

/** The registry of extensions sets this once. */
export function provideInstrumentExtensions(find: FindInstrumentExtension): void {
    runInAction(() => source.set(find));
}

export function findInstrumentExtension(id: string): InstrumentExtensionDescriptor | undefined {
    return source.get()(id);
}

const catalogs = new WeakMap<InstrumentExtensionDescriptor, Promise<CommandCatalog>>();

/** The commands of an extension, read once for as long as it stays installed. Empty when they can't be read. */
export function loadCommandCatalog(extension: InstrumentExtensionDescriptor): Promise<CommandCatalog> {
    let catalog = catalogs.get(extension);
    if (!catalog) {
        catalog = mainProcess
            .client(instrumentExtensionsService)
            .loadCommands(extension.id)
            .then(
                commands => new CommandCatalog(commands),
                error => {
                    console.warn(`The commands of "${extension.name}" can't be read:`, error);
                    return new CommandCatalog();
                }
            );
        catalogs.set(extension, catalog);
    }
    return catalog;
}
