/*
 * Holds the dialogs for LVGL fonts and makes a font from what was entered. The checkbox for
 * FreeType splits the work: such a font only notes its file and style, while any other is
 * extracted at once with its characters. The field lists for the file and the characters are
 * shared with the dialogs for further sources and for changing characters. Objects made here are
 * returned without being put into a list, which is left to the caller.
 */
import { validators, type Values } from '../../../../base/common/validators.ts';
import { newObject, newObjectInSteps } from '../../../../project/common/file/create-object.ts';
import { type GenericDialogField, showGenericDialog } from '../../../../project/common/dialogs/project-dialogs.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import type { Project } from '../../../../project/common/project/project.ts';
import { getProjectStore } from '../../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { inSlices } from '../../../../project/common/work-in-slices.ts';
import { depthField } from '../change-depth.ts';
import { extractFont } from '../extraction/font-extract.ts';
import { AdditionalFontSource, fontFileFilters, sizeValidators } from '../font-source.ts';
import { Font, FREETYPE_STYLES } from '../font.ts';
import { getLvglEncodingsAndSymbols, requiredRangesOrSymbols, validateRanges } from './ranges-text.ts';

/**
 * Only a real true counts, so values without useFreeType are treated as those of a converted font.
 * As isConverted is the exact opposite, a field tied to one of the two is hidden whenever a field
 * tied to the other shows.
 */
const isDrawnLater = ({ useFreeType }: Values): boolean => useFreeType === true;
const isConverted = (values: Values): boolean => !isDrawnLater(values);

/**
 * Gives an absolute path. Whoever stores it has to make it relative to the project first, as
 * makeLvglFont and askForFontSource do.
 */
const fontFile: GenericDialogField = {
    name: 'filePath',
    displayName: 'Font file',
    type: 'absolute-file',
    options: { filters: fontFileFilters(true) },
    validators: [validators.required]
};

/**
 * Both fields carry requiredRangesOrSymbols, since either may supply the characters.
 * lvglFontFields adds its visibility to copies, so the other two dialogs show these fields
 * unconditionally.
 */
const characters: GenericDialogField[] = [
    {
        name: 'ranges',
        type: 'string',
        validators: [validateRanges, requiredRangesOrSymbols],
        formText: 'Ranges and/or characters to include. Example: 32-127,140,160-170,200,210-255'
    },
    { name: 'symbols', type: 'string', validators: [requiredRangesOrSymbols], formText: 'List of characters to include. Example: abc01234äöüčćšđ' }
];

/** The fields of the dialog that makes a font. */
export const lvglFontFields = (list: QelObject[]): GenericDialogField[] => [
    { name: 'name', type: 'string', validators: [validators.required, validators.invalidCharacters('.'), validators.unique({}, list)] },
    fontFile,
    { ...depthField, visible: isConverted },
    { name: 'size', displayName: 'Font size (pixels)', type: 'integer', validators: sizeValidators },
    ...characters.map(field => ({ ...field, visible: isConverted })),
    { name: 'useFreeType', displayName: 'Use FreeType for rendering', type: 'boolean', checkboxStyleSwitch: true },
    { name: 'lvglFreeTypeStyle', displayName: 'Style', type: 'enum', enumItems: FREETYPE_STYLES, visible: isDrawnLater },
    { name: 'lvglFreeTypeFilePath', displayName: 'File path', type: 'string', visible: isDrawnLater, validators: [validators.required] }
];

/**
 * The keys have to match the field names and what makeLvglFont takes out of the values. The depth
 * is text here and becomes a number only there. No field asks for lvglFreeTypeRenderMode, so
 * BITMAP has to come from these values.
 */
export const lvglFontValues = ({ settings }: Project): Values => ({
    size: 14,
    // What the version's own fonts have.
    bpp: settings.general.lvglVersion === '9.2.2' ? '4' : '8',
    ranges: '32-127',
    symbols: '',
    useFreeType: false,
    lvglFreeTypeRenderMode: 'BITMAP',
    lvglFreeTypeStyle: 'NORMAL'
});

/**
 * Expects filePath to be absolute: extraction gets it as it is, and the font gets the relative
 * one. Rejects when extraction does, and then no font object has been made.
 */
export async function makeLvglFont(store: ProjectStore, values: Values): Promise<Font> {
    const { name, filePath, size, bpp, ranges, symbols, lvglFreeTypeRenderMode, lvglFreeTypeStyle, lvglFreeTypeFilePath } = values;
    const relativeFilePath = store.getFilePathRelativeToProjectPath(filePath);
    // No font file is read on this path. Depth, ranges and symbols are dropped, and the list of
    // characters stays empty.
    if (isDrawnLater(values)) {
        const source = { filePath: relativeFilePath, size };
        return newObject(store, Font, { name, source, glyphs: [], lvglUseFreeType: true, lvglFreeTypeRenderMode, lvglFreeTypeStyle, lvglFreeTypeFilePath });
    }
    // The depth is converted on the way, from '4' to 4. The three properties taken out by name are
    // left out of the rest, so they never reach the new font.
    const { general, build } = store.project!.settings;
    // What is made of the recipe isn't kept with it.
    const { lvglGlyphs: _characters, lvglBinFile: _binary, lvglSourceFile: _source, ...font } = await extractFont({
        ...{ name, absoluteFilePath: filePath, relativeFilePath, renderingEngine: 'LVGL', bpp: Number(bpp), size, threshold: 128 },
        ...getLvglEncodingsAndSymbols(ranges, symbols),
        ...{ createGlyphs: true, getAllGlyphs: true, lvglVersion: general.lvglVersion, lvglInclude: build.lvglInclude }
    });
    // The two texts are stored as they were typed, so that onEditGlyphs can show them again.
    // Building in slices matters for fonts with very many characters, which would otherwise block
    // the page.
    return inSlices(newObjectInSteps(store, Font, { ...font, lvglRanges: ranges, lvglSymbols: symbols }));
}

/** Asks for a further file whose characters go into the same font. */
export async function askForFontSource(list: QelObject[]): Promise<AdditionalFontSource> {
    const store = getProjectStore(list);
    const { values } = await showGenericDialog(store, {
        dialogDefinition: { title: 'New Additional Font Source', fields: [fontFile, ...characters] },
        values: {},
        modal: true,
        backdrop: 'static'
    });
    // The dialog starts without values, so a text may be missing. If only the symbols abc were
    // entered, the ranges become an empty text instead of undefined.
    const { filePath, ranges: lvglRanges = '', symbols: lvglSymbols = '' } = values;
    return newObject(store, AdditionalFontSource, { filePath: store.getFilePathRelativeToProjectPath(filePath), lvglRanges, lvglSymbols });
}

/** Asks which characters a font, or one of its further files, shall give. */
export async function onEditGlyphs(object: Font | AdditionalFontSource): Promise<void> {
    // Works for both kinds of object because each keeps its characters in lvglRanges and
    // lvglSymbols. An absent text is shown as empty.
    const store = getProjectStore(object);
    const { values } = await showGenericDialog(store, {
        dialogDefinition: { title: 'Add or Remove Characters', fields: characters },
        values: { ranges: object.lvglRanges ?? '', symbols: object.lvglSymbols ?? '' }
    });
    // Both texts go into a single update, so they change together. Nothing is converted here.
    store.updateObject(object, { lvglRanges: values.ranges, lvglSymbols: values.symbols });
}
