import { getObjectPathAsString } from '../model/object-path.ts';
import type { QelNode } from '../model/object-tree.ts';
import { getProject } from './project-helpers.ts';
import type { Project } from './project.ts';

/**
 * The path that leads from a project to an object of it, or of one that it uses: `getObjectFromStringPath` finds it there. Empty for a
 * project that has nothing to do with this one.
 */
export function getPathThroughImports(project: Project, object: QelNode): string {
    return [findWay(project, getProject(object)), getObjectPathAsString(object)].filter(Boolean).join('/');
}

/** The shortest one: projects may use each other. */
function findWay(from: Project, to: Project): string | undefined {
    const ways = new Map<Project, string>([[from, '']]);
    // Those that are found are looked through in turn.
    for (const [project, way] of ways) {
        if (project === to) return way;
        const add = (used: Project | undefined, path: string) => {
            if (used && !ways.has(used)) ways.set(used, way ? `${way}/${path}` : path);
        };
        for (const [index, directive] of project.settings.general.imports.entries()) add(directive.project, `settings/general/imports/${index}/project`);
        add(project.masterProject, 'masterProject');
    }
    return undefined;
}
