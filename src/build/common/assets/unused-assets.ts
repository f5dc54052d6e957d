import type { Style } from '../../../pages/common/styles/style.ts';
import { MessageType } from '../../../project/common/messages/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Asset } from '../../../project/common/project/project-parts.ts';
import { partsOf } from '../../../project/common/project/project-parts.ts';
import type { ListedAssets } from './listed-assets.ts';

/** Tells what the device would not miss. Everything that is used must have its number by now. */
export function reportUnusedAssets({ project: main, lists }: ListedAssets): void {
    const styles = new Set<Asset>();
    for (const listed of lists.styles) for (let style: Style | undefined = listed; style && !styles.has(style); style = style.parentStyle) styles.add(style);
    const report = (kind: string, assets: readonly Asset[] = [], used: ReadonlySet<Asset>) => {
        for (const asset of assets)
            if (!used.has(asset))
                main._store!.outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, `Unused ${kind}: ${asset.name ?? ''}`, asset as QelObject);
    };
    const [fonts, bitmaps] = [new Set(lists.fonts), new Set(lists.bitmaps)];
    for (const project of lists.projects) {
        report('style', project.allStyles, styles);
        report('font', partsOf(project).fonts, fonts);
        report('bitmap', partsOf(project).bitmaps, bitmaps);
    }
}
