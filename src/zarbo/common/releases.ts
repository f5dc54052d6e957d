import { compareVersions } from '../../base/common/versions.ts';
import { isRecord } from '../../base/common/is-record.ts';

export interface ReleaseAsset {
    name: string;
    browser_download_url: string;
    /** Such as "sha256:9f86…", where the host of the release tells it. */
    digest?: string;
}

/** A published version as hosts of code list it, with all that they tell. */
export interface Release {
    tag_name: string;
    prerelease: boolean;
    assets: ReleaseAsset[];
}

/** The firmware of a module. */
export interface ModuleRelease {
    version: string;
    url: string;
    /** By which its release notes are found. */
    tag?: string;
    digest?: string;
}

const isAsset = (value: any): value is ReleaseAsset => typeof value?.name === 'string' && typeof value.browser_download_url === 'string';

/** What is no release is left out. */
export function readReleases(list: unknown): Release[] {
    const entries: unknown[] = Array.isArray(list) ? list : [];
    return entries
        .filter(isRecord)
        .filter(({ tag_name: tag }) => typeof tag === 'string')
        .map(entry => ({ ...entry, prerelease: entry['prerelease'] === true, assets: Array.isArray(entry['assets']) ? entry['assets'].filter(isAsset) : [] }) as unknown as Release);
}

/** A module is upgraded by the first file of a release; one without any can't be installed. */
export const readModuleReleases = (list: unknown): ModuleRelease[] =>
    readReleases(list).flatMap(({ tag_name: tag, assets: [asset] }) => {
        if (!asset) return [];
        const { browser_download_url: url, digest } = asset;
        return [{ version: tag.replace(/^v/, ''), url, tag, ...(digest && { digest }) }];
    });

/** The greatest of some versions; nothing when there is none. */
export const findLatest = (versions: readonly string[]): string | undefined =>
    versions.reduce<string | undefined>((latest, version) => (latest === undefined || compareVersions(version, latest) > 0 ? version : latest), undefined);

/** What a release calls "v1.8", an instrument may call "1.8.0". */
export const isSameVersion = (a: string, b: string): boolean => {
    const [first, second] = [a, b].map(version => version.replace(/(\.0+)+$/, ''));
    return compareVersions(first!, second!) === 0;
};

/** The newest first. */
export const byVersion = (a: string, b: string): number => compareVersions(b, a);
