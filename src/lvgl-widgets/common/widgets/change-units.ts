import type { ObjectRect } from '../../../project/common/model/class-info.ts';
import type { NewValues } from '../../../project/common/model/new-values.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/** What a hundred per cent of each value are. */
const WHOLE = { left: 'width', top: 'height', width: 'width', height: 'height' } as const;

/** A value of the widget itself, whatever its unit. */
export function getInPixels(widget: LVGLWidget, name: keyof typeof WHOLE): number {
    if (widget[`${name}Unit`] === 'px') return widget[name];
    if (name === 'width' || name === 'height') return widget.rect[name];
    return (widget[name] * (widget.parentWidget?.rect[WHOLE[name]] ?? 0)) / 100;
}

/** A widget stays where it is, and as large as it is, when that is given in another unit. */
export function keepRectInOtherUnits(widget: LVGLWidget, values: NewValues<LVGLWidget>): void {
    const around = widget.parentWidget?.rect;
    if (!around) return;
    const changes: Partial<ObjectRect> = {};
    for (const name of ['left', 'top', 'width', 'height'] as const) {
        const before = widget[`${name}Unit`];
        const after = values[`${name}Unit`] ?? before;
        const whole = around[WHOLE[name]];
        if (after === before || after === 'content' || name in values || whole <= 0) continue;
        const pixels = getInPixels(widget, name);
        changes[name] = Math.round(after === '%' ? (pixels * 100) / whole : pixels);
    }
    if (Object.keys(changes).length > 0) getProjectStore(widget).updateObject<LVGLWidget>(widget, changes);
}
