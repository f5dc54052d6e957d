import { readdir } from 'node:fs/promises';
import { join } from 'node:path';
import { parseXmlString, type XmlElement } from '../../../base/common/xml.ts';
import { createEmptyFile, readForeignFile, writeJsObjectToFile } from '../../../base/node/files.ts';
import { INSTRUMENT_EXTENSION_TYPE } from '../../../platform/common/extensions/extension-descriptor.ts';
import { isExtensionId } from '../../../platform/common/extensions/extension-ids.ts';
import { type PackageFile, readPackageFile } from '../../../platform/node/extensions/package-file.ts';
import {
    EMPTY_INSTRUMENT_PROPERTIES,
    type InstrumentExtensionDescriptor,
    type InstrumentExtensionSection
} from '../../common/extension/instrument-extension.ts';
import { readDashboards } from '../../common/extension/instrument-properties.ts';
import { isCommandLineEnding } from '../../common/instrument-record.ts';

/**
 * Reads the instrument extension in a folder. Nothing when the folder's package is none of this application; fails when
 * it is no instrument extension at all, can't be read, or has an id that could not name its own folder.
 */
export async function loadInstrumentExtension(folder: string): Promise<InstrumentExtensionDescriptor | undefined> {
    const names = await readdir(folder);
    const idf = await readIdf(folder, names);
    let packageFile = names.includes('package.json') ? await readPackageFile<InstrumentExtensionSection>(folder) : undefined;
    if (!packageFile && !idf?.attribute('guid')) throw new Error('Unknown extension type!');
    const isBareIdf = !packageFile;
    // Nothing is written into a folder that is refused.
    const id = idf?.attribute('guid') ?? packageFile?.id ?? '';
    if ((isBareIdf || packageFile!.brivon) && !isExtensionId(id)) throw new Error(`The extension has no usable id: "${id}"`);
    if (!packageFile) packageFile = await makeEditable(folder, idf!);
    if (!packageFile.brivon) return undefined;

    const descriptor = describe(id, packageFile, packageFile.brivon, idf);
    const isEditable = isBareIdf || names.includes('.editable');
    return {
        ...descriptor,
        image: names.includes('image.png') ? 'image.png' : undefined,
        isEditable,
        isDirty: isEditable,
        installationFolderPath: folder
    };
}

/** The root of the folder's instrument definition file, if there is a readable one. */
export async function readIdf(folder: string, names?: string[]): Promise<XmlElement | undefined> {
    const name = (names ?? (await readdir(folder))).find(name => name.toLowerCase().endsWith('.idf'));
    const root = name === undefined ? undefined : parseXmlString(await readDefinition(join(folder, name)));
    return root?.name === 'ScpiConfigurations' ? root : undefined;
}

/** The text of a definition file. Some programs write them in UTF-16, and say so at the beginning. */
export async function readDefinition(path: string): Promise<string> {
    const bytes = await readForeignFile(path);
    const encoding = bytes[0] === 0xff && bytes[1] === 0xfe ? 'utf-16le' : bytes[0] === 0xfe && bytes[1] === 0xff ? 'utf-16be' : 'utf-8';
    return new TextDecoder(encoding).decode(bytes);
}

function describe(id: string, packageFile: PackageFile<InstrumentExtensionSection>, section: InstrumentExtensionSection, idf: XmlElement | undefined) {
    const read = (attribute: string, fallback: string) => idf?.attribute(attribute) ?? fallback;
    const { commandLineEnding } = section.properties ?? {};
    return {
        id,
        extensionType: INSTRUMENT_EXTENSION_TYPE,
        preInstalled: false,
        name: idf ? read('name', 'Unknown name') : (packageFile.name ?? ''),
        displayName: packageFile.displayName,
        shortName: idf ? read('shortName', '') : (packageFile.name ?? ''),
        description: idf ? read('description', 'Unknown description.') : (packageFile.description ?? ''),
        moreDescription: typeof section.moreDescription === 'string' ? section.moreDescription : undefined,
        version: packageFile.version ?? '',
        author: idf ? read('author', 'Unknown author') : (packageFile.author ?? ''),
        properties: { ...section, dashboards: readDashboards(section.dashboards) },
        revisionNumber: read('revisionNumber', ''),
        supportedModels: read('supportedModels', ''),
        // Packages written by this application have it in the singular.
        revisionComments: idf?.attribute('revisionComments') ?? read('revisionComment', ''),
        commandsProtocol: idf ? 'SCPI' : 'PROPRIETARY',
        commandLineEnding: isCommandLineEnding(commandLineEnding) ? commandLineEnding : idf ? 'newline' : 'no-line-ending',
        download: packageFile.download,
        sha256: packageFile.sha256
    } as const;
}

/** A folder with definition files alone gets a package file, and its user may change it. */
async function makeEditable(folder: string, idf: XmlElement): Promise<PackageFile<InstrumentExtensionSection>> {
    const packageFile: PackageFile<InstrumentExtensionSection> = {
        name: idf.attribute('name') ?? 'Unknown name',
        version: idf.attribute('firmwareVersion') ?? 'Unknown version',
        brivon: EMPTY_INSTRUMENT_PROPERTIES
    };
    createEmptyFile(join(folder, '.editable'));
    await writeJsObjectToFile(join(folder, 'package.json'), packageFile);
    return packageFile;
}
