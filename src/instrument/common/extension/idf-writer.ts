/*
 * Builds the text of an instrument's IDF file from its definition. The definition's fields become
 * attributes of one root element, and inside it stand a fixed error query and the name of the SDL
 * file. Nothing is written to disk here.
 */
import type { InstrumentDefinition } from './instrument-package.ts';
import { element } from './xml-writer.ts';

/** The file that tells which instrument it is, and names the one with its commands. */
export function buildIdf(definition: InstrumentDefinition): string {
    // A field that is absent becomes an empty attribute: `element` would leave out one that is
    // undefined.
    const attributes = {
        name: definition.idfName ?? '',
        shortName: definition.idfShortName ?? '',
        firmwareVersion: definition.idfFirmwareVersion ?? '',
        guid: definition.idfGuid,
        revisionNumber: definition.idfRevisionNumber ?? '',
        schemaVersion: '2.1',
        sdlSchemaVersion: '1.3',
        xmlns: 'http://brivon/schemas/SCD/2008',
        description: definition.idfDescription ?? '',
        supportedModels: definition.idfSupportedModels ?? '',
        // Its readers know it in the singular.
        revisionComment: definition.idfRevisionComments ?? '',
        author: definition.idfAuthor ?? ''
    };
    const root = element('ScpiConfigurations', attributes, [
        element('ErrorHandling', {}, [element('ErrorQuery', { command: ':SYST:ERR?' })]),
        element('File', { name: `${definition.extensionName}.sdl`, type: 'sdl' })
    ]);
    return `<?xml version="1.0" encoding="utf-8"?>\n${root}\n`;
}
