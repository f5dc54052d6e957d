import { readdir, readFile, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { parseXmlString, type XmlElement } from '../../../base/common/xml.ts';
import {
    EMPTY_INSTRUMENT_PROPERTIES,
    INSTRUMENT_EXTENSION_TYPE,
    type InstrumentExtensionDescriptor,
    type InstrumentExtensionSection
} from '../../common/extension/instrument-extension.ts';
import { isCommandLineEnding } from '../../common/instrument-record.ts';

interface PackageFile {
    id?: string;
    name?: string;
    displayName?: string;
    version?: string;
    description?: string;
    author?: string;
    download?: string;
    sha256?: string;
    brivon?: InstrumentExtensionSection;
}

/**
 * Reads the instrument extension in a folder. Nothing when the folder's package is none of this application; fails when
 * it is no instrument extension at all, can't be read, or has an id that could not name its own folder.
 */
export async function loadInstrumentExtension(folder: string): Promise<InstrumentExtensionDescriptor | undefined> {
    const names = await readdir(folder);
    const idf = await readIdf(folder, names);
    let packageFile = names.includes('package.json') ? await readPackageFile(folder) : undefined;
    if (!packageFile && !idf?.attribute('guid')) throw new Error('Unknown extension type!');
    const isBareIdf = !packageFile;
    if (!packageFile) packageFile = await makeEditable(folder, idf!);
    if (!packageFile.brivon) return undefined;

    const descriptor = describe(packageFile, packageFile.brivon, idf);
    if (!isExtensionId(descriptor.id)) throw new Error(`The extension has no usable id: "${descriptor.id}"`);
    const isEditable = isBareIdf || names.includes('.editable');
    return {
        ...descriptor,
        image: names.includes('image.png') ? 'image.png' : undefined,
        isEditable,
        isDirty: isEditable,
        installationFolderPath: folder
    };
}

/** Whether an id can be the name of the extension's folder: one name, not hidden, that leads nowhere else. */
export function isExtensionId(id: unknown): id is string {
    return typeof id === 'string' && /^[\w@][\w.@ -]*$/.test(id) && !id.endsWith('.') && !id.endsWith(' ');
}

/** The root of the folder's instrument definition file, if there is a readable one. */
export async function readIdf(folder: string, names?: string[]): Promise<XmlElement | undefined> {
    const name = (names ?? (await readdir(folder))).find(name => name.toLowerCase().endsWith('.idf'));
    const root = name === undefined ? undefined : parseXmlString(await readFile(join(folder, name), 'utf8'));
    return root?.name === 'ScpiConfigurations' ? root : undefined;
}

export async function readPackageFile(folder: string): Promise<PackageFile> {
    const path = join(folder, 'package.json');
    try {
        const content = JSON.parse(await readFile(path, 'utf8'));
        if (typeof content === 'object' && content !== null) return content;
    } catch (error) {
        throw new Error(`${path} can't be read: ${(error as Error).message}`);
    }
    throw new Error(`${path} is no package file`);
}

function describe(packageFile: PackageFile, section: InstrumentExtensionSection, idf: XmlElement | undefined) {
    const read = (attribute: string, fallback: string) => idf?.attribute(attribute) ?? fallback;
    const { commandLineEnding } = section.properties ?? {};
    return {
        id: idf?.attribute('guid') ?? packageFile.id ?? '',
        extensionType: INSTRUMENT_EXTENSION_TYPE,
        preInstalled: false,
        name: idf ? read('name', 'Unknown name') : (packageFile.name ?? ''),
        displayName: packageFile.displayName,
        shortName: idf ? read('shortName', '') : (packageFile.name ?? ''),
        description: idf ? read('description', 'Unknown description.') : (packageFile.description ?? ''),
        moreDescription: section.moreDescription,
        version: packageFile.version ?? '',
        author: idf ? read('author', 'Unknown author') : (packageFile.author ?? ''),
        properties: section,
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
async function makeEditable(folder: string, idf: XmlElement): Promise<PackageFile> {
    const packageFile: PackageFile = {
        name: idf.attribute('name') ?? 'Unknown name',
        version: idf.attribute('firmwareVersion') ?? 'Unknown version',
        brivon: EMPTY_INSTRUMENT_PROPERTIES
    };
    await writeFile(join(folder, '.editable'), '');
    await writeFile(join(folder, 'package.json'), JSON.stringify(packageFile, undefined, 4));
    return packageFile;
}
