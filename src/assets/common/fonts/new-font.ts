/*
 * Asks for the settings of a new font in a dialog and creates the font object from them. LVGL
 * projects get their own fields, starting values and maker; the others use fieldsFor,
 * GLYPH_FONT_VALUES and makeFont, which extracts the font data and then builds the object. When a
 * maker fails, the error is reported and the dialog opens again with the values it returned last.
 */
import { messageOf } from '../../../base/common/error-message.ts';
import { validators, type Values } from '../../../base/common/validators.ts';
import { newObjectInSteps } from '../../../project/common/file/create-object.ts';
import { type GenericDialogField, notify, reportError, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { makeEnumItems } from '../../../project/common/model/class-info.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { inSlices } from '../../../project/common/work-in-slices.ts';
import { depthField } from './change-depth.ts';
import { codeValidators } from './encodings.ts';
import { extractFont } from './extraction/font-extract.ts';
import { fontFileFilters, sizeValidators } from './font-source.ts';
import { Font } from './font.ts';
import { lvglFontFields, lvglFontValues, makeLvglFont } from './lvgl/new-lvgl-font.ts';

const hasGlyphs = ({ createGlyphs }: Values): boolean => createGlyphs === true;

/**
 * With hasDepths false the depth field stays in the list but its visible function hides it.
 */
function fieldsFor(list: QelObject[], hasDepths: boolean): GenericDialogField[] {
    // What rest holds replaces the defaults before it: size becomes a 'number' instead of an
    // 'integer', and its validators take the place of the required one.
    const number = (name: string, rest: Partial<GenericDialogField> = {}): GenericDialogField => ({ name, type: 'integer', validators: [validators.required], ...rest });
    return [
        { name: 'name', type: 'string', validators: [validators.required, validators.unique({}, list)] },
        { name: 'filePath', displayName: 'Font file', type: 'absolute-file', options: { filters: fontFileFilters(false) }, validators: [validators.required] },
        { name: 'renderingEngine', displayName: 'Rendering engine', type: 'enum', enumItems: makeEnumItems({ freetype: 'FreeType', opentype: 'OpenType' }) },
        { ...depthField, visible: () => hasDepths },
        number('size', { displayName: 'Font size (points)', type: 'number', validators: sizeValidators }),
        number('threshold', { visible: ({ bpp }) => Number(bpp) === 1 }),
        { name: 'createGlyphs', displayName: 'Create characters', type: 'boolean', checkboxStyleSwitch: true },
        number('fromGlyph', { displayName: 'From character', validators: codeValidators, visible: hasGlyphs }),
        number('toGlyph', { displayName: 'To character', validators: codeValidators, visible: hasGlyphs }),
        { name: 'createBlankGlyphs', displayName: 'Create blank characters', type: 'boolean', checkboxStyleSwitch: true, visible: hasGlyphs }
    ];
}

/**
 * bpp is a text here, so makeFont and the test that shows the threshold field convert it with
 * Number.
 */
const GLYPH_FONT_VALUES: Values = {
    ...{ renderingEngine: 'opentype', size: 14, bpp: '8', threshold: 128 },
    ...{ fromGlyph: 32, toGlyph: 127, createGlyphs: true, createBlankGlyphs: false }
};

/** Asks for a font file until a font could be made of it, or the user gives up. */
export async function askForFont(list: QelObject[]): Promise<Font> {
    const store = getProjectStore(list);
    const project = getProject(list);
    const { isLVGL, isQelGuiLite } = project.projectTypeTraits;
    const fields = isLVGL ? lvglFontFields(list) : fieldsFor(list, isQelGuiLite || project.settings.general.projectVersion === 'v1');
    let values: Values = isLVGL ? lvglFontValues(project) : GLYPH_FONT_VALUES;
    // Left by the return after success, or by the rejection of the dialog when the user cancels,
    // as the dialog is awaited outside the try.
    for (;;) {
        ({ values } = await showGenericDialog(store, { dialogDefinition: { title: 'New Font', fields }, values, modal: true, backdrop: 'static' }));
        try {
            // The await has to be inside the try: a promise returned as it is would reject past
            // the catch and end the loop.
            const font = await (isLVGL ? makeLvglFont : makeFont)(store, values);
            notify(`Added ${font.name} font.`);
            return font;
        } catch (reason) {
            // Null and undefined are replaced before messageOf sees them; without a text the
            // report is the short sentence.
            const text = messageOf(reason ?? '');
            reportError(text ? `Adding Font failed: ${text}!` : 'Adding Font failed!');
        }
    }
}

/**
 * Without createGlyphs the two character codes are ignored and the list of encodings is empty;
 * with the untouched starting values it holds one range from 32 to 127.
 */
async function makeFont(store: ProjectStore, { name, filePath, renderingEngine, bpp, size, threshold, createGlyphs, fromGlyph, toGlyph, createBlankGlyphs }: Values): Promise<Font> {
    const font = await extractFont({
        name,
        absoluteFilePath: filePath,
        relativeFilePath: store.getFilePathRelativeToProjectPath(filePath),
        renderingEngine,
        bpp: Number(bpp),
        size,
        threshold,
        createGlyphs,
        encodings: createGlyphs ? [{ from: fromGlyph, to: toGlyph }] : [],
        createBlankGlyphs
    });
    // Reached only after the extraction succeeded, so a font file that can't be extracted creates
    // no object.
    return inSlices(newObjectInSteps(store, Font, font));
}
