/*
 * Defines the bitmap asset of a project: where its image comes from, how its pixels are loaded and
 * converted, how it appears in the properties panel, and what is checked. Reading goes from the
 * image property through readImage to a LoadedImage, which is kept outside the object and replaced
 * when the property changes. Those who draw use imagePixels and may find nothing yet, while others
 * can await loadImage and pass its result to toBitmapData. Checks work on the property's text and
 * on what is already loaded, so they start no reading.
 */
import { fromBase64 } from '../../../base/common/base64.ts';
import { parseColorString } from '../../../base/common/colors.ts';
import { type ClassInfo, makeClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkAssetId } from '../../../project/common/project/asset-checks.ts';
import { findStyle } from '../../../project/common/project/assets.ts';
import { getProject, getWholeFilePath } from '../../../project/common/project/project-helpers.ts';
import { isDashboardProject, isLVGLProject } from '../../../project/common/project/project-types.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage, propertyNotSetMessage } from '../../../project/common/messages/property-messages.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { projectFiles } from '../../../project/common/store/project-files.ts';
import { isImage, NO_IMAGE } from './decode-image.ts';
import { type BitmapData, convertPixels, type DecodedImage } from './bitmap-pixels.ts';
import { isPngDamaged } from './damaged-png.ts';
import { getColorFormats } from './color-formats.ts';
import { LoadedImage } from './loaded-image.ts';

/**
 * Types only: this adds bitmaps to the collections that the project model knows, and the next
 * block adds the list to a project's parts.
 */
declare module '../../../project/common/model/collections.ts' {
    interface Collections {
        bitmaps: Bitmap;
    }
}

declare module '../../../project/common/project/project-parts.ts' {
    interface ProjectParts {
        bitmaps?: Bitmap[];
    }
}

/**
 * An entry counts only while its image equals the bitmap's. Weak keys let the pixels go together
 * with the bitmap.
 */
const images = new WeakMap<Bitmap, LoadedImage>();
/** Checks come after each change of the project. */
const checkedImages = new WeakMap<Bitmap, { image: string; isDamaged: boolean }>();

/**
 * For these projects the id, the style and alwaysBuild can't be edited, and no style's background
 * is laid under the image.
 */
const isOfNoDevice = (bitmap: QelObject): boolean => isLVGLProject(bitmap) || isDashboardProject(bitmap);
/**
 * A project without a version counts as old; "9.2" doesn't, "8.3" does.
 */
const isForOldLvgl = (bitmap: QelObject): boolean => isLVGLProject(bitmap) && !getProject(bitmap).settings.general.lvglVersion?.startsWith('9.');

/** An image that pages show and builds turn into pixels. */
export class Bitmap extends QelObject {
    /**
     * These declarations give types and create no fields. Real fields would be set to undefined
     * after the base constructor has run.
     */
    declare id?: number;
    declare name: string;
    declare description?: string;
    /** "data:image/png;base64,…", or a path from the project's folder. */
    declare image?: string;
    /** Bits per pixel; in LVGL projects the code of a colour format. */
    declare bpp: number;
    declare alwaysBuild?: boolean;
    /** Whose background lies under the image. */
    declare style?: string;
    /**
     * The place in the list of formats in classInfo, from 0: 3 is RGB888.
     */
    declare lvglBinaryOutputFormat: number;
    declare lvglDither: boolean;
    declare customUI?: undefined;

    get isEmbedded(): boolean {
        return this.image?.startsWith('data:image/') ?? false;
    }

    /** Where the image is: its data, or the whole path of its file. */
    get imageSrc(): string {
        // Without an image this is an empty string, so callers that need one have to test for it.
        if (!this.image || this.isEmbedded) return this.image ?? '';
        return getWholeFilePath(this, this.image);
    }

    /** Its background lies under an image whose pixels have no opacity of their own. */
    get backgroundStyle(): ReturnType<typeof findStyle> {
        // With 32 bits each pixel keeps its opacity, so nothing needs to lie underneath. In other
        // cases a bitmap that names no style uses "default".
        return isOfNoDevice(this) || this.bpp === 32 ? undefined : findStyle(getProject(this), this.style || 'default');
    }

    get backgroundColor(): string {
        return this.backgroundStyle?.getColor('backgroundColor') ?? 'transparent';
    }

