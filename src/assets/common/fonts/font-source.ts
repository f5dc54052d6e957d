/*
 * Records which file a font, a single glyph or a further part of an LVGL font was taken from, and
 * how the property grid shows that. Each class declares its fields for the type checker and
 * describes them once more in its classInfo, which is then registered under the name of the class.
 * The size property is shared between fonts and glyphs. What may be edited depends on the kind of
 * project and, for the size, on the font that owns the source.
 */
import { validators } from '../../../base/common/validators.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { checkFile } from '../../../project/common/project/settings/file-checks.ts';
import { isLVGLProject } from '../../../project/common/project/project-types.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { ALL_FILES } from '../../../ui/common/file-dialog.ts';
import { formatEncoding } from './encodings.ts';

/* Where fonts and their characters were taken from. */

/** Device fonts are read from TrueType and OpenType files, those for LVGL from WOFF files too. */
export const fontFileFilters = (isLVGL: boolean) => [{ name: 'Font files', extensions: isLVGL ? ['ttf', 'otf', 'woff'] : ['ttf', 'otf'] }, ALL_FILES];

/** For the size at which a new font is drawn. */
export const sizeValidators = [validators.required, validators.rangeInclusive(1)];

/**
 * Spread into the properties of both FontSource and GlyphSource, so a change here reaches both.
 * The hint about points is left out for LVGL, where the size counts pixels.
 */
const sizeProperty = {
    name: 'size' as const,
    type: PropertyType.Number,
    displayName: 'Font size',
    formText: (source: QelObject) => (isLVGLProject(source) ? undefined : 'In points')
};

/**
 * Drops whatever is empty, undefined or 0, so a source without a size is labelled by its path
 * alone, with no stray comma.
 */
const describe = (...parts: unknown[]): string => parts.filter(Boolean).join(', ');

export class FontSource extends QelObject {
    declare filePath: string;
    /** In points; for LVGL in pixels. */
    declare size: number;

    static override classInfo: ClassInfo<FontSource> = makeClassInfo({
        properties: [
            { name: 'filePath', type: PropertyType.RelativeFile, fileFilters: fontFileFilters(false), readOnlyInPropertyGrid: isLVGLProject },
            {
                ...sizeProperty,
                // In an LVGL project the size can be changed only while the owning font uses
                // FreeType; a source that has no parent yet counts as read-only there. In other
                // projects it stays editable.
                readOnlyInPropertyGrid: (source: QelObject) => isLVGLProject(source) && !(getParent(source) as { lvglUseFreeType?: boolean } | undefined)?.lvglUseFreeType
            }
        ],
        label: ({ filePath, size }) => describe(filePath, size)
    });
}
registerClass('FontSource', FontSource);

export class GlyphSource extends QelObject {
    declare filePath?: string;
    declare size?: number;
    /** The character's code in that file. */
    declare encoding?: number;

    static override classInfo: ClassInfo<GlyphSource> = makeClassInfo({
        properties: [{ name: 'filePath', type: PropertyType.String, skipSearch: true }, sizeProperty, { name: 'encoding', type: PropertyType.Number }],
        // Without a path or a code the label is empty, and code 0 counts as none.
        label: ({ filePath, size, encoding }) => (filePath && encoding ? describe(filePath, size, formatEncoding(encoding)) : '')
    });
}
registerClass('GlyphSource', GlyphSource);

/** A further file whose characters go into the same font for LVGL. */
export class AdditionalFontSource extends QelObject {
    declare filePath: string;
    declare lvglRanges: string;
    declare lvglSymbols: string;
    /**
     * Holds no value: the property exists to give the grid a row for its edit-characters
     * component.
     */
    declare editGlyphs?: undefined;

    static override classInfo: ClassInfo<AdditionalFontSource> = makeClassInfo({
        defaultValue: { filePath: '', lvglRanges: '', lvglSymbols: '' },
        properties: [
            { name: 'filePath', type: PropertyType.RelativeFile, fileFilters: fontFileFilters(true), readOnlyInPropertyGrid: true },
            { name: 'lvglRanges', type: PropertyType.String, displayName: 'Ranges', readOnlyInPropertyGrid: true },
            { name: 'lvglSymbols', type: PropertyType.String, displayName: 'Symbols', readOnlyInPropertyGrid: true },
            { name: 'editGlyphs', type: PropertyType.Any, computed: true, skipSearch: true, propertyGridRowComponent: 'edit-characters' }
        ],
        label: () => '',
        // Imported at the moment an item is added, so loading this module doesn't pull in the
        // dialog's module.
        newItem: async list => (await import('./lvgl/new-lvgl-font.ts')).askForFontSource(list),
        // A missing path is an error, whereas trouble with the file it names is passed on as a
        // warning. The else keeps an empty path from being looked up as a file.
        check: (source, messages) => {
            if (!source.filePath) messages.push(new Message(MessageType.ERROR, 'Font file path is required', source));
            else checkFile(source, 'filePath', messages, MessageType.WARNING);
        }
    });
}
registerClass('AdditionalFontSource', AdditionalFontSource);
