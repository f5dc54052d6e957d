/*
 * Finds the installed extension of an instrument and loads its command catalog through the main
 * process. Catalogs are kept per descriptor object, so instruments with the same extension share
 * one.
 */
import { extensions } from '../../platform/browser/extensions/extensions.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { INSTRUMENT_EXTENSION_TYPE } from '../../platform/common/extensions/extension-descriptor.ts';
import type { InstrumentExtensionDescriptor } from '../common/extension/instrument-extension.ts';
import { instrumentExtensionsService } from '../common/extension/instrument-extensions-service.ts';
import { CommandCatalog } from '../common/scpi/command-catalog.ts';

/** The installed extension of this id, if it describes an instrument. */
export function findInstrumentExtension(id: string): InstrumentExtensionDescriptor | undefined {
    const extension = extensions.get(id);
    return extension?.extensionType === INSTRUMENT_EXTENSION_TYPE ? (extension as InstrumentExtensionDescriptor) : undefined;
}

/**
 * Keys are held weakly and compared by identity: a new descriptor object means a new read, and the
 * old catalog can be collected.
 */
const catalogs = new WeakMap<InstrumentExtensionDescriptor, Promise<CommandCatalog>>();

/** The commands of an extension, read once for as long as it stays installed. Empty when they can't be read. */
export function loadCommandCatalog(extension: InstrumentExtensionDescriptor): Promise<CommandCatalog> {
    let catalog = catalogs.get(extension);
    if (!catalog) {
        // The promise is kept rather than its result, so callers that come while the read is still
        // running share it.
        catalog = mainProcess
            .client(instrumentExtensionsService)
            .loadCommands(extension.id)
            .then(
                commands => new CommandCatalog(JSON.parse(new TextDecoder().decode(commands))),
                error => {
                    console.warn(`The commands of "${extension.name}" can't be read:`, error);
                    // This empty catalog is kept as well, so a failed read isn't repeated for the
                    // same descriptor.
                    return new CommandCatalog();
                }
            );
        catalogs.set(extension, catalog);
    }
    return catalog;
}
