import { getObjectPathAsString } from '../model/object-path.ts';
import type { QelNode } from '../model/object-tree.ts';
import { getProject } from './project-helpers.ts';
import type { Project } from './project.ts';
import type { ImportDirective } from './settings/directives.ts';

/** How a project uses another one. */
type Use = ImportDirective | 'masterProject';

/**
 * The path that leads from a project to an object of it, or of one that it uses: `getObjectFromStringPath` finds it there. Empty for a
 * project that has nothing to do with this one.
 */
export function getPathThroughImports(project: Project, object: QelNode): string {
    const way = findWayThroughImports(project, getProject(object)) ?? [];
    const steps = way.map(use => (use === 'masterProject' ? use : `${getObjectPathAsString(use)}/project`));
    return [...steps, getObjectPathAsString(object)].filter(Boolean).join('/');
}

/** The shortest one: projects may use each other. */
export function findWayThroughImports(from: Project, to: Project): readonly Use[] | undefined {
    const ways = new Map<Project, readonly Use[]>([[from, []]]);
    // Those that are found are looked through in turn.
    for (const [project, way] of ways) {
        if (project === to) return way;
        const add = (used: Project | undefined, use: Use) => {
            if (used && !ways.has(used)) ways.set(used, [...way, use]);
        };
        for (const directive of project.settings.general.imports) add(directive.project, directive);
        add(project.masterProject, 'masterProject');
    }
    return undefined;
}
