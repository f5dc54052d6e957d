/*
 * Puts pictures on LVGL pages: still ones, sequences that play, and buttons whose picture follows
 * their state. Each widget class pairs toLVGLCode, which emits the LVGL calls, with a classInfo
 * that gives the editor its properties, defaults and checks. Bitmaps are stored by name, and
 * code.image turns a name into a source while code is generated. An image inside a scale takes
 * another path, through createNeedle, and needs LVGL 9. New pictures for a sequence come from
 * newImages, which asks the user and can fill an empty list in one undo step.
 */
import { validators } from '../../../base/common/validators.ts';
import { LV_IMAGE_ALIGN, LV_IMG_SIZE_MODE } from '../../../lvgl/common/constants/enumerations.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { newObject } from '../../../project/common/file/create-object.ts';
import { type ClassInfo, makeClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { checkObjectReference } from '../../../project/common/project/asset-checks.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { choiceProperty, integerProperty, listProperty, numberProperty, previewProperty, switchProperty } from './bound-values.ts';
import { checkIntegers, checkTurnedImage, checkWidgetTypeLvglVersion } from './check-lvgl-widget.ts';
import { IMAGE_FLAGS, oldImage, oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { isVersion9 } from './flags.ts';
import { CONTENT_SIZE, LVGLWidget } from './lvgl-widget.ts';
import { createNeedle, isScaleNeedle } from './scale-needle.ts';

/**
 * Describes a property that refers to a bitmap of the project. The type parameter keeps the name a
 * literal type, and without a displayName the key is left out altogether instead of being set to
 * undefined.
 */
const bitmap = <Name extends string>(name: Name, displayName?: string) => ({
    name,
    type: PropertyType.ObjectReference,
    referencedObjectCollectionPath: 'bitmaps' as const,
    propertyGridGroup: 'specific',
    ...(displayName && { displayName })
});
/**
 * Whatever isn't version 9 counts as 8, also a project whose lvglVersion isn't set.
 */
const isVersion8 = (widget: LVGLWidget) => !isVersion9(getProject(widget));

/** A bitmap; inside a scale it is the scale's needle. */
export class LVGLImageWidget extends LVGLWidget {
    /**
     * The name of a bitmap in the project, not its data.
     */
    declare image?: string;
    /**
     * While this is false, pivotX and pivotY stay stored but no code is made from them.
     */
    declare setPivot: boolean;
    declare pivotX: number;
    declare pivotY: number;
    /**
     * LVGL counts 256 as full size, so 128 is half and 512 double.
     */
    declare zoom: number;
    /**
     * LVGL counts in tenths of a degree, so 900 is a quarter turn.
     */
    declare angle: number;
    /**
     * Has an effect with LVGL 9 alone; sizeMode is its counterpart for version 8.
     */
    declare innerAlign: keyof typeof LV_IMAGE_ALIGN;
    declare sizeMode: keyof typeof LV_IMG_SIZE_MODE;
    /**
     * Matters for needles: the place on the scale that the needle points to, as a number or as the
     * text of an expression.
     */
    declare value: number | string;
    declare previewValue?: string;

    /**
     * Creates the object first, as the setters work on it, then emits just what differs from
     * LVGL's own defaults. The function names are those of version 9, whichever version the code
     * is for; lv_img_set_size_mode is the exception.
     */
    override toLVGLCode(code: LVGLCode): void {
        const { isV9 } = code;
        const isNeedle = isScaleNeedle(this);
        // Version 8 has no lv_scale, so a plain object takes the needle's place and the widget
        // still exists on the page.
        if (isNeedle && !isV9) return code.createObject('lv_obj_create');
        const set = (name: string, ...args: Value[]) => code.callObjectFunction(`lv_image_set_${name}`, ...args);
        code.createObject('lv_image_create');
        const source = code.image(this.image);
        // A name that gives no source leaves the object without a picture, and the other settings
        // still follow.
        if (source) set('src', source);
        // Stands before the needle's return because a needle turns about its pivot too. Scale,
        // rotation and alignment come after it and are never set for needles.
        if (this.setPivot) set('pivot', this.pivotX, this.pivotY);
        if (isNeedle) return createNeedle(code, this, 'Image', 'lv_scale_set_image_needle_value');
        // 256 and 0 are what LVGL starts with, so an image at full size that isn't turned needs
        // neither call.
        if (this.zoom !== 256) set('scale', this.zoom);
        if (this.angle !== 0) set('rotation', this.angle);
        // The two versions share no setting here: inner_align is for 9, the size mode for 8.
        // CENTER and VIRTUAL are the defaults and need no call.
        if (isV9 && this.innerAlign !== 'CENTER') set('inner_align', code.constant(`LV_IMAGE_ALIGN_${this.innerAlign}`));
        if (!isV9 && this.sizeMode !== 'VIRTUAL') code.callObjectFunction('lv_img_set_size_mode', code.constant(`LV_IMG_SIZE_MODE_${this.sizeMode}`));
    }

    static override classInfo: ClassInfo<LVGLImageWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:image',
        properties: [
            bitmap('image'),
            { name: 'setPivot', displayName: 'Change pivot point (default is center)', type: PropertyType.Boolean, propertyGridGroup: 'specific' },
            { ...numberProperty('pivotX', 'Pivot X'), disabled: ({ setPivot }) => !setPivot },
            { ...numberProperty('pivotY', 'Pivot Y'), disabled: ({ setPivot }) => !setPivot },
            { ...numberProperty('zoom', 'Scale'), hideInPropertyGrid: isScaleNeedle },
            { ...numberProperty('angle', 'Rotation'), hideInPropertyGrid: isScaleNeedle },
            { ...choiceProperty('innerAlign', Object.keys(LV_IMAGE_ALIGN)), hideInPropertyGrid: image => isScaleNeedle(image) || isVersion8(image) },
            { ...choiceProperty('sizeMode', Object.keys(LV_IMG_SIZE_MODE)), hideInPropertyGrid: image => isScaleNeedle(image) || !isVersion8(image) },
            ...integerProperty('value', { hideInPropertyGrid: image => !isScaleNeedle(image) }),
            { ...previewProperty('previewValue', 'value'), hideInPropertyGrid: image => !isScaleNeedle(image) }
        ],
        defaultValue: {
            ...{ left: 0, top: 0, width: 100, height: 100, ...CONTENT_SIZE, setPivot: false, pivotX: 0, pivotY: 0, zoom: 256, angle: 0 },
            ...{ value: 0, valueType: 'literal', previewValue: '0' }
        },
        lvgl: { parts: ['MAIN'], defaultFlags: IMAGE_FLAGS, ...oldImage },
        // The identifier wins over the bitmap: with identifier "logo" and image "sun" the label is
        // "Image [logo]", without the identifier it is "Image: sun".
        label: ({ identifier, image }) => (identifier ? `Image [${identifier}]` : image ? `Image: ${image}` : 'Image'),
        // Fills in what the JSON lacks. A missing setPivot becomes true, although the default for
        // a new image is false, so a pivot that is stored without the switch still reaches the
        // code. A stored false stays, as ??= replaces only null and undefined.
        beforeLoadHook: (_image, json) => {
            json.innerAlign ??= 'CENTER';
            json.sizeMode ??= 'VIRTUAL';
            json.setPivot ??= true;
        },
        // Zoom and angle are checked only when they differ from the values that emit nothing. The
        // version and integer checks below the return are for needles.
        check: (image, messages) => {
            checkObjectReference(image, 'image', messages);
            if (image.zoom !== 256) checkTurnedImage(image, 'zoom', messages);
            if (image.angle !== 0) checkTurnedImage(image, 'angle', messages);
            if (!isScaleNeedle(image)) return;
            checkWidgetTypeLvglVersion(image, messages, '9.');
            checkIntegers(image, { value: 'Value' }, messages);
        }
    });
}
// Project files name their widgets by this string in "type", so a changed name would no longer
// match the files that exist.
registerClass('LVGLImageWidget', LVGLImageWidget);

