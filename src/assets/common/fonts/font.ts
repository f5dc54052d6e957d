/*
 * Defines the font asset: its stored fields, how the property grid offers them, what is checked
 * and how JSON from older projects is brought up to date. Three cases run through the code: fonts
 * outside LVGL, fonts converted for LVGL, and LVGL fonts drawn from a font file at run time. JSON
 * passes through updateFont before a font is loaded from it. Results of a conversion are kept
 * beside the font in a weak map, and the getters for LVGL hand out parts of them. Importing the
 * module also registers the hooks that load and save the fonts of a project.
 */
import { type ClassInfo, type JsonObject, makeClassInfo, makeEnumItems } from '../../../project/common/model/class-info.ts';
import { cacheGetters } from '../../../project/common/model/cached-getters.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotFoundMessage } from '../../../project/common/messages/property-messages.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { findFontByVarName } from '../../../project/common/project/asset-names.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { checkFile } from '../../../project/common/project/settings/file-checks.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { isDashboardProject, isLVGLProject, isNotLVGLProject } from '../../../project/common/project/project-types.ts';
import { isAbsolutePath } from '../../../project/common/store/file-paths.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { type EncodingRange, getEncodingRangesFromEncodingsSet } from './encodings.ts';
import type { FontExtractParams } from './extraction/font-extract.ts';
import { AdditionalFontSource, FontSource } from './font-source.ts';
import { Glyph } from './glyph.ts';
import { LvglDefinition, type MadeDefinition } from './lvgl/definition.ts';
import { getEncodings } from './lvgl/ranges-text.ts';
import { getLvglExtractFontParams } from './lvgl/recipe.ts';
import './fonts-in-files.ts';

/**
 * Merges the fonts into the shared collection types, so that code which names a collection by its
 * key gets Font as the type. Nothing happens here at run time.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        fonts: Font;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        fonts?: Font[];
    }
}

/**
 * Kept outside the font, so a conversion is no property of it and isn't described in classInfo.
 * The keys are weak: once nothing else holds a font, its definition can go with it.
 */
const definitions = new WeakMap<Font, LvglDefinition>();

/** How LVGL can draw the letters of a font file. */
export const FREETYPE_STYLES = makeEnumItems({ NORMAL: 'Normal', ITALIC: 'Italic', BOLD: 'Bold', BOLD_ITALIC: 'Bold Italic' });

/** LVGL draws the letters while it runs: the font holds no characters of its own. */
const isDrawnLater = (font: Font): boolean => isLVGLProject(font) && font.lvglUseFreeType;
/**
 * Together with isDrawnLater this splits the fonts of LVGL projects in two. Both are false in any
 * other project, so !isConverted covers fonts outside LVGL as well as those drawn with FreeType.
 */
const isConverted = (font: Font): boolean => isLVGLProject(font) && !font.lvglUseFreeType;

export class Font extends QelObject {
    declare id?: number;
    declare name: string;
    declare description?: string;
    /** "freetype" or "opentype", which made the characters; "LVGL" for fonts that are converted for it. */
    declare renderingEngine: string;
    declare source?: FontSource;
    /** The whole font file in Base64. */
    declare embeddedFontFile?: string;
    declare bpp: number;
    /** With 1 bit per pixel: the coverage above which a pixel is set. */
    declare threshold: number;
    declare height: number;
    declare ascent: number;
    declare descent: number;
    declare glyphs: Glyph[];
    declare screenOrientation?: string;
    declare alwaysBuild?: boolean;

    /** "32-127,140,160-170" */
    declare lvglRanges?: string;
    declare lvglSymbols?: string;
    declare lvglAdditionalSources: AdditionalFontSource[];
    declare lvglFallbackFont?: string;
    declare lvglUseFreeType: boolean;
    declare lvglFreeTypeRenderMode?: string;
    declare lvglFreeTypeStyle?: string;
    /** Where the device has the font file. */
    declare lvglFreeTypeFilePath?: string;

    /**
     * Has no value of its own; it gives the property grid a row for the font-commands component.
     */
    declare customUI?: undefined;

