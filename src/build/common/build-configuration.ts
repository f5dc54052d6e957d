/*
 * Builds one configuration as a generator: it collects the assets, numbers them in a dry run,
 * writes the code sections, then the image and its compressed form, and last what depends on
 * these. All steps share one Assets object, whose lists grow on the way, so their order matters.
 * Each yield lets the caller do other work before it asks for the next step; the result comes only
 * when the generator has run to its end.
 */
import { MessageType } from '../../project/common/model/message.ts';
import { Section } from '../../project/common/messages/output-sections.ts';
import type { Project } from '../../project/common/project/project.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import { Assets } from './assets/asset-collector.ts';
import type { BuildOption } from './assets/asset-lists.ts';
import type { AssetMap } from './assets/asset-map.ts';
import { finishMap } from './assets/finish-map.ts';
import { writeMapText } from './assets/map-text.ts';
import { reportUnusedAssets } from './assets/unused-assets.ts';
import { ASSET_ARRAY_SECTIONS } from './code/asset-arrays.ts';
import { CODE_SECTIONS } from './code/sections.ts';
import { buildImageInSteps, compressImageInSteps, writeRoot } from './image/asset-image.ts';
import { SteppedDryRun } from './image/data-buffer.ts';
import { HEADER_SIZE } from './image/format.ts';
import type { UsedParts } from './assets/used-parts.ts';
import { beginLvglBuild, buildLvglSections } from './lvgl/sections.ts';
import { reportUnusedForLvgl } from './lvgl/unused-resources.ts';
import { buildOldVersion, isOfOldVersion } from './old-versions/build-old-version.ts';

/** What a build makes of one configuration. */
export interface BuiltConfiguration {
    /** What templates can name. */
    sections: ReadonlyMap<string, string>;
    /** The compressed image. Devices of version 1 have none. */
    image?: Uint8Array<ArrayBuffer>;
    /** For those who look for mistakes, from version 3 on. */
    map?: AssetMap;
    usedParts: UsedParts;
}

/** Builds one configuration in steps, with the sections of these names. */
export function* buildConfiguration(
    project: Project,
    option: BuildOption,
    configuration: string | undefined,
    names: ReadonlySet<string>
): Generator<void, BuiltConfiguration> {
    // The other builder's steps are passed on and its result is returned as it is, so nothing
    // below runs for such a project.
    if (isOfOldVersion(project)) return yield* buildOldVersion(project, option, configuration, names);
    const assets = new Assets(project, option, configuration);
    yield;
    const { isLVGL, isDashboard } = project.projectTypeTraits;
    const lvglBuild = isLVGL ? yield* beginLvglBuild(assets) : undefined;
    const dryRun = new SteppedDryRun();
    // The bytes of this pass are not kept. It is run because whatever is referred to joins the
    // lists and gets its number, and the report on unused assets and the code sections below read
    // those lists. Before it, used assets could be reported as unused.
    writeRoot(assets, dryRun);
    yield* dryRun.finalizeInSteps();
    // A dashboard has everything with it.
    if (isLVGL) yield* reportUnusedForLvgl(assets);
    else if (!isDashboard) reportUnusedAssets(assets);

    const sections = new Map<string, string>();
    for (const [name, write] of Object.entries(CODE_SECTIONS)) {
        // Sections that no template asks for are not written at all, which saves their work.
        if (!names.has(name)) continue;
        sections.set(name, write(assets));
        yield;
    }
    // These come after the general sections, so a section of the same name would replace the
    // earlier text.
    if (lvglBuild) for (const [name, text] of yield* buildLvglSections(lvglBuild, names)) sections.set(name, text);
    const plain = yield* buildImageInSteps(assets);
    const compressed = yield* compressImageInSteps(assets, plain);
    const report = (text: string) => getProjectStore(project).outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, text);
    // Both sizes leave out the header: an image of HEADER_SIZE + 1000 bytes is reported as 1000.
    report(`Uncompressed size: ${plain.length - HEADER_SIZE}`);
    report(`Compressed size: ${compressed.length - HEADER_SIZE}`);
    // Arrays hold the bytes of the image, so they have to wait for both forms of it. Their writers
    // are generators, unlike those of the code sections.
    for (const [name, write] of Object.entries(ASSET_ARRAY_SECTIONS))
        if (names.has(name)) sections.set(name, yield* write(assets, { plain, compressed }));
    const map = finishMap(assets);
    // The map is returned in any case, but its text is made only on request.
    if (names.has('GUI_ASSETS_DATA_MAP')) sections.set('GUI_ASSETS_DATA_MAP', yield* writeMapText(map, true));
    return { sections, image: compressed, map, usedParts: assets.usedParts };
}
