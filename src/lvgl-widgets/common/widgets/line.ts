/*
 * Draws a line through a list of points, or serves as the needle when it sits in a scale. The
 * points are stored as one text, which is split the same way for code and for checks, so the
 * positions in messages match what is drawn. The numbers then go out in one of two ways: as a C
 * array in generated source, or through WebAssembly memory when a page runs in the editor. Faulty
 * text leaves the line without points in the code, while the check tells why.
 */
import { filterFloat } from '../../../base/common/number-filters.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { integerProperty, numberProperty, previewProperty, specific, switchProperty } from './bound-values.ts';
import { checkIntegers, checkWidgetTypeLvglVersion } from './check-lvgl-widget.ts';
import { NOT_CLICKABLE } from './flag-lists.ts';
import { CONTENT_SIZE, LVGLWidget } from './lvgl-widget.ts';
import { createNeedle, isScaleNeedle } from './scale-needle.ts';

/** A line from point to point; inside a scale it is the scale's needle. */
export class LVGLLineWidget extends LVGLWidget {
    /** "0,0 50,50". */
    declare points: string;
    /**
     * Makes y grow upwards instead of downwards.
     */
    declare invertY?: boolean;
    /**
     * Used for needles alone; an ordinary line takes its length from the points.
     */
    declare needleLength: number;
    declare value: number | string;
    declare previewValue?: string;

    /**
     * "0,0 50,50" becomes "0", "0", "50", "50": pairs aren't kept together, so x stands at even
     * and y at odd indexes. An empty text still gives one empty piece, which is why the callers
     * test this.points themselves.
     */
    get pointsStrArr(): string[] {
        return (this.points ?? '').trim().split(/\s+|,/);
    }

    override toLVGLCode(code: LVGLCode): void {
        if (isScaleNeedle(this)) {
            // Version 8 has no lv_scale, so a plain object stands in for the needle.
            if (!code.isV9) return code.createObject('lv_obj_create');
            // Position and size are left out because the scale lays out the needle's line itself.
            code.createObjectWithoutPosAndSize('lv_line_create');
            return createNeedle(code, this, 'Line', 'lv_scale_set_line_needle_value', this.needleLength);
        }
        code.createObject('lv_line_create');
        // LVGL's points are whole pixels.
        const values = this.pointsStrArr.map(text => Math.trunc(filterFloat(text)));
        // All or nothing: one value that isn't a number, or an x without its y, and no point is
        // set. Math.trunc leaves NaN as it is, so bad text is still found here.
        if (this.points && values.length % 2 === 0 && values.every(Number.isFinite)) {
            this.setPoints(code, values);
        }
        if (this.invertY) code.callObjectFunction('lv_line_set_y_invert', code.constant('true'));
    }

    /**
     * Expects finite numbers in x, y order and an even count; toLVGLCode has made sure of both.
     */
    private setPoints(code: LVGLCode, values: readonly number[]): void {
        if (!code.pageRuntime) {
            // Odd indexes give an empty list, which flatMap drops, so 0, 0, 50, 50 becomes "{ 0, 0
            // }" and "{ 50, 50 }".
            const points = values.flatMap((x, index) => (index % 2 ? [] : `{ ${x}, ${values[index + 1]} }`));
            // The length counts points, not numbers. Version 9 has a point type of its own for
            // lines, and the array must be of that type.
            return void code.callObjectFunction('lv_line_set_points', code.array(code.isV9 ? 'lv_point_precise_t' : 'lv_point_t', 'line_points', points), points.length);
        }
        const { wasm } = code.pageRuntime;
        // Four bytes for each 32-bit float: five points are 10 values and take 40 bytes.
        const list = wasm._malloc!(values.length * 4);
        // HEAPF32 is indexed in floats while the address counts bytes, so address 4096 is index
        // 1024. The view is read after _malloc, since memory that grows gets new views.
        wasm.HEAPF32.set(values, list >> 2);
        code.callObjectFunction('lvglLineSetPoints', list, values.length / 2);
        // Without this each rebuild of the page would leave its list behind. The runtime has to be
        // done with the list when the call above returns.
        wasm._free!(list);
    }

    /**
     * Positions count single numbers from 1, so the y of the second point is position 4. A line
     * without points is accepted silently.
     */
    private checkPoints(messages: Message[]): void {
        if (!this.points) return;
        const values = this.pointsStrArr;
        const report = (text: string) => messages.push(propertyMessage(this, 'points', text));
        for (const [index, value] of values.entries()) if (!Number.isFinite(filterFloat(value))) report(`Invalid point value "${value}" at position ${index + 1}`);
        // The test compares this message character by character, including its two zero-width
        // spaces.
        if (values.length % 2 !== 0) report('The number of values \u200b\u200bmust be even');
    }

    static override classInfo: ClassInfo<LVGLLineWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Visualiser',
        icon: 'material:timeline',
        properties: [
            { name: 'points', type: PropertyType.String, ...specific, hideInPropertyGrid: isScaleNeedle },
            { ...switchProperty('invertY', 'Invert Y'), hideInPropertyGrid: isScaleNeedle },
            { ...numberProperty('needleLength', 'Needle length'), hideInPropertyGrid: line => !isScaleNeedle(line) },
            ...integerProperty('value', { hideInPropertyGrid: line => !isScaleNeedle(line) }),
            { ...previewProperty('previewValue', 'value'), hideInPropertyGrid: line => !isScaleNeedle(line) }
        ],
        defaultValue: {
            ...{ left: 0, top: 0, width: 200, height: 50, ...CONTENT_SIZE, points: '0,0 50,50 100,0 150,50 200,0' },
            ...{ needleLength: 0, value: 0, valueType: 'literal', previewValue: '0' }
        },
        lvgl: { parts: ['MAIN'], defaultFlags: NOT_CLICKABLE },
        // An ordinary line is judged by its points, a needle by version and numbers; the points of
        // a needle aren't drawn and aren't checked.
        check: (line, messages) => {
            if (!isScaleNeedle(line)) return line.checkPoints(messages);
            checkWidgetTypeLvglVersion(line, messages, '9.');
            checkIntegers(line, { needleLength: 'Needle length', value: 'Value' }, messages);
        }
    });
}
registerClass('LVGLLineWidget', LVGLLineWidget);
