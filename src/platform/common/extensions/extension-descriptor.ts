import { firstWord } from '../../../base/common/text.ts';

/** Functions for measurements on charts. */
export const MEASUREMENT_FUNCTIONS = 'measurement-functions';
/** Components and types for the flows of projects. */
export const PROJECT_EXTENSION = 'pext';
/** The description of an instrument. */
export const INSTRUMENT_EXTENSION_TYPE = 'zidi';

/** What is known of an extension, installed or offered by a catalog, without running any of its code. */
export interface ExtensionDescriptor {
    id: string;
    /** "measurement-functions", "pext", or the type of a kind that a feature has registered. */
    extensionType: string;
    name: string;
    displayName?: string | undefined;
    /** Dotted numbers. */
    version: string;
    author?: string | undefined;
    description?: string | undefined;
    moreDescription?: string | undefined;
    /** The address of its picture. */
    image?: string | undefined;
    /** Where the package can be had, and the SHA-256 digest of it. */
    download?: string | undefined;
    sha256?: string | undefined;
    /** The application's own extensions, which no list offers. */
    preInstalled?: boolean | undefined;
    /** Only installed extensions have one. */
    installationFolderPath?: string | undefined;
    /** The "brivon" section of the package file, as far as views need it. */
    properties?: { shortcuts?: unknown } | undefined;
    /** The module with the extension's code; only some kinds have one. */
    codeAddress?: string | undefined;
    /** The user may change it, and has. */
    isEditable?: boolean | undefined;
    isDirty?: boolean | undefined;
    commandsProtocol?: string | undefined;
}

/** What lists of extensions show, in characters. Anybody writes it, and whoever can't use the lists can't uninstall the extension either. */
const LONGEST = { name: 1000, displayName: 1000, shortName: 1000, version: 1000, author: 1000, description: 10_000, moreDescription: 100_000 };

/** The same extension with texts that lists can show. */
export function withShownTexts<Descriptor extends ExtensionDescriptor>(extension: Descriptor): Descriptor {
    const texts = Object.entries(LONGEST).flatMap(([key, length]) => {
        const text = extension[key as keyof Descriptor];
        return typeof text === 'string' && text.length > length ? [[key, text.slice(0, length)]] : [];
    });
    return { ...extension, ...Object.fromEntries(texts) };
}

/** The name that lists, titles and messages show. */
export const getExtensionTitle = ({ displayName, name }: Pick<ExtensionDescriptor, 'displayName' | 'name'>): string => displayName || name;

/** The first word of the title. */
export const getManufacturer = (extension: Pick<ExtensionDescriptor, 'displayName' | 'name'>): string =>
    firstWord(getExtensionTitle(extension));

/** Whether a package describes an instrument, or only data about one; not for project extensions. @contract */
export function isInstrumentExtension(description: { brivon?: { main?: unknown } | undefined; properties?: unknown }): boolean {
    return description.brivon ? !description.brivon.main : Boolean(description.properties);
}

/**
 * The order in which an installation sees two versions. Unlike elsewhere, of two that count the same the shorter text is
 * the older one.
 */
export function compareInstalledVersions(a: string, b: string): number {
    const [first, second] = [a.split('.'), b.split('.')];
    for (let i = 0; i < Math.min(first.length, second.length); i++) {
        const [x, y] = [Number.parseInt(first[i]!), Number.parseInt(second[i]!)];
        if (Number.isNaN(x) || Number.isNaN(y)) {
            if (first[i] !== second[i]) return first[i]! < second[i]! ? -1 : 1;
        } else if (x !== y) return x - y;
    }
    return a.length - b.length;
}