/** One picture of an animation. */
export class LVGLAnimationImage extends QelObject {
    /**
     * May be missing: such an item stays in the list but adds no source to the generated array.
     */
    declare image?: string;

    static override classInfo: ClassInfo<LVGLAnimationImage> = makeClassInfo({
        properties: [{ name: 'image', type: PropertyType.ObjectReference, referencedObjectCollectionPath: 'bitmaps' }],
        // Uses || so that an empty name gets the substitute text as well.
        listLabel: ({ image }) => image || 'Image not set',
        newItem: newImages,
        check: (item, messages) => checkObjectReference(item, 'image', messages, true)
    });
}
registerClass('LVGLAnimationImage', LVGLAnimationImage);

/** Offers the bitmaps that the animation doesn't have yet. One that is new can get many at once, in the order of the project. */
async function newImages(list: QelObject[]): Promise<QelObject | undefined> {
    // The store and the project are both found from the list itself, which therefore has to belong
    // to a project already.
    const store = getProjectStore(list);
    const images = list as LVGLAnimationImage[];
    // Without a name the object is made from an empty JSON, so its image stays unset.
    const make = (image?: string) => newObject<LVGLAnimationImage>(store, LVGLAnimationImage, image ? { image } : {});
    const bitmaps = getProject(list)._assets.maps.name.getAllObjectsOfType('bitmaps');
    // Keeps the order of the project and drops each bitmap that some item of the list shows
    // already.
    const names = bitmaps.map(({ name }) => name).filter(name => !images.some(({ image }) => image === name));
    // With nothing left to offer there is no dialog; the user gets an item without a bitmap.
    if (names.length === 0) return make();
    const fields = [
        { name: 'image', type: 'enum', enumItems: names.map(id => ({ id, label: id })) },
        { name: 'numImages', displayName: 'No. of images', type: 'integer', validators: [validators.required, validators.rangeInclusive(1, 1000)], visible: () => list.length === 0 }
    ];
    // Suggests the first bitmap that is still free. The field for the number shows only while the
    // list is empty.
    const { values } = await showGenericDialog(store, { dialogDefinition: { title: 'New Image', fields }, values: { image: names[0], numImages: 1 } });
    // The chosen bitmap comes first, so it must not turn up again among those that follow.
    const others = names.filter(name => name !== values.image);
    // A list that has items already grows by one, whatever number the dialog returns.
    const count = list.length === 0 ? Number(values.numImages) : 1;
    // With a, b and c in the project, b chosen and a count of 4, others is a, c and the result is
    // b, a, c and one item without a bitmap, since others[2] doesn't exist.
    const added = Array.from({ length: count }, (_, index) => make(index === 0 ? (values.image as string) : others[index - 1]));
    // A single item is handed back for the caller to add. Several are added here in one undo
    // group, and undefined then tells the caller that nothing is left to add.
    if (added.length === 1) return added[0];
    store.undoManager.inGroup(() => added.forEach(image => store.addObject(list, image)));
    return undefined;
}

