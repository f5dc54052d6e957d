import type { Font } from '../../../assets/common/fonts/font.ts';
import type { LVGLStyle } from '../../../lvgl-widgets/common/styles/lvgl-style.ts';
import { findFontByVarName } from '../../../project/common/project/asset-names.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import { searchForNamedObjects } from '../../../project/common/search/reference-search.ts';
import type { Assets } from '../assets/asset-collector.ts';
import { reportUnused, reportUnusedResources } from '../assets/unused-assets.ts';
import { getFonts } from './resources.ts';

/** All styles, fonts and images go to the device, where flows may find them by name. Tells which of them nothing names. */
export function* reportUnusedForLvgl({ project: main, lists: { projects }, constants }: Assets): Generator<void> {
    const used = new Set<unknown>();
    for (const project of projects)
        for (const named of searchForNamedObjects(project)) {
            if (named) used.add(named);
            else yield;
        }
    for (const { lvglFallbackFont } of getFonts(projects) as readonly Font[]) if (lvglFallbackFont) used.add(findFontByVarName(main, lvglFallbackFont));
    const texts = new Set(constants.constants.map(({ value }) => value));
    const isUsed = (asset: Asset) => used.has(asset) || texts.has(asset.name);
    // A style takes over what those around it say.
    const isStyleUsed = (style: LVGLStyle): boolean => isUsed(style) || style.childStyles.some(isStyleUsed);
    for (const project of projects) {
        reportUnused(main, 'style', project.allLvglStyles, style => isStyleUsed(style as LVGLStyle));
        reportUnusedResources(main, project, isUsed, isUsed);
    }
}
