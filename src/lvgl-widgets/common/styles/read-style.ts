import { BUILT_IN_FONTS } from '../../../lvgl/common/constants/built-in-font-names.ts';
import { getLvglStylePropCode } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import { type StylePropertyInfo, text_font_property_info } from './catalog.ts';
import { getPartCode, getStateCode } from './selectors.ts';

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
            return valueRead ? valueRead(number) : number;
        }
        default:
            return undefined;
    }
}
