/*
 * Answers, for any object of a project, the questions whose answer depends on the LVGL version the
 * project is made for. The exported getters find that version through the object's project, after
 * toVersion has checked it, and then read one of the two records below or a table kept by version.
 * Loading the module also registers the getter of color formats with the bitmap assets.
 */
import { type ColorFormatItem, provideLvglColorFormats } from '../../../assets/common/bitmaps/color-formats.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { eventsByVersion, type LvglEvents } from '../constants/events.ts';
import { flagsOf, type LvglCodes, partsOf, statesOf } from '../constants/object-codes.ts';
import { LVGL_VERSIONS, type LvglVersion, since } from '../../../project/common/project/settings/lvgl-version.ts';
import type { LvglModule } from '../module/lvgl-module.ts';
import { type BitmapPixels, type WriteBitmap, writeBitmap8, writeBitmap9 } from './bitmap-descriptors.ts';
import { bitmapColorFormats8, bitmapColorFormats9 } from './bitmap-formats.ts';
import { coord8, coord9, type LvglCoord } from './coordinates.ts';

/** In what the versions differ for those who use them, beside plain constants. */
interface LvglVersionRecord {
    LV_COORD: LvglCoord;
    bitmapColorFormats: ColorFormatItem[];
    getLvglStylePropName(name: string): string;
    getLvglBitmapPtr: WriteBitmap;
}

const version8: LvglVersionRecord = {
    LV_COORD: coord8,
    bitmapColorFormats: bitmapColorFormats8,
    getLvglStylePropName: name => name,
    getLvglBitmapPtr: writeBitmap8
};

/** Version 9 says "image" where 8 says "img". */
const version9: LvglVersionRecord = {
    LV_COORD: coord9,
    bitmapColorFormats: bitmapColorFormats9,
    // Only an "img_" at the beginning or right behind "bg_" or "arc_" is replaced: "bg_img_src"
    // becomes "bg_image_src" and "img_opa" becomes "image_opa", while other names pass unchanged.
    getLvglStylePropName: name => name.replace(/^((?:bg|arc)_)?img_/, '$1image_'),
    getLvglBitmapPtr: writeBitmap9
};

function toVersion(version: string | undefined): LvglVersion {
    // Searching the list gives back its own typed entry, so no cast is needed. A version that is
    // missing or not in the list throws here, before anything is looked up with it.
    const found = LVGL_VERSIONS.find(each => each === version);
    if (!found) throw new Error(`There is no LVGL ${version}; Brivon knows ${LVGL_VERSIONS.join(', ')}.`);
    return found;
}

/** The version that the object's project is made for. */
export const getLvglVersion = (object: QelNode): LvglVersion => toVersion(getProject(object).settings.general.lvglVersion);
const recordOf = (object: QelNode) => since(getLvglVersion(object), { '8.4.0': version8, '9.2.2': version9 });

export const getLvglBitmapColorFormats = (object: QelNode) => recordOf(object).bitmapColorFormats;
// Hands over the function and not a list, since the formats depend on the object. It has to stand
// below the constant, which can't be read before it is set.
provideLvglColorFormats(getLvglBitmapColorFormats);
export const getLvglStylePropName = (object: QelNode, name: string) => recordOf(object).getLvglStylePropName(name);
/**
 * The codes may leave out a version, so callers have to expect undefined for a property that the
 * project's version lacks.
 */
export const getLvglStylePropCode = (object: QelNode, codes: { readonly [Version in LvglVersion]?: number }) => codes[getLvglVersion(object)];
export const getLvglCoord = (object: QelNode) => recordOf(object).LV_COORD;
export const getLvglBitmapPtr = (object: QelNode, wasm: LvglModule, bitmap: BitmapPixels) => recordOf(object).getLvglBitmapPtr(wasm, bitmap);
export const getLvglFlagCodes = (object: QelNode): LvglCodes => flagsOf(getLvglVersion(object));
export const getLvglEvents = (object: QelNode): LvglEvents => eventsByVersion[getLvglVersion(object)];
export const getLvglParts = (object: QelNode): LvglCodes => partsOf(getLvglVersion(object));
export const getLvglStates = (object: QelNode): LvglCodes => statesOf(getLvglVersion(object));