    /** The bytes of the image's file, still packed. */
    async readImage(): Promise<Uint8Array> {
        if (!this.image) throw new Error('There is no image');
        if (!this.isEmbedded) return projectFiles().read(this.imageSrc);
        // The Base64 text begins after the first comma of the data URL.
        return fromBase64(this.image!.slice(this.image!.indexOf(',') + 1));
    }

    private get loadedImage(): LoadedImage {
        let loaded = images.get(this);
        // Compares the text of the property, so a new image is noticed at the next access without
        // anyone having to clear the entry. A file that changes under the same path isn't noticed
        // here.
        if (!loaded || loaded.image !== this.image) images.set(this, (loaded = new LoadedImage(this.image, () => this.readImage())));
        return loaded;
    }

    /** The image's pixels, for whoever draws it now: nothing while they are being read, null when it can't be read. Observable. */
    get imagePixels(): DecodedImage | null | undefined {
        return this.loadedImage.pixels;
    }

    /** The image's pixels as its file has them now. Fails with the reason why it can't be read. */
    loadImage(): Promise<DecodedImage> {
        // Files may have changed since they were read.
        if (!this.isEmbedded) images.delete(this);
        // An embedded image keeps its entry: other data means another text, which the getter
        // notices by itself.
        return this.loadedImage.whenLoaded;
    }

    /** Whether it surely can't be built. A file is known once somebody has drawn it. */
    get isDamaged(): boolean {
        const { image } = this;
        // Looks only at an entry that exists. Null means that reading failed; an image that is
        // still loading, or was never asked for, doesn't count as damaged.
        if (!image?.startsWith('data:image/png')) return images.get(this)?.pixels === null;
        let checked = checkedImages.get(this);
        // The result is kept with the text it was found for, so an unchanged image isn't unpacked
        // from Base64 again at each check.
        if (checked?.image !== image) checkedImages.set(this, (checked = { image, isDamaged: isPngDamaged(fromBase64(image.slice(image.indexOf(',') + 1))) }));
        return checked.isDamaged;
    }

    /** The pixels as builds write them. */
    toBitmapData(image: DecodedImage, bpp = this.bpp, colorOrder = getProject(this).settings.general.bitmapColorFormat, backgroundColor = this.backgroundColor): BitmapData {
        const color = parseColorString(backgroundColor);
        // A fully transparent colour counts as no background, and the pixels keep their opacity.
        // Otherwise they are mixed with it: black with opacity 128 over white becomes 127 in each
        // colour.
        const background = color?.a ? color : undefined;
        return convertPixels(image, { bpp, isBGR: colorOrder === 'BGR', isLVGL: isLVGLProject(this), background });
    }

