import type { Project } from './project.ts';
import type { BuildConfiguration } from './settings/build.ts';

/**
 * The fields of a project that its features hold. The owner of a feature adds the type:
 *     declare module '../../project/common/project/project-parts.ts' { interface ProjectParts { variables: ProjectVariables } }
 */
export interface ProjectParts {}

/**
 * The classes of what references can name, by the path of the collection from the project. The owner of a class adds it, and
 * everything that finds such an object then answers that class:
 *     declare module '../../project/common/project/project-parts.ts' { interface Collections { bitmaps: Bitmap } }
 */
export interface Collections {
    'settings/build/configurations': BuildConfiguration;
}

export type CollectionPath =
    | keyof Collections
    | 'variables/globalVariables'
    | 'variables/structures'
    | 'variables/enums'
    | 'actions'
    | 'pages'
    | 'userPages'
    | 'userWidgets'
    | 'allStyles'
    | 'allLvglStyles'
    | 'fonts'
    | 'bitmaps'
    | 'colors'
    | 'themes'
    | 'scpi/enums';

export type AssetAt<Path extends CollectionPath> = Path extends keyof Collections ? Collections[Path] : Asset;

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
