import { underscore } from '../../../base/common/text.ts';
import { QelObject } from '../model/qel-object.ts';
import { IMPORT_AS_PREFIX } from './assets.ts';
import { getProject } from './project-helpers.ts';
import type { Asset } from '../model/collections.ts';
import type { Project } from './project.ts';

export enum NamingConvention {
    UnderscoreUpperCase,
    UnderscoreLowerCase
}

type NamedObject = QelObject & { name?: string };

/** The name under which the store's main project sees an asset. */
export function getAssetFullName(asset: NamedObject, separator = IMPORT_AS_PREFIX): string {
    return getImportPrefix(getProject(asset), separator) + (asset.name ?? '');
}

/** How the names of a project's assets begin where the store's main project uses them. */
export function getImportPrefix(project: Project, separator = IMPORT_AS_PREFIX): string {
    const main = project._store?.project;
    return (main && main !== project && findPrefix(main, project, separator, new Set())) || '';
}

function findPrefix(from: Project, wanted: Project, separator: string, visited: Set<Project>): string | undefined {
    visited.add(from);
    for (const { importAs, project } of from.settings.general.imports) {
        if (!project) continue;
        const prefix = importAs ? importAs + separator : '';
        if (project === wanted) return prefix;
        const rest = visited.has(project) ? undefined : findPrefix(project, wanted, separator, visited);
        if (rest !== undefined) return prefix + rest;
    }
    return undefined;
}

/** The C identifier of an asset or a name. */
export function getName(prefix: string, asset: NamedObject | string, convention: NamingConvention): string {
    const name = asset instanceof QelObject ? getAssetFullName(asset, '_') : String(asset);
    const identifier = underscore(name.replaceAll('$', '').replace(/[^A-Za-z0-9_]/g, '_'));
    return prefix + (convention === NamingConvention.UnderscoreUpperCase ? identifier.toUpperCase() : identifier.toLowerCase());
}

/** C code knows a font by its own name, whatever its project is imported as. */
export const getFontVarName = (name = ''): string => getName('ui_font_', name, NamingConvention.UnderscoreLowerCase);

/** The font of this name in C. One of an imported project is also found by the name that it has in this one. */
export function findFontByVarName(project: Project, varName: string): Asset | undefined {
    const start = 'fonts/';
    let found: Asset | undefined;
    for (const [key, fonts] of project._assets.maps.name.allAssets) {
        if (!key.startsWith(start)) continue;
        const font = fonts.length === 1 ? fonts[0] : undefined;
        if (getFontVarName(key.slice(start.length)) === varName) return font;
        if (font && getFontVarName(font.name) === varName) found ??= font;
    }
    return found;
}
