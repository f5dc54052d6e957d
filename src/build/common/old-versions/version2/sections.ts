/*
 * Makes what templates can name for version 2: generated code, and the data of the assets, plain
 * and compressed. buildVersion2 builds the data first, since that gives out the numbers, and the
 * enums afterwards, so that both agree. Code is made only for the names that are asked for, while
 * the data is built and compressed each time, because the image is returned as well. Control goes
 * back to the caller between the pieces, through yield.
 */
import { joinBytes } from '../../../../base/common/bytes.ts';
import { MessageType } from '../../../../project/common/model/message.ts';
import { Section } from '../../../../project/common/messages/output-sections.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import type { BuildOption } from '../../assets/asset-lists.ts';
import { reportUnusedAssets } from '../../assets/unused-assets.ts';
import { buildActionsArrayDecl, buildActionsArrayDef, buildActionsEnum, buildActionsFuncsDecl, buildActionsFuncsDef } from '../../code/action-tables.ts';
import { defineBytes } from '../../code/byte-arrays.ts';
import { makeEnum, NamingConvention } from '../../code/code-text.ts';
import { Identifiers } from '../../code/identifiers.ts';
import { buildGuiBitmapsEnum, buildGuiFontsEnum, buildGuiPagesEnum } from '../../code/resource-enums.ts';
import { buildDataArrayDecl, buildDataArrayDef, buildDataEnum, buildDataFuncsDecl } from '../../code/variable-tables.ts';
import { compressBlockInSteps } from '../../lz4/compress-block.ts';
import { buildGuiAssetsData } from './assets-data.ts';
import { Version2Assets } from './version2-assets.ts';

const COMPRESSION_LEVEL = 9;
const CURSOR = 'Cursor cursor';

const CODE_SECTIONS: Record<string, (assets: Version2Assets) => string> = {
    GUI_PAGES_ENUM: buildGuiPagesEnum,
    GUI_STYLES_ENUM: buildStylesEnum,
    GUI_FONTS_ENUM: buildGuiFontsEnum,
    GUI_BITMAPS_ENUM: buildGuiBitmapsEnum,
    // Themes are numbered by their position in the project, the same order in which buildColors
    // writes them.
    GUI_THEMES_ENUM: assets => buildEnumFromZero(assets, 'ThemesEnum', 'THEME_ID_', assets.project.themes),
    // These numbers match getColorIndex, which gives a color of the project its position, counted
    // from 0.
    GUI_COLORS_ENUM: assets => buildEnumFromZero(assets, 'ColorsEnum', 'COLOR_ID_', assets.project.colors),
    DATA_ENUM: buildDataEnum,
    DATA_FUNCS_DECL: assets => buildDataFuncsDecl(assets, CURSOR),
    DATA_ARRAY_DECL: () => buildDataArrayDecl(CURSOR),
    DATA_ARRAY_DEF: buildDataArrayDef,
    ACTIONS_ENUM: buildActionsEnum,
    ACTIONS_FUNCS_DECL: buildActionsFuncsDecl,
    ACTIONS_FUNCS_DEF: buildActionsFuncsDef,
    ACTIONS_ARRAY_DECL: buildActionsArrayDecl,
    ACTIONS_ARRAY_DEF: buildActionsArrayDef
};

/** The pieces of code that templates can name in projects of the second version, and the compressed data. */
export function* buildVersion2(
    project: Project,
    option: BuildOption,
    configuration: string | undefined,
    names: ReadonlySet<string>
): Generator<void, { sections: Map<string, string>; image: Uint8Array<ArrayBuffer> }> {
    const assets = new Version2Assets(project, option, configuration);
    const data = yield* buildGuiAssetsData(assets);
    // This has to wait for the data, because the lists of used assets grow while it is built.
    reportUnusedAssets(assets);
    const sections = new Map<string, string>();
    for (const [name, build] of Object.entries(CODE_SECTIONS)) {
        if (!names.has(name)) continue;
        sections.set(name, build(assets));
        yield;
    }
    const block = yield* compressBlockInSteps(data, COMPRESSION_LEVEL);
    // The size of the uncompressed data stands in front in 4 bytes, in the byte order of the
    // platform. A block of 100 bytes gives an image of 104.
    const image = joinBytes([new Uint8Array(Uint32Array.of(data.length).buffer), block]);
    const report = (text: string) => getProjectStore(project).outputSectionsStore.write(Section.OUTPUT, MessageType.INFO, text);
    report(`Uncompressed size: ${data.length}`);
    // The 4 bytes in front of the block aren't counted, so the declared length of the compressed
    // array is 4 higher than this.
    report(`Compressed size: ${block.length}`);
    // Both variants name their array assets; the ending only tells the sections apart.
    for (const [ending, bytes] of [['', data], ['_COMPRESSED', image]] as const) {
        if (names.has(`GUI_ASSETS_DECL${ending}`)) sections.set(`GUI_ASSETS_DECL${ending}`, `extern const uint8_t assets[${bytes.length}];`);
        // defineBytes is a generator too: yield* passes its pauses on, and what it returns becomes
        // part of the text.
        if (names.has(`GUI_ASSETS_DEF${ending}`)) sections.set(`GUI_ASSETS_DEF${ending}`, `// ASSETS DEFINITION\n${yield* defineBytes('assets', bytes)}`);
    }
    return { sections, image };
}

function buildStylesEnum(assets: Version2Assets): string {
    const identifiers = new Identifiers(assets, ['STYLE_ID_NONE']);
    // Only slots that are really taken get an entry, so each number is written out: styles in
    // slots 1 and 4 give "= 1" and "= 4". A style without a name in slot 7 is named after
    // "inline7".
    const entries = assets.styles.filled.map(({ style, slot }) => {
        const identifier = identifiers.make('STYLE_ID_', style, NamingConvention.UnderscoreUpperCase, style.name ? style : `inline${slot}`);
        return `${identifier} = ${slot}`;
    });
    // Slots begin at 1, which leaves 0 for "no style".
    return makeEnum('StylesEnum', ['STYLE_ID_NONE = 0', ...entries]);
}

function buildEnumFromZero(assets: Version2Assets, name: string, prefix: string, objects: readonly QelObject[] = []): string {
    const identifiers = new Identifiers(assets);
    // Here the position itself is the number, so the first object has 0 and no entry stands for
    // "none". A missing list gives an enum without entries.
    return makeEnum(name, objects.map((object, position) => `${identifiers.make(prefix, object, NamingConvention.UnderscoreUpperCase)} = ${position}`));
}
