import type { AssetLists, BuildOption } from './asset-lists.ts';
import type { BuildMessages } from './build-messages.ts';

/** What is built, for tables in generated code. */
export interface ListedAssets extends BuildMessages {
    readonly option: BuildOption;
    readonly lists: Pick<AssetLists, 'projects' | 'pages' | 'globalVariables' | 'actions' | 'styles' | 'fonts' | 'bitmaps'>;
}
