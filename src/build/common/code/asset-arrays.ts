import type { Assets } from '../assets/asset-collector.ts';
import { defineBytes } from './byte-arrays.ts';

/** An image that code of a device holds as an array. Both forms have the same name there: a template takes one. */
export interface EmbeddedImages {
    plain: Uint8Array;
    compressed: Uint8Array;
}

export const ASSET_ARRAY_SECTIONS: Record<string, (assets: Assets, images: EmbeddedImages) => Generator<void, string>> = {
    GUI_ASSETS_DECL: (assets, images) => declare(assets, choose(assets, images)),
    GUI_ASSETS_DECL_COMPRESSED: (assets, { compressed }) => declare(assets, compressed),
    GUI_ASSETS_DEF: (assets, images) => define(assets, choose(assets, images)),
    GUI_ASSETS_DEF_COMPRESSED: (assets, { compressed }) => define(assets, compressed)
};

function choose({ project }: Assets, { plain, compressed }: EmbeddedImages): Uint8Array {
    const { generateSourceCodeForQelFramework, compressFlowDefinition } = project.settings.build;
    return project.projectTypeTraits.isLVGL && generateSourceCodeForQelFramework && compressFlowDefinition ? compressed : plain;
}

/** LVGL draws its screens by code; without flows nothing else is left. */
const hasArray = ({ project: { projectTypeTraits } }: Assets): boolean => !projectTypeTraits.isLVGL || projectTypeTraits.hasFlowSupport;

function* declare(assets: Assets, image: Uint8Array): Generator<void, string> {
    return hasArray(assets) ? `extern const uint8_t assets[${image.length}];` : '';
}

function* define(assets: Assets, image: Uint8Array): Generator<void, string> {
    if (!hasArray(assets)) return '';
    // Its numbers are read where they stand, which not every processor does at any address.
    const attributes = assets.project.projectTypeTraits.isLVGL ? '__attribute__((aligned(8))) ' : '';
    return `// ASSETS DEFINITION\n${yield* defineBytes('assets', image, attributes)}`;
}