    // For LVGL

    /** What the font is converted from; nothing for one that isn't. */
    get _lvglExtractFontParams(): FontExtractParams | undefined {
        return getLvglExtractFontParams(this);
    }

    private get lvglDefinition(): LvglDefinition {
        // The definition is made at the first request and then reused, so all the methods below
        // work on the same one for a font and share its last result and its last failure.
        let definition = definitions.get(this);
        if (!definition) definitions.set(this, (definition = new LvglDefinition(this)));
        return definition;
    }

    /** What it was converted to last. */
    get _lvglFontDefinition(): MadeDefinition | undefined {
        // Reads the map directly instead of going through lvglDefinition, so asking what was made
        // doesn't create a definition. A font that nobody has asked to convert answers undefined.
        return definitions.get(this)?.made;
    }

    /** The font in LVGL's binary format, in Base64: the last one that was made, and nothing before. Observable. */
    getLvglBinFile(): string | undefined {
        return this.lvglDefinition.get()?.binFile;
    }

    /** The same, made of the font as it stands now. */
    async getLvglBinFileAsync(): Promise<string | undefined> {
        // Waits for a build of the current state, unlike getLvglBinFile, which answers at once
        // with what is there. If the build yields nothing, the answer is undefined.
        return (await this.lvglDefinition.buildCurrent())?.binFile;
    }

    /** The font as source in C. */
    async getLvglSourceFile(): Promise<string | undefined> {
        return (await this.lvglDefinition.buildCurrent())?.sourceFile;
    }

    /** Why it couldn't be converted when that was tried last. */
    get lvglFailure(): unknown {
        return this.lvglDefinition.failure;
    }

    /** Fonts for LVGL are saved without characters: this makes them when they are to be seen. */
    reloadLvglGlyphs(): Promise<void> {
        return this.lvglDefinition.reloadGlyphs();
    }

    get glyphsMap(): ReadonlyMap<number, Glyph> {
        // If two glyphs have the same encoding, the later one in the list wins. The map holds the
        // glyphs themselves, not copies.
        return new Map(this.glyphs.map(glyph => [glyph.encoding, glyph]));
    }

    /** How far the pen moves at most. */
    get maxDx(): number {
        // A glyph without dx counts as 0, and so does a font without glyphs; the result is never
        // negative.
        return this.glyphs.reduce((most, { dx }) => Math.max(most, dx ?? 0), 0);
    }

    /** Below 0 for a font without characters. */
    getMaxEncoding(): number {
        // Starting from -1 keeps an empty font apart from one whose only character has code 0.
        return this.glyphs.reduce((most, { encoding }) => Math.max(most, encoding), -1);
    }

