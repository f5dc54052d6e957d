import { readdir } from 'node:fs/promises';
import type { ExtensionKind } from '../../../platform/node/extensions/load-extension.ts';
import { loadInstrumentExtension } from './load-instrument-extension.ts';

const isDefinition = (name: string): boolean => name.toLowerCase().endsWith('.idf');

/** How the registry of extensions reads those of instruments. */
export const instrumentExtensionKind: ExtensionKind = {
    async load(folder) {
        const names = await readdir(folder);
        if (!names.some(name => name === 'package.json' || isDefinition(name))) return;
        const extension = await loadInstrumentExtension(folder);
        // Long lists of commands are read when somebody needs them.
        return extension && { ...extension, properties: { ...extension.properties, instrumentCommands: undefined } };
    },
    isDescriptorFile: isDefinition
};
