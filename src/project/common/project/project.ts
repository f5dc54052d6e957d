import { observable, type ObservableMap } from 'mobx';
import { getFileNameWithoutExtension } from '../../../base/common/file-names.ts';
import { to16bitsColor } from '../../../base/common/device-colors.ts';
import { getFeatureHooks } from './features/feature-hooks.ts';
import type { ProjectFeature } from './features/project-feature.ts';
import { getProjectFeatures } from './features/project-features.ts';
import { cacheGetters } from '../model/cached-getters.ts';
import { type ClassInfo, makeClassInfo, type PropertyOf } from '../model/class-info.ts';
import type { FieldOf } from '../model/new-values.ts';
import { registerClass } from '../model/class-registry.ts';
import { ObjectIndex } from '../model/object-index.ts';
import { rawElements } from '../model/object-list.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { Assets } from './assets.ts';
import { buildColors } from './build-colors.ts';
import { convertOldProject } from './project-conversions.ts';
import type { AssetAt, StyleAsset } from '../model/collections.ts';
import { partsOf, type ProjectParts } from './project-parts.ts';
import type { ProjectSurroundings } from './project-surroundings.ts';
import { createProjectTypeTraits, type ProjectTypeTraits } from './project-types.ts';
import type { ImportDirective } from './settings/directives.ts';
import { Settings } from './settings/settings.ts';

/** The order of the keys in a project file. */
const FILE_KEYS = [
    'settings',
    'variables',
    'actions',
    'userPages',
    'userWidgets',
    'styles',
    'lvglStyles',
    'lvglGroups',
    'bitmaps',
    'fonts',
    'texts',
    'readme',
    'scpi',
    'instrumentCommands',
    'shortcuts',
    'micropython',
    'extensionDefinitions',
    'changes',
    'colors',
    'themes',
    'themesVersion'
];

/** Features that LVGL projects may lack although others must have them. */
const OPTIONAL_IN_LVGL = new Set(
    ['fonts', 'bitmaps', 'lvglStyles', 'lvglGroups', 'styles', 'texts', 'micropython', 'extensionDefinitions', 'scpi']
        .concat(['instrumentCommands', 'shortcuts'])
);

export interface Project extends ProjectParts {}

/** The root of a project document. */
export class Project extends QelObject {
    declare settings: Settings;
    declare colors: AssetAt<'colors'>[];
    declare themes: AssetAt<'themes'>[];
    declare themesVersion?: number;
    declare _store?: ProjectSurroundings;

    /** True for master and imported projects, which are loaded beside the main one. */
    _isReadOnly = false;
    /** Where the files are that such a project names. The main one has the folder of its store. */
    _folder: string | undefined;
    /** The digest of the file from which the project was read. Absent for the one that is being edited. */
    _fileDigest: string | undefined;
    /** The project was read from a dashboard package. */
    _isDashboardBuild = false;
    readonly _assets = new Assets(this);
    readonly _objectsMap = new ObjectIndex();
    readonly _themeColors: ObservableMap<string, string> = observable.map();

    /** Pages, then user widgets. */
    get pages(): AssetAt<'pages'>[] {
        const { userPages = [], userWidgets = [] } = partsOf(this);
        return [...userPages, ...userWidgets];
    }

    get projectTypeTraits(): ProjectTypeTraits {
        return createProjectTypeTraits(this);
    }

    /** Which of the main project's imports this project is. */
    get importDirective(): ImportDirective | undefined {
        const main = this._store?.project;
        return main === this ? undefined : main?.settings.general.imports.find(({ project }) => project === this);
    }

    get masterProject(): Project | undefined {
        return this._store?.openProjectsManager.getMasterProject(this);
    }

    get projectName(): string {
        const store = this._store!;
        const { project: main, filePath } = store;
        const path =
            main === this
                ? (filePath ?? '')
                : (this.importDirective?.projectFilePath ??
                  (main?.masterProject === this ? main.settings.general.masterProject : undefined));
        if (path === undefined) throw new Error('unknown project');
        return path ? getFileNameWithoutExtension(path) : '<current project>';
    }

    /** The variables of every open project, imports of imports included. */
    get allGlobalVariables(): AssetAt<'variables/globalVariables'>[] {
        return [...this._store!.openProjectsManager.projects.flatMap(globalVariablesOf), ...this.masterVariables];
    }

    /** The variables that this project can name. */
    get allVisibleGlobalVariables(): AssetAt<'variables/globalVariables'>[] {
        const imported = this.settings.general.imports.flatMap(({ project }) => (project ? globalVariablesOf(project) : []));
        return [...globalVariablesOf(this), ...imported, ...this.masterVariables];
    }

