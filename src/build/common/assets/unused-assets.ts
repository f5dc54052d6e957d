/*
 * Compares the styles, fonts and bitmaps of the listed projects with what a build has put into its
 * lists, and writes an INFO message for each one that isn't there. Assets are compared as objects,
 * so two of the same name in different projects are told apart. Callers that judge use in another
 * way pass their own predicates to the smaller functions.
 */
import type { Style } from '../../../pages/common/styles/style.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Asset } from '../../../project/common/model/collections.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ListedAssets } from './listed-assets.ts';

type IsUsed = (asset: Asset) => boolean;

/** Tells what the device would not miss. Everything that is used must have its number by now. */
export function reportUnusedAssets({ project: main, lists }: ListedAssets): void {
    const styles = new Set<Asset>();
    // A parent counts as used through its child, even when it isn't listed itself. The walk ends
    // at a style already in the set, because its ancestors were added with it.
    for (const listed of lists.styles) for (let style: Style | undefined = listed; style && !styles.has(style); style = style.parentStyle) styles.add(style);
    const [fonts, bitmaps] = [new Set(lists.fonts), new Set(lists.bitmaps)];
    for (const project of lists.projects) {
        reportUnused(main, 'style', project.allStyles, asset => styles.has(asset));
        reportUnusedResources(main, project, font => fonts.has(font), bitmap => bitmaps.has(bitmap));
    }
}

export function reportUnusedResources(main: Project, project: Project, isFontUsed: IsUsed, isBitmapUsed: IsUsed): void {
    reportUnused(main, 'font', partsOf(project).fonts, isFontUsed);
    reportUnused(main, 'bitmap', partsOf(project).bitmaps, isBitmapUsed);
}

/**
 * A missing collection counts as empty. Messages go to the store of the main project, also for
 * assets of another one.
 */
export function reportUnused(main: Project, kind: string, assets: readonly Asset[] = [], isUsed: IsUsed): void {
    for (const asset of assets)
        if (!isUsed(asset)) getProjectStore(main).outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, `Unused ${kind}: ${asset.name ?? ''}`, asset as QelObject);
}
