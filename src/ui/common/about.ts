import { compareVersions } from '../../base/common/versions.ts';
import { defineService, method } from '../../platform/common/messages/contract.ts';

/** The product's addresses. Names under ".example" lead nowhere: the publisher of a release puts its own here. */
export const PRODUCT_LINKS = {
    home: 'https://brivon.example/',
    sourceRepository: 'https://github.brivon.example/',
    /** What new projects can begin with. */
    projectTemplates: 'https://github.brivon.example/project-templates',
    /** Answers the published releases as a JSON list. */
    releaseList: 'https://github.brivon.example/releases.json',
    /** A "v" and a version follow. */
    releasePage: 'https://github.brivon.example/releases/tag/'
};

/** Whether a publisher has put an address of his own there. */
export const leadsSomewhere = (address: string): boolean => !new URL(address).hostname.endsWith('.example');

export const releaseLink = (version: string): string => `${PRODUCT_LINKS.releasePage}v${version}`;

/** What only the main process can tell the About box. */
export const aboutService = defineService('about', {
    /** When the program that runs was written to disk, in milliseconds since 1970. */
    buildTime: method<number>()(),
    /** What the release list answered. */
    listReleases: method<unknown>()()
});

/** The newest version of a release list; nothing when there is none. */
export function latestVersion(releases: unknown): string | undefined {
    if (!Array.isArray(releases)) return undefined;
    const tags = releases.map(release => release?.tag_name).filter((tag): tag is string => typeof tag === 'string' && tag !== 'nightly-build');
    if (tags.length === 0) return undefined;
    return tags.reduce((latest, tag) => (compareVersions(tag, latest) > 0 ? tag : latest)).replace(/^v/i, '');
}
