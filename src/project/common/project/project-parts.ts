import type { Asset, AssetAt } from '../model/collections.ts';
import type { Project } from './project.ts';

/**
 * The fields of a project that its features hold. The owner of a feature adds the type:
 *     declare module '../../project/common/project/project-parts.ts' { interface ProjectParts { variables: ProjectVariables } }
 */
export interface ProjectParts {}

/** What the document itself reads of the parts, whatever their classes. */
export interface NamedParts {
    variables?: { globalVariables?: AssetAt<'variables/globalVariables'>[]; structures?: Asset[]; enums?: Asset[] };
    actions?: AssetAt<'actions'>[];
    userPages?: AssetAt<'pages'>[];
    userWidgets?: AssetAt<'pages'>[];
    styles?: AssetAt<'allStyles'>[];
    lvglStyles?: { styles?: AssetAt<'allLvglStyles'>[] };
    fonts?: Asset[];
    bitmaps?: Asset[];
    scpi?: { enums?: Asset[] };
    instrumentCommands?: unknown;
    extensionDefinitions?: unknown[];
}

export function partsOf(project: Project): NamedParts {
    return project as unknown as NamedParts;
}
