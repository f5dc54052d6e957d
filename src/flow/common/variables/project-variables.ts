/*
 * Holds the global variables, structures and enumerations that a project defines, and offers
 * lookups by name over them. The lookups for types mix in the built-in structures and
 * enumerations, so that callers find both kinds in one map. Built-in structures come with a plain
 * list of fields and are first wrapped to get a map of them, as the project's own have. The
 * declarations at the top tell the type system which class stands at each collection path and
 * under the key `variables` of a project.
 */
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { TypedName } from '../expression/expression-scope.ts';
import { getSystemEnums, type SystemEnum } from '../types/system-enums.ts';
import { SYSTEM_STRUCTURES, type SystemStructure } from '../types/system-structures.ts';
import { Enum } from './enum.ts';
import { Structure } from './structure.ts';
import { Variable } from './variable.ts';

declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        'variables/globalVariables': Variable;
        'variables/structures': Structure;
        'variables/enums': Enum;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        variables: ProjectVariables;
    }
}

/**
 * What a project's own structure and a wrapped built-in one have in common; users of `structsMap`
 * can rely on no more than this.
 */
type StructureLike = { name: string; fieldsMap: ReadonlyMap<string, TypedName> };

/**
 * Shared by all projects and keyed by the structure object itself, so each built-in structure is
 * wrapped once and keeps the same wrapper.
 */
const fieldsMaps = new Map<SystemStructure, StructureLike>();

function withFieldsMap(structure: SystemStructure): StructureLike {
    let found = fieldsMaps.get(structure);
    if (!found) {
        // The map refers to the field objects of the built-in structure and doesn't copy them.
        found = { name: structure.name, fieldsMap: new Map(structure.fields.map(field => [field.name, field])) };
        fieldsMaps.set(structure, found);
    }
    return found;
}

/** The global variables of a project, and the types that it defines. */
export class ProjectVariables extends QelObject {
    declare globalVariables: Variable[];
    declare structures: Structure[];
    declare enums: Enum[];

    /** The global variables by their plain names, as those see them who import the project. */
    get globalVariablesMap(): ReadonlyMap<string, Variable> {
        // If two variables have the same name, the later one in the list is found.
        return new Map(this.globalVariables.map(variable => [variable.name, variable]));
    }

    /** The enumerations that expressions can name. Built-in ones win. */
    get enumsMap(): ReadonlyMap<string, Enum | SystemEnum> {
        // The built-in enumerations are asked for with the project at hand, whereas the built-in
        // structures below are one fixed list.
        const systemEnums = getSystemEnums({ project: getProject(this) });
        // The order carries the rule: a Map keeps the last entry for a name, so the built-in ones
        // must come after the project's own.
        return new Map<string, Enum | SystemEnum>([...this.enums, ...systemEnums].map(entry => [entry.name, entry]));
    }

    /** The structures that types can name. Built-in ones win. */
    get structsMap(): ReadonlyMap<string, StructureLike> {
        // As with the enumerations, the built-in ones have to stand last to replace a project's
        // structure of the same name.
        const structures: StructureLike[] = [...this.structures, ...SYSTEM_STRUCTURES.map(withFieldsMap)];
        return new Map(structures.map(structure => [structure.name, structure]));
    }

    static override classInfo: ClassInfo<ProjectVariables> = makeClassInfo({
        label: () => 'Variables',
        defaultValue: { globalVariables: [], structures: [], enums: [] },
        properties: [
            { name: 'globalVariables', type: PropertyType.Array, typeClass: Variable, hideInPropertyGrid: true },
            { name: 'structures', type: PropertyType.Array, typeClass: Structure, hideInPropertyGrid: true },
            { name: 'enums', type: PropertyType.Array, typeClass: Enum, hideInPropertyGrid: true }
        ]
    });
}
registerClass('ProjectVariables', ProjectVariables);
cacheGetters(ProjectVariables, ['globalVariablesMap', 'enumsMap', 'structsMap'], { isKept: true });
