import { computed, type IComputedValue } from 'mobx';
import type { Asset, AssetAt, CollectionPath } from '../model/collections.ts';
import { partsOf } from './project-parts.ts';
import type { Project } from './project.ts';

/** Joins the prefix of an import and a name: "lib.Main". */
export const IMPORT_AS_PREFIX = '.';

/** What other projects can name too, by the paths that lead there from a project. */
const SHARED_COLLECTIONS = new Set([
    'variables/globalVariables',
    'actions',
    'pages',
    'allStyles',
    'allLvglStyles',
    'fonts',
    'bitmaps',
    'colors',
    'userPages',
    'userWidgets',
    'variables/structures'
]);

/** A part that the project doesn't have holds nothing. */
const assetsAt = (project: Project, path: string): readonly Asset[] =>
    path.split('/').reduce((value: any, name) => value?.[name], project) ?? [];

type AssetLists = ReadonlyMap<string, readonly Asset[]>;

/** The named things that a project sees: its own, its imports' and its master's. */
export class Assets {
    readonly maps: { name: AssetsMap; id: AssetsMap };

    constructor(readonly project: Project) {
        this.maps = { name: new AssetsMap(this, 'name'), id: new AssetsMap(this, 'id') };
    }

    get pages(): { name: string; page: AssetAt<'pages'> }[] {
        return this.withImports(project => project.pages).map(({ name, asset }) => ({ name, page: asset }));
    }

    get actions(): { name: string; action: AssetAt<'actions'> }[] {
        return this.withImports(project => partsOf(project).actions ?? []).map(({ name, asset }) => ({ name, action: asset }));
    }

    /** The path of the project's own collection in which others find the object; nothing for what they can't name. */
    findSharedCollection(asset: Asset): string | undefined {
        return [...SHARED_COLLECTIONS].find(path => this.maps.name.own(path).get(String(asset.name))?.includes(asset));
    }

    private withImports<T extends Asset>(assetsOf: (project: Project) => readonly T[]): { name: string; asset: T }[] {
        const entries = (project: Project, prefix: string) =>
            assetsOf(project).map(asset => ({ name: prefix + asset.name, asset }));
        const imported = this.project.settings.general.imports.flatMap(({ importAs, project }) =>
            importAs && project ? entries(project, importAs + IMPORT_AS_PREFIX) : []
        );
        return [...entries(this.project, ''), ...imported];
    }
}

/** Finds assets by name or by id. Cached: it follows every change of the project, and is worked out anew only then. */
export class AssetsMap {
    private readonly collections = new Map<string, IComputedValue<AssetLists>>();
    private readonly all = computed(() => this.collectAll(), { keepAlive: true });

    constructor(
        readonly assets: Assets,
        readonly key: 'name' | 'id'
    ) {}

    /** The assets under each "path/key". The last that has a key wins: own, then master's, then imported ones. */
    get allAssets(): AssetLists {
        return this.all.get();
    }

    find(collectionPath: string, key: string | number): readonly Asset[] | undefined {
        if (!SHARED_COLLECTIONS.has(collectionPath)) return this.own(collectionPath).get(String(key));
        return this.allAssets.get(`${collectionPath}/${key}`);
    }

    /** What a reference into the collection can name. */
    getAllObjectsOfType(collectionPath: string): { name: string; object: Asset }[] {
        const start = SHARED_COLLECTIONS.has(collectionPath) ? `${collectionPath}/` : '';
        return [...(start ? this.allAssets : this.own(collectionPath))]
            .filter(([key, objects]) => objects.length === 1 && key.startsWith(start))
            .map(([key, [object]]) => ({ name: key.slice(start.length), object }));
    }

    /** The project's own objects of one collection. */
    own(path: string): AssetLists {
        let lists = this.collections.get(path);
        if (!lists) {
            lists = computed(() => this.group(assetsAt(this.assets.project, path)), { keepAlive: true });
            this.collections.set(path, lists);
        }
        return lists.get();
    }

    private collectAll(): AssetLists {
        const { project } = this.assets;
        const all = new Map<string, readonly Asset[]>();
        for (const path of SHARED_COLLECTIONS) for (const [key, list] of this.own(path)) all.set(`${path}/${key}`, list);

        const { masterProject } = project;
        if (masterProject) {
            for (const path of SHARED_COLLECTIONS)
                for (const [key, list] of masterProject._assets.maps[this.key].own(path)) {
                    const withId = list.filter(({ id }) => hasValue(id));
                    if (withId.length) all.set(`${path}/${key}`, withId);
                }
        }
        for (const [key, list] of this.collectImported(project)) all.set(key, list);
        return all;
    }

    private collectImported(project: Project): AssetLists {
        const imported = new Map<string, readonly Asset[]>();
        for (const { importAs, project: source } of project.settings.general.imports) {
            if (!source) continue;
            const prefix = importAs ? importAs + IMPORT_AS_PREFIX : '';
            for (const path of SHARED_COLLECTIONS)
                for (const [key, list] of source._assets.maps[this.key].own(path)) {
                    const fullKey = `${path}/${prefix}${key}`;
                    imported.set(fullKey, [...(imported.get(fullKey) ?? []), ...list]);
                }
        }
        return imported;
    }

    private group(objects: readonly Asset[]): AssetLists {
        const groups = new Map<string, Asset[]>();
        for (const object of objects) {
            const key = object[this.key];
            if (!hasValue(key) || key === '') continue;
            const group = groups.get(String(key));
            if (group) group.push(object);
            else groups.set(String(key), [object]);
        }
        return groups;
    }
}

function hasValue(value: unknown): boolean {
    return value !== undefined && value !== null;
}

/** The one object of that name; nothing when several have it. */
export function findAsset<Path extends CollectionPath>(project: Project, path: Path, name: string | undefined): AssetAt<Path> | undefined {
    const found = name ? project._assets.maps.name.find(path, name) : undefined;
    return found?.length === 1 ? (found[0] as AssetAt<Path>) : undefined;
}

/** Follows a name such as "a.b.speed" through the imports of imports. */
export function findAssetDeep<Path extends CollectionPath>(project: Project, path: Path, name: string): AssetAt<Path> | undefined {
    const prefixes = name.split(IMPORT_AS_PREFIX);
    const last = prefixes.pop();
    let source: Project | undefined = project;
    for (const prefix of prefixes) {
        source = source.settings.general.imports.find(({ importAs, project }) => importAs === prefix && project)?.project;
        if (!source) return undefined;
    }
    return findAsset(source, path, last);
}

const finder =
    <Path extends CollectionPath>(path: Path) =>
    (project: Project, name: string | undefined) =>
        findAsset(project, path, name);

export const findPage = finder('pages');
export const findAction = finder('actions');
export const findVariable = finder('variables/globalVariables');
export const findBitmap = finder('bitmaps');
export const findStyle = finder('allStyles');
export const findLvglStyle = finder('allLvglStyles');
export const findFont = finder('fonts');

export function findVariableDeep(project: Project, name: string): AssetAt<'variables/globalVariables'> | undefined {
    return findAssetDeep(project, 'variables/globalVariables', name);
}