/**
 * Plays its bitmaps one after the other. Nothing is set or started unless at least one of them
 * gives a source.
 */
export class LVGLAnimationImageWidget extends LVGLWidget {
    declare images: LVGLAnimationImage[];
    /**
     * In milliseconds, for one run through all the pictures.
     */
    declare duration: number;
    declare repeatInfinite: boolean;
    /**
     * Ignored while repeatInfinite is true, and hidden in the property grid then.
     */
    declare repeat: number;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_animimg_create');
        // Items without a usable bitmap are dropped before counting: two good ones around an empty
        // one give an array of 2.
        const sources = this.images.map(({ image }) => code.image(image)).filter(source => source !== 0);
        if (sources.length === 0) return;
        // The length has to be that of the filtered array and not of this.images, or LVGL would
        // read past its end.
        code.callObjectFunction('lv_animimg_set_src', code.array('const void *', 'images', sources), sources.length);
        code.callObjectFunction('lv_animimg_set_duration', this.duration);
        code.callObjectFunction('lv_animimg_set_repeat_count', this.repeatInfinite ? code.constant('LV_ANIM_REPEAT_INFINITE') : this.repeat);
        // Comes last, so that the animation starts with the pictures, duration and repeat count
        // set above.
        code.callObjectFunction('lv_animimg_start');
    }

    static override classInfo: ClassInfo<LVGLAnimationImageWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Visualiser',
        icon: 'material:burst_mode',
        properties: [
            listProperty('images', LVGLAnimationImage),
            numberProperty('duration'),
            switchProperty('repeatInfinite'),
            { ...numberProperty('repeat', 'Repeat count'), hideInPropertyGrid: ({ repeatInfinite }) => repeatInfinite }
        ],
        defaultValue: { left: 0, top: 0, width: 180, height: 100, duration: 1000, repeatInfinite: true, repeat: 1 },
        lvgl: { parts: ['MAIN'], defaultFlags: IMAGE_FLAGS }
    });
}
registerClass('LVGLAnimationImageWidget', LVGLAnimationImageWidget);

