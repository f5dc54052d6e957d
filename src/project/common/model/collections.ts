/**
 * The classes of what references can name, by the path of the collection from the project. The owner of a class adds it, and
 * everything that finds such an object then answers that class:
 *     declare module '../../project/common/model/collections.ts' { interface Collections { bitmaps: Bitmap } }
 */
export interface Collections {}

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
