import { computed, type IComputedValue } from 'mobx';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getImportPrefix } from '../../../project/common/project/asset-names.ts';
import { IMPORT_AS_PREFIX } from '../../../project/common/project/assets.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';

/*
 * The name of a structure or enumeration means something only in the project in which it stands. Where projects use each other, those of
 * the others have the name of their project before their own: "struct:Point" of an import is "struct:lib.Point" here.
 */

const NAMED_TYPE = /^((?:array:)*(?:struct|enum):)([^$].*)$/;

/** The name by which one project knows a type, turned into that of another one. */
export function translateType(type: string, from: Project, to: Project): string {
    if (from === to) return type;
    const [, start = '', name = ''] = NAMED_TYPE.exec(type) ?? [];
    if (!name) return type;
    const found = findOwner(from, name);
    if (!found) return type;
    return start + (found.owner === to ? '' : (getPrefixes(found.owner).get(found.owner) ?? '')) + found.name;
}

/** The project that has the structure or enumeration, and its name there; nothing for built-in ones and for those that nobody has. */
export function findOwner(project: Project, name: string): { owner: Project; name: string } | undefined {
    if (isDefinedIn(project, name)) return { owner: project, name };
    if (!name.includes(IMPORT_AS_PREFIX)) return undefined;
    for (const [owner, prefix] of getPrefixes(project)) {
        const rest = name.startsWith(prefix) ? name.slice(prefix.length) : '';
        if (isDefinedIn(owner, rest)) return { owner, name: rest };
    }
    return undefined;
}

const isDefinedIn = ({ variables }: Project, name: string): boolean =>
    (variables?.structsMap.get(name) ?? variables?.enumsMap.get(name)) instanceof QelObject;

const ofStores = new WeakMap<ProjectStore, IComputedValue<ReadonlyMap<Project, string>>>();

/** What stands before the types of each project in the others. */
function getPrefixes(project: Project): ReadonlyMap<Project, string> {
    const store = getProjectStore(project);
    let prefixes = ofStores.get(store);
    if (!prefixes) ofStores.set(store, (prefixes = computed(() => makePrefixes(store), { keepAlive: true })));
    return prefixes.get();
}

/** An import needs no name, and neither has the main project one. */
function makePrefixes(store: ProjectStore): ReadonlyMap<Project, string> {
    const prefixes = new Map<Project, string>();
    const taken = new Set<string>();
    for (const project of store.openProjectsManager.projects) {
        const wanted = getImportPrefix(project) || `${project.projectName}${IMPORT_AS_PREFIX}`;
        let prefix = wanted;
        for (let count = 2; taken.has(prefix); count++) prefix = `${count}${wanted}`;
        taken.add(prefix);
        prefixes.set(project, prefix);
    }
    return prefixes;
}
