/*
 * Collects the names of the types on offer in a project and groups them into captioned sections.
 * Two traits of the project decide which lists are filled at all. Prefixes are added only when the
 * sections are put together, so that one list of bare names can feed both a type's own section and
 * that of its arrays.
 */
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { getBasicTypeNames, getObjectVariableTypes } from './project-value-types.ts';
import { getSystemEnums } from './system-enums.ts';
import { SYSTEM_STRUCTURES } from './system-structures.ts';

export interface TypeSection {
    /** The first section has none. */
    caption?: string;
    types: string[];
}

/** What the type picker offers in a project; sections without types are left out. */
export function getTypeChoices(project: Project): TypeSection[] {
    const { isLVGL, hasFlowSupport } = project.projectTypeTraits;
    const names = (list: readonly { name: string }[] = []) => list.map(({ name }) => name);
    const withPrefix = (prefix: string, list: readonly string[]) => list.map(name => prefix + name);
    // Without flow support a list becomes empty here, and the filter at the end then drops its
    // section.
    const inFlows = <T>(list: T[]) => (hasFlowSupport ? list : []);

    const basicTypes = [...getBasicTypeNames(project)];
    const objects = inFlows(isLVGL ? [] : [...getObjectVariableTypes(getProjectStore(project)).keys()]);
    const enums = names(project.variables?.enums);
    const structures = inFlows([...names(project.variables?.structures), ...(isLVGL ? [] : names(SYSTEM_STRUCTURES))]);
    // Built-in enumerations join the Enums section alone: Size of the project gives "enum:Size"
    // and, in flows, "array:enum:Size", while a built-in one gets no array.
    const sections: TypeSection[] = [
        { types: basicTypes },
        { caption: 'Objects', types: withPrefix('object:', objects) },
        { caption: 'Enums', types: withPrefix('enum:', [...enums, ...names(getSystemEnums({ project }))]) },
        { caption: 'Structures', types: withPrefix('struct:', structures) },
        { caption: 'Arrays', types: isLVGL && !hasFlowSupport ? [] : withPrefix('array:', basicTypes) },
        { caption: 'Array of Objects', types: withPrefix('array:object:', objects) },
        { caption: 'Array of Enumerations', types: withPrefix('array:enum:', inFlows(enums)) },
        { caption: 'Array of Structures', types: withPrefix('array:struct:', structures) }
    ];
    return sections.filter(({ types }) => types.length > 0);
}
