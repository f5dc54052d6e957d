import type { Project } from './project.ts';

/**
 * The fields of a project that its features hold. The owner of a feature adds the type:
 *     declare module '../../project/common/project/project-parts.ts' { interface ProjectParts { variables: ProjectVariables } }
 */
export interface ProjectParts {}

/** Anything that references name: an object, or its JSON while its class isn't registered. */
export interface Asset {
    name?: string;
    id?: number;
}

export interface StyleAsset extends Asset {
    childStyles?: StyleAsset[];
}

/** What the document itself reads of the parts, whatever their classes. */
export interface NamedParts {
    variables?: { globalVariables?: Asset[]; structures?: Asset[]; enums?: Asset[] };
    actions?: Asset[];
    userPages?: Asset[];
    userWidgets?: Asset[];
    styles?: StyleAsset[];
    lvglStyles?: { styles?: StyleAsset[] };
    fonts?: Asset[];
    bitmaps?: Asset[];
    scpi?: { enums?: Asset[] };
    instrumentCommands?: unknown;
    extensionDefinitions?: unknown[];
}

export function partsOf(project: Project): NamedParts {
    return project as unknown as NamedParts;
}
