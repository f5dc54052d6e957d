import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/** Lines and images in a scale point to values. The scale places lines, and turns images. */
export const isScaleNeedle = (widget: LVGLWidget): boolean => widget.parentWidget?.type === 'LVGLScaleWidget';

type Needle = LVGLWidget & { value: number | string; previewValue?: string };

/** Lets the needle point to its value. `args` stand before the value. */
export function createNeedle(code: LVGLCode, widget: Needle, kind: string, setter: string, ...args: Value[]): void {
    const point = (value: Value) => {
        const scale = code.callObjectFunctionInline('lv_obj_get_parent');
        code.callFreeFunction(setter, scale, code.objectAccessor, ...args, value);
    };
    const { value, previewValue } = widget;
    if (!isExpression(widget, 'value')) return code.postWidgetExecute(() => point(Number(value ?? 0)));
    const shown = parseInt(String(previewValue), 10);
    if (code.pageRuntime?.isEditor && !Number.isNaN(shown)) code.postWidgetExecute(() => point(shown));
    code.addToTick('value', () => point(code.evalIntegerProperty('int32_t', 'new_val', value, `Failed to evaluate Value in ${kind} widget`)));
}
