import { getObjectFromStringPath } from '../model/object-path.ts';
import { getKey, getParentNotObservable, type QelNode } from '../model/object-tree.ts';
import type { QelObject } from '../model/qel-object.ts';
import { findWayThroughImports } from './path-through-imports.ts';
import { getProject } from './project-helpers.ts';
import type { Project } from './project.ts';
import type { ImportDirective } from './settings/directives.ts';

/*
 * What is stored of an object outside of its project stands under a key that stays with it: its place and its name can be another's by the
 * next time. "#ID" is an object, "#ID#NAME" a list in it. Copies of a project share their ids, so an object of an imported one has those of
 * the imports before its own.
 */
const SIGN = '#';

/** Keys that were stored before are paths, or names. */
export const isLastingKey = (key: string): boolean => key.startsWith(SIGN);

/** Keys are made whenever something changes: nobody needs to hear of ids. */
const idOf = (object: QelObject): string => object._qel_values.objID as string;

export function getLastingKey(node: QelNode): string {
    const isList = Array.isArray(node);
    const owner = (isList ? getParentNotObservable(node) : node) as QelObject;
    const project = getProject(owner);
    const main = project._store?.project;
    const way = main && main !== project ? findWayThroughImports(main, project) : undefined;
    const ids = [...(way ?? []).map(use => (use === 'masterProject' ? use : idOf(use))), idOf(owner)];
    return SIGN + ids.join('/') + (isList ? SIGN + getKey(node) : '');
}

/** Also finds what was stored under the object's path. */
export function findByLastingKey(main: Project, key: string): QelNode | undefined {
    if (!isLastingKey(key)) return getObjectFromStringPath(main, key);
    const [, way = '', list] = key.split(SIGN);
    const ids = way.split('/');
    const id = ids.pop()!;
    let project: Project | undefined = main;
    for (const step of ids) project = step === 'masterProject' ? project?.masterProject : (project?._objectsMap.get(step) as ImportDirective | undefined)?.project;
    const owner = project?._objectsMap.get(id) as (QelObject & Record<string, QelNode | undefined>) | undefined;
    return list === undefined ? owner : owner?.[list];
}
