/*
 * Draws a lamp with a colour and a brightness, each fixed or computed by an expression. Fixed
 * values are written once when the widget is created; computed ones are compared in the tick with
 * what the LED has and written only if they differ. Both sides of such a comparison must have the
 * same form, which is why the colour is converted and the brightness limited first.
 */
import { clamp } from '../../../base/common/numbers.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { bindInteger, changeInTick, colorLiteral, integerProperty } from './bound-values.ts';
import { STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

export class LVGLLedWidget extends LVGLWidget {
    /**
     * A colour such as "#0000FF" or the source of an expression, as colorType says.
     */
    declare color: string;
    declare brightness: number | string;

    override toLVGLCode(code: LVGLCode): void {
        const { color } = this;
        code.createObject('lv_led_create');
        // Shared by the fixed colour and the tick, so that both convert the value through
        // code.color in the same way.
        const setColor = (value: Value) => code.callObjectFunction('lv_led_set_color', code.color(value));
        // buildColor gets the same setter twice, as a fixed colour is set by the same call in both
        // of its cases.
        if (!isExpression(this, 'color')) code.buildColor(this, color, () => code.objectAccessor, setColor, setColor);
        code.addToTick('color', () => {
            const value = code.evalUnsignedIntegerProperty('uint32_t', 'new_val', color, 'Failed to evaluate Color in Led widget');
            // The expression gives a plain number, but the LED returns an LVGL colour. Comparing
            // them unconverted could find a difference each time.
            const next = code.callFreeFunctionInline('to_lvgl_color', value);
            code.ifNotEqual(next, code.callObjectFunctionInline('lvglLedGetColor'), () => changeInTick(code, () => setColor(value)));
        });
        const write = (value: Value) => code.callObjectFunction('lv_led_set_brightness', value);
        bindInteger(code, this, 'Led', {
            ...{ property: 'brightness', label: 'Brightness', getter: 'lv_led_get_brightness', write },
            // Fixed values are limited while the code is generated: 300 is written as 255 and -5
            // as 0.
            writeLiteral: value => write(clamp(value, 0, 255)),
            // What LVGL doesn't take would be set anew with each tick.
            limit: value => code.clamp(value, code.constant('LV_LED_BRIGHT_MIN'), code.constant('LV_LED_BRIGHT_MAX'))
        });
    }

    static override classInfo: ClassInfo<LVGLLedWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Visualiser',
        icon: 'material:lightbulb',
        properties: [
            ...integerProperty('color', { literal: colorLiteral }),
            ...integerProperty('brightness', { formText: 'The brightness should be between 0 (darkest) and 255 (lightest).' })
        ],
        defaultValue: { left: 0, top: 0, width: 32, height: 32, clickableFlag: true, color: '#0000FF', colorType: 'literal', brightness: 255, brightnessType: 'literal' } as object,
        lvgl: { parts: ['MAIN'], defaultFlags: STANDARD_FLAGS },
        // Only a fixed colour can be judged here. The project is passed along because validity is
        // decided with its help.
        check: (led, messages) => {
            if (!isExpression(led, 'color') && !ColorFormat.isValid(led.color, getProject(led))) messages.push(propertyMessage(led, 'color', 'invalid color'));
        }
    });
}
registerClass('LVGLLedWidget', LVGLLedWidget);
