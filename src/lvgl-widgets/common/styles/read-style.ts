import { BUILT_IN_FONTS } from '../../../lvgl/common/constants/built-in-font-names.ts';
import { getLvglCoord, getLvglStylePropCode } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import { type StylePropertyInfo, text_font_property_info } from './catalog.ts';
import { getPartCode, getStateCode } from './selectors.ts';

/** How the engine tells where an object is, and how large. */
const SHOWN: { [property: string]: string } = { x: 'lvglGetObjRelX', y: 'lvglGetObjRelY', width: 'lv_obj_get_width', height: 'lv_obj_get_height' };

/** What an object looks like where nothing is set: its value as a definition would hold it. Nothing when it can't be told. */
export function getStylePropDefaultValue(runtime: LVGLPageRuntime, object: number, part: string, state: string, info: StylePropertyInfo): unknown {
    const { page, wasm } = runtime;
    const { code, valueRead } = info.lvglStyleProp;
    const where = [object, getPartCode(page, part), getStateCode(page, state), getLvglStylePropCode(page, code) ?? 0] as const;
    switch (info.type) {
        case PropertyType.ThemedColor:
            return `#${(wasm._lvglObjGetStylePropColor!(...where) & 0xffffff).toString(16).padStart(6, '0')}`;
        case PropertyType.Boolean:
            return wasm._lvglObjGetStylePropNum!(...where) !== 0;
        case PropertyType.Number:
        case PropertyType.Enum: {
            if (info === text_font_property_info) return BUILT_IN_FONTS[wasm._lvglObjGetStylePropBuiltInFont!(...where)] ?? runtime.findFontAt(wasm._lvglObjGetStylePropFontAddr!(...where))?.name;
            const number = wasm._lvglObjGetStylePropNum!(...where);
            if (valueRead) return valueRead(number);
            // A share of the parent, or the size of the content, is a number that tells users nothing.
            const fn = SHOWN[info.name];
            return fn && number > getLvglCoord(page).LV_COORD_MAX ? runtime.call(fn, object) : number;
        }
        default:
            return undefined;
    }
}
