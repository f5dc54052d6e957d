/*
 * Puts the color picker of LVGL 8 on a page. The class info holds defaults, flags and the version
 * check, and toLVGLCode turns the stored mode and switches into calls on the new object.
 */
import { COLORWHEEL_MODES } from '../../../lvgl/common/constants/enumerations.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { choiceProperty, switchProperty } from './bound-values.ts';
import { checkWidgetTypeLvglVersion, isOfferedInLvgl } from './check-lvgl-widget.ts';
import { oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/** Only version 8 has it. */
export class LVGLColorwheelWidget extends LVGLWidget {
    declare mode: keyof typeof COLORWHEEL_MODES;
    declare fixedMode: boolean;
    declare knobRecolor: boolean;

    override toLVGLCode(code: LVGLCode): void {
        // A plain object stands in under version 9, so the flags, styles and handlers set
        // afterwards still have an object to go to.
        if (code.isV9) return code.createObject('lv_obj_create');
        code.createObject('lv_colorwheel_create', code.constant(String(Boolean(this.knobRecolor))));
        // A new wheel starts with the hue, so HUE needs no call.
        if (this.mode !== 'HUE') code.callObjectFunction('lv_colorwheel_set_mode', code.constant(`LV_COLORWHEEL_MODE_${this.mode}`));
        if (this.fixedMode) code.callObjectFunction('lv_colorwheel_set_mode_fixed', code.constant('true'));
    }

    /**
     * The replacement in defaultFlags finds the two scroll chain flags only while they stand side
     * by side in STANDARD_FLAGS. Of the eleven flags nine stay, and ADV_HITTEST joins them.
     */
    static override classInfo: ClassInfo<LVGLColorwheelWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Input',
        enabledInComponentPalette: isOfferedInLvgl('8.'),
        icon: 'material:palette',
        properties: [choiceProperty('mode', Object.keys(COLORWHEEL_MODES)), switchProperty('fixedMode'), switchProperty('knobRecolor')],
        defaultValue: { left: 0, top: 0, width: 150, height: 150, clickableFlag: true, mode: 'HUE', fixedMode: false, knobRecolor: false },
        lvgl: { parts: ['MAIN', 'KNOB'], defaultFlags: `ADV_HITTEST|${STANDARD_FLAGS.replace('SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|', '')}`, ...oldScrolling },
        beforeLoadHook: (_wheel, json) => {
            // Fills in only a missing or null value; a stored true stays.
            json.knobRecolor ??= false;
        },
        check: (wheel, messages) => checkWidgetTypeLvglVersion(wheel, messages, '8.')
    });
}
registerClass('LVGLColorwheelWidget', LVGLColorwheelWidget);
