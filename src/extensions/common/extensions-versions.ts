import { compareVersions } from '../../base/common/versions.ts';
import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';

export enum ViewFilter {
    ALL,
    INSTALLED,
    NOT_INSTALLED,
    NEW_VERSIONS
}

export const isInstalled = (extension: ExtensionDescriptor): boolean => Boolean(extension.installationFolderPath);

/** Everything that is known of one extension. */
export interface ExtensionVersions {
    /** Newest first, each version once. */
    allVersions: ExtensionDescriptor[];
    latestVersion: ExtensionDescriptor;
    installedVersion: ExtensionDescriptor | undefined;
    /** The installed version or else the latest: what lists show and searches look at. */
    versionInFocus: ExtensionDescriptor;
}

export const hasNewVersion = ({ installedVersion, latestVersion }: ExtensionVersions): boolean =>
    installedVersion !== undefined && compareVersions(latestVersion.version, installedVersion.version) > 0;

const FILTERS: Record<ViewFilter, (versions: ExtensionVersions) => boolean> = {
    [ViewFilter.ALL]: () => true,
    [ViewFilter.INSTALLED]: ({ installedVersion }) => installedVersion !== undefined,
    [ViewFilter.NOT_INSTALLED]: ({ installedVersion }) => installedVersion === undefined,
    [ViewFilter.NEW_VERSIONS]: hasNewVersion
};

/** Merges what is installed and what a catalog offers into one record for each extension. */
export class ExtensionsVersionsCatalogBuilder {
    readonly #byId = new Map<string, ExtensionVersions>();

    /** In the order in which the extensions were first added. */
    get extensionsVersions(): ExtensionVersions[] {
        return [...this.#byId.values()];
    }

    addExtension(extension: ExtensionDescriptor): void {
        const known = this.#byId.get(extension.id);
        const installedVersion = isInstalled(extension) ? extension : known?.installedVersion;
        const isLatest = !known || compareVersions(extension.version, known.latestVersion.version) > 0;
        const latestVersion = isLatest ? extension : known.latestVersion;
        this.#byId.set(extension.id, {
            allVersions: addVersion(known?.allVersions ?? [], extension),
            latestVersion,
            installedVersion,
            versionInFocus: installedVersion ?? latestVersion
        });
    }

    get(extensionType?: string, filter = ViewFilter.ALL, searchText = '', excludedNames: readonly string[] = []): ExtensionVersions[] {
        const terms = searchText.trim().toLowerCase().split('+');
        return this.extensionsVersions.filter(versions => {
            const { versionInFocus } = versions;
            if (extensionType && versionInFocus.extensionType !== extensionType) return false;
            if (excludedNames.includes(versionInFocus.name) || !FILTERS[filter](versions)) return false;
            const text = searchText ? textOf(versionInFocus) : '';
            return terms.every(term => text.includes(term));
        });
    }

    getById(id: string): ExtensionVersions | undefined {
        return this.#byId.get(id);
    }
}

/** An installed copy stands for its version, whatever the catalog says of that. */
function addVersion(versions: ExtensionDescriptor[], extension: ExtensionDescriptor): ExtensionDescriptor[] {
    const at = versions.findIndex(({ version }) => compareVersions(version, extension.version) <= 0);
    if (at < 0) return [...versions, extension];
    const isKnown = compareVersions(versions[at]!.version, extension.version) === 0;
    if (isKnown && !isInstalled(extension)) return versions;
    return versions.toSpliced(at, isKnown ? 1 : 0, extension);
}

const textOf = ({ name, displayName, description, author }: ExtensionDescriptor): string =>
    [name, displayName, description, author]
        .filter(text => text?.trim())
        .join(', ')
        .toLowerCase();

/** Both descriptions, each as a sentence on a line of its own. */
export function getFullDescription({ description, moreDescription }: ExtensionDescriptor): string {
    if (!moreDescription) return description ?? '';
    return [description, moreDescription].filter(text => text?.trim()).map(text => text!.trim().replace(/\.?$/, '.')).join('\n');
}