    /**
     * Describes the class to the project model: which keys are saved, how properties are edited
     * and under which conditions, and what is filled in and checked.
     */
    static override classInfo: ClassInfo<Bitmap> = makeClassInfo({
        icon: 'material:image',
        fileKeys: ['id', 'name', 'description', 'image', 'bpp', 'alwaysBuild', 'style', 'lvglBinaryOutputFormat', 'lvglDither'],
        propertiesPanelLabel: ({ name }) => `Bitmap: ${name}`,
        // Imported when an item is added, so this module doesn't load the dialog's code by itself.
        newItem: async list => (await import('./new-bitmap.ts')).askForBitmaps(list),
        properties: [
            { name: 'id', type: PropertyType.Number, isOptional: true, unique: true, propertyGridGroup: 'general', readOnlyInPropertyGrid: isOfNoDevice },
            { name: 'name', type: PropertyType.String, unique: true },
            { name: 'description', type: PropertyType.MultilineText },
            {
                name: 'image',
                type: PropertyType.Image,
                skipSearch: true,
                embeddedImage: bitmap => getProject(bitmap).settings.general.embedBitmaps,
                disableBitmapPreview: true
            },
            {
                name: 'bpp',
                type: PropertyType.Enum,
                displayName: bitmap => (isLVGLProject(bitmap) ? 'Color format' : 'Bits per pixel'),
                enumItems: getColorFormats,
                enumDisallowUndefined: true,
                // Tells what the chosen format loses. A code that isn't in the list gives no text.
                formText: bitmap => getColorFormats(bitmap).find(({ id }) => id === bitmap.bpp)?.loss,
                defaultValue: 16,
                readOnlyInPropertyGrid: isDashboardProject
            },
            {
                name: 'lvglBinaryOutputFormat',
                type: PropertyType.Enum,
                displayName: 'Binary output format',
                enumItems: ['RGB332', 'RGB565', 'RGB565 Swap', 'RGB888'].map((label, id) => ({ id, label })),
                enumDisallowUndefined: true,
                defaultValue: 3,
                // Can be set only for LVGL before version 9 with binary export.
                disabled: bitmap => !isForOldLvgl(bitmap) || getProject(bitmap).settings.build.imageExportMode !== 'binary'
            },
            {
                name: 'lvglDither',
                type: PropertyType.Boolean,
                displayName: 'Dither image',
                checkboxStyleSwitch: true,
                defaultValue: false,
                disabled: bitmap => !isForOldLvgl(bitmap)
            },
            {
                name: 'style',
                type: PropertyType.ObjectReference,
                referencedObjectCollectionPath: 'allStyles',
                // Matches backgroundStyle, where the style has no effect in the same cases.
                readOnlyInPropertyGrid: bitmap => isOfNoDevice(bitmap) || bitmap.bpp === 32
            },
            {
                name: 'alwaysBuild',
                type: PropertyType.Boolean,
                displayName: 'Always add to the generated code',
                readOnlyInPropertyGrid: isOfNoDevice
            },
            { name: 'customUI', type: PropertyType.Any, computed: true, skipSearch: true, hideInPropertyGrid: bitmap => !bitmap.isEmbedded, propertyGridRowComponent: 'export-bitmap' }
        ],
        beforeLoadHook: (_bitmap, json) => {
            // Files that lack these keys get the same values as new bitmaps. A stored 0 or false
            // stays, since only null and undefined are replaced.
            json.lvglBinaryOutputFormat ??= 3;
            json.lvglDither ??= false;
        },
        check: (bitmap, messages) => {
            const store = getProjectStore(bitmap);
            // The chain gives at most one message about the image, and its order matters: a
            // missing file is told before anything about content, and the kind is tested before
            // damage. Embedded SVG skips the test of the kind.
            if (!bitmap.image) messages.push(propertyNotSetMessage(bitmap, 'image'));
            else if (!bitmap.isEmbedded && !store.fileExists(bitmap.imageSrc))
                messages.push(propertyMessage(bitmap, 'image', `Bitmap image file '${bitmap.imageSrc}' not found`));
            else if (bitmap.isEmbedded && !bitmap.image.startsWith('data:image/svg') && !isImage(readBeginning(bitmap.image))) messages.push(propertyMessage(bitmap, 'image', NO_IMAGE));
            else if (!isDashboardProject(bitmap) && bitmap.isDamaged) messages.push(propertyMessage(bitmap, 'image', 'This image is damaged'));
            // Format and id are checked even if the image already has a message.
            if (isLVGLProject(bitmap)) checkColorFormat(bitmap, messages);
            checkAssetId(store, 'bitmaps', bitmap, messages);
        }
    });
}
// Runs when the module is imported, so importing it is enough to make the class known by this
// name.
registerClass('Bitmap', Bitmap);

/**
 * The formats on offer depend on the bitmap's project, so a code that was valid can drop out when
 * the LVGL version changes. That is told first; the rule for L8 applies only to a format that was
 * found.
 */
function checkColorFormat(bitmap: Bitmap, messages: Message[]): void {
    const { general, build } = getProject(bitmap).settings;
    const format = getColorFormats(bitmap).find(({ id }) => id === bitmap.bpp);
    if (!format) messages.push(propertyMessage(bitmap, 'bpp', `This color format is not supported in LVGL ${general.lvglVersion}`));
    else if (format.label === 'L8' && build.imageExportMode === 'binary')
        messages.push(propertyMessage(bitmap, 'bpp', 'LVGL reads no L8 images from files: choose another format, or "Source code" as "Image export mode"'));
}

/** Enough to tell the kind of image. */
function readBeginning(dataUrl: string): Uint8Array {
    const start = dataUrl.indexOf(',') + 1;
    try {
        // 24 characters of Base64 are 18 bytes. A multiple of four keeps the last group whole, and
        // the rest of a large image isn't decoded.
        return fromBase64(dataUrl.slice(start, start + 24));
    } catch {
        // Text that is no Base64 gives no bytes, so the check can go on instead of failing.
        return new Uint8Array();
    }
}
