import { getLvglStylePropName } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/** Takes from a plain object what LVGL's theme gives it, unless the widget or its named style sets it. */
export function clearLook(widget: LVGLWidget, code: LVGLCode, properties: readonly string[]): void {
    for (const name of properties)
        if (widget.getMainStyle(name) === undefined)
            code.callObjectFunction(`lv_obj_set_style_${getLvglStylePropName(widget, name)}`, 0, code.or(code.constant('LV_PART_MAIN'), code.constant('LV_STATE_DEFAULT')));
}
