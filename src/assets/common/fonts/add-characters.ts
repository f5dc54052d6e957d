/*
 * Lets the user take characters from a font file into a font: one at the end, a range, or those
 * that are missing. The dialog's values become a list of inclusive code ranges; the extraction
 * turns these into glyph properties, from which glyph objects are made, and addGlyphs() puts them
 * into the font as one undo step. The slow work comes before that step, so a failed extraction is
 * reported and leaves the font's characters as they were.
 */
import { messageOf } from '../../../base/common/error-message.ts';
import { validators, type Values } from '../../../base/common/validators.ts';
import { notify, reportError, showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { makeEnumItems } from '../../../project/common/model/class-info.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import { codeValidators, type EncodingRange } from './encodings.ts';
import { extractFont, type GlyphProperties } from './extraction/font-extract.ts';
import { type Font, getMissingEncodings } from './font.ts';
import { fontFileFilters } from './font-source.ts';
import { type Glyph, makeGlyphs } from './glyph.ts';

const isRange = ({ addOption }: Values): boolean => addOption === 'range';

/** Asks for characters of a font file and adds them. Answers the last one; nothing when none came. Rejects when the user cancels. */
export async function addCharacters(font: Font): Promise<Glyph | undefined> {
    const missing = getMissingEncodings(font);
    // Stands outside the try, so a cancelled dialog rejects to the caller, while later failures
    // are reported and answered with undefined.
    const values = await ask(font, missing.length > 0);
    const { addOption, overwriteExisting } = values;
    // A font whose highest code is 126 gets 127 next; an empty one starts at 32, the space.
    const next = font.glyphs.length ? font.getMaxEncoding() + 1 : 32;
    const ranges: Record<string, EncodingRange[]> = {
        append: [{ from: next, to: next }],
        range: [{ from: Number(values.fromGlyph), to: Number(values.toGlyph) }],
        missing
    };
    const encodings = ranges[addOption as string]!;
    try {
        // Overwriting counts only for a range, whatever value the hidden field has under another
        // option.
        const added = addGlyphs(font, await makeGlyphs(getProjectStore(font), await extract(font, values, encodings)), isRange(values) && overwriteExisting === true);
        // Both ends belong to a range, hence the + 1: ranges 65 to 70 and 80 to 80 want 6 + 1 = 7
        // characters. If 5 of them were added, the message for missing ones says that 2 were not
        // found.
        const wanted = encodings.reduce((sum, { from, to }) => sum + to - from + 1, 0);
        const text = `Added ${added.length} character(s)`;
        if (addOption === 'missing') notify(`${text}, not found ${wanted - added.length} character(s)`);
        if (addOption === 'range') notify(text);
        return added.at(-1);
    } catch (reason) {
        const text = messageOf(reason ?? '');
        reportError(text ? `Adding characters failed: ${text}` : 'Adding characters failed!');
        return undefined;
    }
}

async function ask(font: Font, isAnyMissing: boolean): Promise<Values> {
    const store = getProjectStore(font);
    // The third choice is offered only if something is missing, so it can't be picked with an
    // empty list of ranges.
    const options = { append: 'Add single character at the end', range: 'Add characters from range', ...(isAnyMissing && { missing: 'Add missing characters' }) };
    const { values } = await showGenericDialog(store, {
        dialogDefinition: {
            title: 'Add Characters',
            fields: [
                { name: 'filePath', type: 'relative-file', options: { filters: fontFileFilters(false) }, validators: [validators.required] },
                { name: 'size', displayName: 'Font size (points)', type: 'number', validators: [validators.required, validators.rangeInclusive(6, 100)] },
                { name: 'threshold', type: 'number', validators: [validators.required, validators.rangeInclusive(1, 255)], visible: () => font.bpp === 1 },
                { name: 'addOption', type: 'radio', enumItems: makeEnumItems(options) },
                { name: 'fromGlyph', displayName: 'From character', type: 'integer', validators: codeValidators, visible: isRange },
                { name: 'toGlyph', displayName: 'To character', type: 'integer', validators: codeValidators, visible: isRange },
                { name: 'overwriteExisting', type: 'boolean', visible: isRange },
                { name: 'createBlankGlyphs', displayName: 'Create blank characters', type: 'boolean' }
            ]
        },
        values: {
            filePath: font.source?.filePath,
            size: font.source?.size ?? 14,
            threshold: font.threshold ?? 128,
            addOption: 'append',
            fromGlyph: 32,
            toGlyph: 127,
            overwriteExisting: false,
            createBlankGlyphs: false
        },
        modal: true,
        onOk: async ({ values: { filePath }, onProgress }) => {
            // The dialog holds a relative path, which the store resolves first. A wrong path is
            // thus noticed here, before any extraction starts.
            const isThere = await projectFiles().exists(store.getAbsoluteFilePath(filePath));
            if (!isThere) onProgress('error', 'File not found');
            return isThere;
        }
    });
    return values;
}

/** Ranges take what the file holds: a character that it lacks must not replace one that the font has. */
async function extract(font: Font, values: Values, encodings: EncodingRange[]): Promise<GlyphProperties[]> {
    const { filePath, size, threshold, addOption, overwriteExisting, createBlankGlyphs } = values;
    const { glyphs } = await extractFont({
        absoluteFilePath: getProjectStore(font).getAbsoluteFilePath(filePath),
        relativeFilePath: filePath,
        renderingEngine: font.renderingEngine,
        bpp: font.bpp,
        size,
        threshold,
        createGlyphs: true,
        encodings,
        createBlankGlyphs,
        doNotAddGlyphIfNotFound: addOption === 'missing' || (isRange(values) && overwriteExisting === true)
    });
    return glyphs;
}

function addGlyphs(font: Font, made: readonly Glyph[], isReplacing: boolean): Glyph[] {
    const store = getProjectStore(font);
    return store.undoManager.inGroup(() => {
        const present = font.glyphsMap;
        // Without replacing, codes that the font has are dropped: if it has 65 and the file gave
        // 65 and 66, only 66 is added. With replacing, the old 65 is deleted and both come in.
        const glyphs = made.filter(({ encoding }) => isReplacing || !present.has(encoding));
        // The old glyphs go before the new ones come, so that a replaced code doesn't stand in the
        // font twice. A code that is new to the font adds nothing to this list.
        store.deleteObjects(glyphs.flatMap(({ encoding }) => present.get(encoding) ?? []));
        if (glyphs.length) store.addObjects(font.glyphs, glyphs);
        return glyphs;
    });
}
