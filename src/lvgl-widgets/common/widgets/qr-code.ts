/*
 * Defines the QR code widget and writes the LVGL calls that make it. Before version 9 the creator
 * takes the size and both colors at once, while version 9 has a setter for each. Both ways end in
 * the same update with the text, which must come last because it draws the symbol.
 */
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { unescapeCString } from '../properties/c-strings.ts';
import { LVGLWidget } from './lvgl-widget.ts';

export class LVGLQRCodeWidget extends LVGLWidget {
    declare text: string;
    declare darkColor: string;
    declare lightColor: string;

    override toLVGLCode(code: LVGLCode): void {
        // The symbol is square, so the shorter side decides: 160 by 120 gives 120.
        const symbolSize = Math.min(this.width, this.height);
        const text = unescapeCString(this.text ?? '');
        // LVGL wants the length in UTF-8 bytes, not in characters: 'é' counts as 2. The text is
        // unescaped first, or an escape such as \n would count as two characters.
        const draw = () => code.callObjectFunction('lv_qrcode_update', code.stringLiteral(text), new TextEncoder().encode(text).length);
        if (!code.isV9)
            code.buildColor2(
                this,
                this.darkColor,
                this.lightColor,
                () => 0,
                (dark, light) => code.createObject('lv_qrcode_create', symbolSize, code.color(dark), code.color(light)),
                () => {}
            );
        else {
            code.createObject('lv_qrcode_create');
            code.callObjectFunction('lv_qrcode_set_size', symbolSize);
            for (const [name, color] of [
                ['dark', this.darkColor],
                ['light', this.lightColor]
            ] as const) {
                const apply = (value: Value) => code.callObjectFunction(`lv_qrcode_set_${name}_color`, code.color(value));
                // The first callback only sets the color, since the draw at the end of the method
                // follows. The second also draws again, because a symbol already drawn needs an
                // update to take on a new color.
                code.buildColor(this, color, () => code.objectAccessor, apply, value => {
                    apply(value);
                    draw();
                });
            }
        }
        draw();
    }

    static override classInfo: ClassInfo<LVGLQRCodeWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:qr_code_2',
        properties: [
            { name: 'text', type: PropertyType.String, propertyGridGroup: 'specific' },
            { name: 'darkColor', type: PropertyType.ThemedColor, propertyGridGroup: 'specific' },
            { name: 'lightColor', type: PropertyType.ThemedColor, propertyGridGroup: 'specific' }
        ],
        defaultValue: { left: 0, top: 0, width: 160, height: 160, clickableFlag: true, text: 'https://example.com', darkColor: '#20429F', lightColor: '#E2F5FE' },
        lvgl: {
            parts: ['MAIN'],
            defaultFlags:
                'CLICK_FOCUSABLE|SCROLLABLE|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|SCROLL_WITH_ARROW|SNAPPABLE|PRESS_LOCK|GESTURE_BUBBLE|ADV_HITTEST'
        }
    });
}
registerClass('LVGLQRCodeWidget', LVGLQRCodeWidget);
