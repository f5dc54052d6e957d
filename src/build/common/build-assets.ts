import type { Project } from '../../project/common/project/project.ts';
import { Assets } from './assets/asset-collector.ts';
import type { AssetMap } from './assets/asset-map.ts';
import { finishMap } from './assets/finish-map.ts';
import { buildImage, compressImage, writeRoot } from './image/asset-image.ts';
import { DummyDataBuffer } from './image/data-buffer.ts';

/** What an engine runs. */
export interface BuiltAssets {
    GUI_ASSETS_DATA: Uint8Array<ArrayBuffer>;
    GUI_ASSETS_DATA_MAP_JS: AssetMap;
}

/**
 * Builds the first configuration of a project in memory. What is wrong is reported in the Output section; the caller looks there
 * before it runs what came out.
 */
export function buildAssets(project: Project, form: 'plain' | 'compressed' = 'plain'): BuiltAssets {
    const assets = new Assets(project, 'buildAssets', project.settings.build.configurations?.[0]?.name);
    // Everything that is referred to gets its number here, before a byte is written.
    writeRoot(assets, new DummyDataBuffer());
    const image = buildImage(assets);
    return { GUI_ASSETS_DATA: form === 'plain' ? image : compressImage(assets, image), GUI_ASSETS_DATA_MAP_JS: finishMap(assets) };
}