/**
 * For each state the property, its label and the end of LVGL's constant. Code, property grid and
 * checks all run over this table, so a new state needs a row here and a field of the same name in
 * the class. "as const" keeps the names literal, which lets this[property] be typed.
 */
const BUTTON_IMAGES = [
    ['imageReleased', 'Released image', 'RELEASED'],
    ['imagePressed', 'Pressed image', 'PRESSED'],
    ['imageDisabled', 'Disabled image', 'DISABLED'],
    ['imageCheckedReleased', 'Checked released image', 'CHECKED_RELEASED'],
    ['imageCheckedPressed', 'Checked pressed image', 'CHECKED_PRESSED'],
    ['imageCheckedDisabled', 'Checked disabled image', 'CHECKED_DISABLED']
] as const;

/** A button with a bitmap for each of its states. */
export class LVGLImgbuttonWidget extends LVGLWidget {
    /**
     * This field and the five below must be spelled as in the first column of BUTTON_IMAGES.
     */
    declare imageReleased?: string;
    declare imagePressed?: string;
    declare imageDisabled?: string;
    declare imageCheckedReleased?: string;
    declare imageCheckedPressed?: string;
    declare imageCheckedDisabled?: string;

    override toLVGLCode(code: LVGLCode): void {
        // Only the prefix differs between versions: RELEASED becomes LV_IMAGEBUTTON_STATE_RELEASED
        // or LV_IMGBTN_STATE_RELEASED.
        const prefix = code.isV9 ? 'LV_IMAGEBUTTON_STATE_' : 'LV_IMGBTN_STATE_';
        code.createObject('lv_imagebutton_create');
        // LVGL takes a left, a middle and a right picture for each state. The bitmap goes into the
        // middle, and NULL leaves out the sides.
        const nothing = code.constant('NULL');
        for (const [property, , state] of BUTTON_IMAGES)
            if (this[property]) code.callObjectFunction('lv_imagebutton_set_src', code.constant(prefix + state), nothing, code.image(this[property]), nothing);
    }

    static override classInfo: ClassInfo<LVGLImgbuttonWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Input',
        icon: 'material:add_photo_alternate',
        properties: BUTTON_IMAGES.map(([name, displayName]) => bitmap(name, displayName)),
        defaultValue: { left: 0, top: 0, width: 64, widthUnit: 'content', height: 64, clickableFlag: true },
        lvgl: { parts: ['MAIN'], defaultFlags: STANDARD_FLAGS, ...oldScrolling },
        // Covers all six references, whichever of them are set.
        check: (button, messages) => BUTTON_IMAGES.forEach(([name]) => checkObjectReference(button, name, messages))
    });
}
registerClass('LVGLImgbuttonWidget', LVGLImgbuttonWidget);