    private get masterVariables(): AssetAt<'variables/globalVariables'>[] {
        return this.masterProject ? globalVariablesOf(this.masterProject).filter(({ id }) => id !== undefined && id !== null) : [];
    }

    get importAsList(): string[] {
        return this.settings.general.imports.flatMap(({ importAs }) => importAs || []);
    }

    getThemeColor(themeId: string, colorId: string): string {
        return this._themeColors.get(themeId + colorId) ?? '#000000';
    }

    setThemeColor(themeId: string, colorId: string, color: string): void {
        this._themeColors.set(themeId + colorId, color);
    }

    /** What a colour of the project is in a theme; nothing for a name that no colour has. */
    getNamedColor(themeId: string, name: string): string | undefined {
        const index = this.colorToIndexMap.get(name);
        return index === undefined ? undefined : this.getThemeColor(themeId, rawElements(this.colors)[index]!.objID);
    }

    get colorToIndexMap(): Map<string | undefined, number> {
        return new Map((this.colors ?? []).map(({ name }, index) => [name, index]));
    }

    /** The colours in the order in which a build writes them. */
    get buildColors(): AssetAt<'colors'>[] {
        return buildColors(this.projectWithThemes.colors ?? []);
    }

    /** A colour as the project's target shows it. */
    toColorBpp(color: string): string {
        return this.projectTypeTraits.isFirmware && this.settings.general.colorBpp === '16' ? to16bitsColor(color) : color;
    }

    /** Whose themes apply. */
    get projectWithThemes(): Project {
        if (this.masterProject) return this.masterProject;
        if (this.themes?.length) return this;
        return this.settings.general.imports.find(({ project }) => project?.themes?.length)?.project ?? this;
    }

    /** The extensions that it or a project that it imports names, and that aren't installed. */
    get missingExtensions(): string[] {
        const all = this._store!.openProjectsManager.getReached(this).flatMap(({ settings }) => settings.general.extensions);
        return [...new Set(all.flatMap(({ isInstalled, extensionName }) => (isInstalled ? [] : [extensionName!])))];
    }

    /** Every style followed by its children. */
    get allStyles(): AssetAt<'allStyles'>[] {
        return withChildStyles(partsOf(this).styles);
    }

    get allLvglStyles(): AssetAt<'allLvglStyles'>[] {
        return withChildStyles(partsOf(this).lvglStyles?.styles);
    }

    static override classInfo: ClassInfo<Project> = makeClassInfo({
        label: () => 'Project',
        fileKeys: FILE_KEYS,
        properties: [
            { name: 'settings', type: PropertyType.Object, typeClass: Settings, hideInPropertyGrid: true },
            { name: 'colors', type: PropertyType.Array, typeClass: 'Color', hideInPropertyGrid: true },
            { name: 'themes', type: PropertyType.Array, typeClass: 'Theme', hideInPropertyGrid: true },
            { name: 'themesVersion', type: PropertyType.Number, hideInPropertyGrid: true },
            ...getProjectFeatures().map(featureProperty)
        ],
        beforeLoadHook: (_project, json) => convertOldProject(json)
    });
}
registerClass('Project', Project);
cacheGetters(Project, ['pages', 'importDirective', 'allStyles', 'allLvglStyles']);
cacheGetters(
    Project,
    ['projectTypeTraits', 'masterProject', 'allGlobalVariables', 'allVisibleGlobalVariables', 'importAsList', 'colorToIndexMap', 'buildColors'],
    { isKept: true }
);

function featureProperty({ key, displayName, type, typeClass, enumerable, mandatory }: ProjectFeature): PropertyOf<Project> {
    return {
        name: key as FieldOf<Project>,
        displayName,
        type,
        typeClass,
        enumerable,
        hideInPropertyGrid: true,
        isOptional: ({ projectTypeTraits: { isLVGL, isZIDI } }) =>
            !mandatory || (isLVGL ? OPTIONAL_IN_LVGL.has(key) : key.startsWith('lvgl') || (isZIDI && key === 'styles')),
        check: (list, messages) => {
            for (const check of getFeatureHooks(key, 'check')) check(list, messages);
        }
    };
}

function globalVariablesOf(project: Project): AssetAt<'variables/globalVariables'>[] {
    return partsOf(project).variables?.globalVariables ?? [];
}

function withChildStyles<Style extends StyleAsset>(styles: Style[] = []): Style[] {
    return styles.flatMap(style => [style, ...withChildStyles(style.childStyles as Style[])]);
}