    static override classInfo: ClassInfo<Font> = makeClassInfo({
        icon: 'material:font_download',
        propertiesPanelLabel: ({ name }) => `Font: ${name}`,
        // The import waits until a font is added, which keeps the module that asks for it out of
        // the initial load.
        newItem: async list => (await import('./new-font.ts')).askForFont(list),
        properties: [
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true, readOnlyInPropertyGrid: font => isLVGLProject(font) || isDashboardProject(font) },
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            {
                name: 'renderingEngine',
                type: PropertyType.Enum,
                enumItems: [
                    { id: 'freetype', label: 'FreeType' },
                    { id: 'opentype', label: 'OpenType' },
                    { id: 'LVGL' }
                ],
                readOnlyInPropertyGrid: true,
                disabled: isLVGLProject
            },
            { name: 'source', type: PropertyType.Object, typeClass: FontSource, isOptional: true, displayName: 'Font source', enumerable: false },
            { name: 'embeddedFontFile', type: PropertyType.String, hideInPropertyGrid: true, skipSearch: true },
            {
                name: 'bpp',
                type: PropertyType.Enum,
                displayName: 'Bits per pixel',
                enumItems: [1, 2, 4, 8].map(id => ({ id })),
                enumDisallowUndefined: true,
                defaultValue: 1,
                readOnlyInPropertyGrid: true,
                disabled: isDrawnLater
            },
            { name: 'threshold', type: PropertyType.Number, defaultValue: 128, readOnlyInPropertyGrid: true, disabled: font => isLVGLProject(font) || font.bpp !== 1 },
            { name: 'height', type: PropertyType.Number, readOnlyInPropertyGrid: isLVGLProject, disabled: isDrawnLater },
            { name: 'ascent', type: PropertyType.Number, readOnlyInPropertyGrid: isLVGLProject, disabled: isDrawnLater },
            { name: 'descent', type: PropertyType.Number, readOnlyInPropertyGrid: isLVGLProject, disabled: isDrawnLater },
            { name: 'glyphs', type: PropertyType.Array, typeClass: Glyph, hideInPropertyGrid: true, partOfNavigation: true },
            { name: 'screenOrientation', type: PropertyType.Enum, enumItems: ['all', 'landscape', 'portrait'].map(id => ({ id })), hideInPropertyGrid: true },
            { name: 'alwaysBuild', type: PropertyType.Boolean, displayName: 'Always add to the generated code', disabled: isLVGLProject },
            { name: 'lvglRanges', type: PropertyType.String, displayName: 'Ranges', readOnlyInPropertyGrid: true, disabled: font => !isConverted(font) },
            { name: 'lvglSymbols', type: PropertyType.String, displayName: 'Symbols', readOnlyInPropertyGrid: true, disabled: font => !isConverted(font) },
            {
                name: 'lvglAdditionalSources',
                type: PropertyType.Array,
                typeClass: AdditionalFontSource,
                displayName: 'Additional font sources',
                disabled: font => !isConverted(font)
            },
            { name: 'lvglFallbackFont', type: PropertyType.String, displayName: 'Fallback font', propertyGridColumnComponent: 'fallback-font', disabled: font => !isConverted(font) },
            { name: 'lvglUseFreeType', type: PropertyType.Boolean, displayName: 'Use FreeType for rendering', checkboxStyleSwitch: true, disabled: isNotLVGLProject },
            {
                name: 'lvglFreeTypeRenderMode',
                type: PropertyType.Enum,
                displayName: 'Render mode',
                enumItems: makeEnumItems({ BITMAP: 'Bitmap', OUTLINE: 'Outline' }),
                hideInPropertyGrid: true
            },
            {
                name: 'lvglFreeTypeStyle',
                type: PropertyType.Enum,
                displayName: 'Style',
                enumItems: FREETYPE_STYLES,
                disabled: font => !isDrawnLater(font)
            },
            { name: 'lvglFreeTypeFilePath', type: PropertyType.String, displayName: 'File path', disabled: font => !isDrawnLater(font) },
            { name: 'customUI', type: PropertyType.Any, computed: true, skipSearch: true, propertyGridRowComponent: 'font-commands' }
        ],
        // Works on the plain JSON before there is a font, and the project may be missing. The
        // steps that need no project are done in either case.
        beforeLoadHook: (_font, json, project?: Project) => updateFont(json, project),
        // Turning FreeType on in an open project fills in the render mode at once, as updateFont
        // does for a project being loaded. A mode that is already set stays as it is.
        updateObjectValueHook: (font, { lvglUseFreeType }) => {
            if (lvglUseFreeType && !font.lvglFreeTypeRenderMode) getProjectStore(font).updateObject<Font>(font, { lvglFreeTypeRenderMode: 'BITMAP' });
        },
        check: (font, messages) => {
            checkAssetId(getProjectStore(font), 'fonts', font, messages);
            // Missing ranges are checked as an empty text. Fonts that LVGL draws itself are left
            // out, since their ranges aren't used for a conversion.
            if (isConverted(font) && !getEncodings(font.lvglRanges ?? '')) messages.push(propertyMessage(font, 'lvglRanges', 'Invalid range'));
            // What was made of it may be kept, and the device has a file of its own; all else needs this one.
            const file = isLVGLProject(font) && !font.embeddedFontFile ? font.source : undefined;
            // Outside LVGL, or once the font file is embedded, file is undefined and nothing is
            // looked up. A source with an empty path is passed over too.
            if (file?.filePath) checkFile(file, 'filePath', messages, MessageType.WARNING);
            // Others may come from LVGL, or from the firmware around.
            const { lvglFallbackFont: fallback } = font;
            // Only names that begin with ui_font_ can belong to a font of a project, so only these
            // are looked up. A name such as lv_font_montserrat_14 passes without a message.
            if (isConverted(font) && fallback?.startsWith('ui_font_') && !findFontByVarName(getProject(font), fallback)) messages.push(propertyNotFoundMessage(font, 'lvglFallbackFont'));
            const { lvglVersion } = getProject(font).settings.general;
            if (isConverted(font) && font.bpp === 8 && lvglVersion === '9.2.2') messages.push(propertyMessage(font, 'bpp', 'LVGL 9.2.2 draws characters of 8 bits as noise: choose 4'));
        }
    });
}
registerClass('Font', Font);
// Without the cache each read of glyphsMap would build a new map from all glyphs, and reading
// maxDx would walk through them again.
cacheGetters(Font, ['glyphsMap', 'maxDx']);
cacheGetters(Font, ['_lvglExtractFontParams'], { isKept: true });

