import { humanize } from '../../../base/common/text.ts';
import { info } from '../dialogs/project-dialogs.ts';
import { type Disputed, mergeProjects } from '../file/merge-projects.ts';
import type { JsonObject } from '../model/class-info.ts';
import { getHumanReadableObjectPath, humanizePropertyName } from '../model/labels.ts';
import { getJSON } from '../project/project-text.ts';
import { readProjectText } from './project-file.ts';
import { projectFiles } from './project-files.ts';
import type { ProjectStore } from './project-store.ts';

/**
 * Answers what writes into the file the changes of the store's project and those that another program has made there. Nothing where it
 * isn't known from what both have begun, or where the file holds no project now.
 */
export async function prepareMerge(store: ProjectStore, filePath: string): Promise<(() => Promise<void>) | undefined> {
    const before = store.project!._fileText;
    if (before === undefined) return undefined;
    const theirs = await readProjectText(filePath).then(parse).catch(() => undefined);
    if (!theirs) return undefined;
    return async () => {
        const { project, disputed } = mergeProjects(parse(before), parse(getJSON(store, 0)), theirs);
        await projectFiles().write(filePath, JSON.stringify(project, undefined, 2));
        if (disputed.length) void info(`"${store.title}" was merged with what another program has written.`, describeDisputed(store, disputed, 'your own'));
    };
}

const parse = (text: string | Uint8Array) => JSON.parse(typeof text === 'string' ? text : new TextDecoder().decode(text)) as JsonObject;

/** Whose values were taken where both sides have changed the same; nothing where they haven't. */
export function describeDisputed({ project }: ProjectStore, disputed: readonly Disputed[], taken: string): string {
    const name = ({ objID, property }: Disputed) => {
        const object = project!._objectsMap.get(objID);
        return object ? `${getHumanReadableObjectPath(object)} / ${humanizePropertyName(object, property)}` : humanize(property);
    };
    const names = [...new Set(disputed.map(name))];
    return names.length ? `Both have changed these values, of which ${taken} were taken: ${names.join('; ')}.` : '';
}
