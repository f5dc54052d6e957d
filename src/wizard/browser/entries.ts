/*
 * Brings template repositories and catalogue examples into the one entry shape that the wizard
 * lists, and builds the filter for searching them. Project types arrive as keys and leave as
 * display names, or as undefined when the key is unknown. Examples that need a newer application
 * are dropped before the rest are sorted and converted.
 */
import { brivonVersion } from '../../base/common/brivon-version.ts';
import { stringCompare } from '../../base/common/text.ts';
import { compareVersions } from '../../base/common/versions.ts';
import { mirror } from '../../platform/browser/messages/main-process.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { PROJECT_TYPE_NAMES } from '../../project/common/project/project-types.ts';
import { getProjectIcon } from '../../ui/browser/icon/project-icons.tsx';
import { downloadAddress, type ExampleEntry } from '../common/examples.ts';
import { TEMPLATE_PICTURES, type TemplateDetails, type TemplateRepository } from '../common/new-projects-service.ts';
import type { ProjectTypeEntry } from './project-type-entry.ts';

const settings = mirror(settingsMirror);

const TEMPLATE_PREFIX = 'qel-flow-template-';

/** Others write these keys, and "constructor" is none. */
const typeNameOf = (projectType?: string) => (projectType && Object.hasOwn(PROJECT_TYPE_NAMES, projectType) ? PROJECT_TYPE_NAMES[projectType] : undefined);

/** Whether it has a repository of its own, which can be cloned. */
export const isGitProject = ({ repository }: ProjectTypeEntry): boolean => Boolean(repository) && repository !== settings.examplesRepository;

/** Whether an entry has every term of a search; "+" stands between terms. */
export function searchFilter(searchText: string): (entry: ProjectTypeEntry) => boolean {
    // "LVGL+git" becomes the terms "lvgl" and "git", which must both occur. An empty search gives
    // one empty term, which every entry contains.
    const terms = searchText.trim().toLowerCase().split('+');
    return entry => {
        const { projectName, projectType, description, keywords, targetPlatform } = entry;
        // The word "git" is added for entries with a repository of their own, so that a search can
        // find them by it.
        const texts = [projectName, projectType, description, keywords, targetPlatform, isGitProject(entry) ? 'git' : ''];
        const text = texts.filter(each => each?.trim()).join(', ').toLowerCase();
        return terms.every(term => text.includes(term));
    };
}

/**
 * The details are spread first, so that the fields derived from the repository win over details of
 * the same name. A repository called "qel-flow-template-clock" is listed as "clock"; a name
 * without the prefix stays whole.
 */
export const toTemplateEntry = (repository: TemplateRepository, details: TemplateDetails = {}): ProjectTypeEntry => ({
    ...details,
    id: repository.clone_url,
    repository: repository.html_url,
    projectType: typeNameOf(details.projectType),
    image: TEMPLATE_PICTURES + encodeURIComponent(repository.html_url),
    projectName: repository.name.startsWith(TEMPLATE_PREFIX) ? repository.name.slice(TEMPLATE_PREFIX.length) : repository.name
});

const toExampleEntry = (example: ExampleEntry): ProjectTypeEntry => {
    // The minimum version is taken out because it has served its purpose in the filter below and
    // is no part of an entry.
    const { minBrivonVersion, ...entry } = example;
    // The icon is chosen by the example's original type key, not by the display name that replaces
    // it in the entry.
    return {
        ...entry,
        id: downloadAddress(example),
        image: example.image || getProjectIcon(example.qelProjectPath, example.projectType, 128),
        projectType: typeNameOf(example.projectType),
        defaultProjectName: example.projectName
    };
};

/** The examples that this application can open, by name. */
export const toExampleEntries = (catalog: readonly ExampleEntry[]): ProjectTypeEntry[] =>
    catalog
        .filter(({ minBrivonVersion }) => !minBrivonVersion || compareVersions(brivonVersion, minBrivonVersion) >= 0)
        .sort((a, b) => stringCompare(a.projectName, b.projectName))
        .map(toExampleEntry);