/** Brings the JSON of older fonts up to date. */
function updateFont(json: JsonObject, project: Project | undefined): void {
    // The old key renderEngine wins if it is there, then the present one, then freetype. The old
    // keys are deleted after that, so they don't reach the font.
    json.renderingEngine = json.renderEngine ?? json.renderingEngine ?? 'freetype';
    delete json.renderEngine;
    delete json.lvglSourceFile;
    // Only fonts that have neither ranges nor symbols take them from the older form, so newer
    // values are never overwritten.
    if (!json.lvglRanges && !json.lvglSymbols && json.lvglGlyphs) {
        const { encodings = [], symbols = '' } = json.lvglGlyphs as { encodings?: EncodingRange[]; symbols?: string };
        // The range 32 to 127 becomes "32 - 127" and a single code 160 just "160"; joined, they
        // read "32 - 127,160".
        json.lvglRanges = encodings.map(({ from, to }) => (from === to ? String(from) : `${from} - ${to}`)).join(',');
        json.lvglSymbols = symbols;
        delete json.lvglGlyphs;
    }
    const path = json.source?.filePath;
    const store = project && getProjectStore(project);
    // Older projects hold the whole path. For a project in /home/me/p, /home/me/p/sub/x.ttf
    // becomes sub/x.ttf. Without a project to start from, or with a path that is already relative,
    // the source stays untouched. A new source object is set instead of changing the one that was
    // read.
    if (store && typeof path === 'string' && isAbsolutePath(path)) json.source = { ...json.source, filePath: store.getFilePathRelativeToProjectPath(path, project._folder) };
    // The field is declared as always present, so older JSON without it gets an empty list.
    json.lvglAdditionalSources ??= [];
    // Covers fonts saved with FreeType but no render mode; the update hook fills it in only when
    // the setting changes.
    if (json.lvglUseFreeType) json.lvglFreeTypeRenderMode ??= 'BITMAP';
}

/** What the project's texts need and the font lacks. */
export function getMissingEncodings(font: Font): EncodingRange[] {
    // Reads the cached map once, as it is asked for every character of every text.
    const { glyphsMap } = font;
    // A set, because the same character usually occurs in many texts but is to be reported once.
    const missing = new Set<number>();
    for (const { translations } of getProject(font).texts?.resources ?? [])
        for (const { text } of translations)
            // Damaged files may lack a text.
            for (const character of text ?? '') {
                // The loop goes by whole code points, not by UTF-16 units, so an emoji such as
                // U+1F600 arrives as one character and gives one code.
                const code = character.codePointAt(0)!;
                if (!glyphsMap.has(code)) missing.add(code);
            }
    // Neighbouring codes are joined into ranges: if 65, 66, 67 and 70 are missing, the answer is
    // 65 to 67 and 70 to 70.
    return getEncodingRangesFromEncodingsSet(missing);
}
