import { clamp } from '../../../base/common/numbers.ts';
import { getParent, type QelNode } from '../../../project/common/model/object-tree.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { readShownStyle } from '../pages/page-editor-runtime.ts';
import { isLvglWidget } from '../names/page-widgets.ts';
import { lvglPropertiesMap } from '../styles/catalog.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/** A widget that moves into another one stays where it is on the page, as far as there is place for it: what lies outside is cut off. */
export function keepPlace(widget: LVGLWidget, list: unknown): void {
    const holder = Array.isArray(list) ? getParent(list as QelNode) : undefined;
    if (!holder || !isLvglWidget(holder) || holder === widget.parentWidget) return;
    // One that is aligned finds its place by itself.
    if (!['DEFAULT', 'TOP_LEFT', undefined].includes(widget.getMainStyle('align') as string | undefined)) return;
    const { x, y } = widget.absolutePositionPoint;
    const around = holder.absolutePositionPoint;
    const { width, height } = widget.rect;
    const read = (...names: string[]) => names.reduce((sum, name) => sum + Number(readShownStyle(holder, 'MAIN', 'DEFAULT', lvglPropertiesMap.get(name)!) ?? 0), 0);
    const border = read('border_width');
    const fit = (place: number, before: number, after: number, room: number) => Math.round(clamp(place - before, 0, Math.max(0, room - before - after)));
    const left = fit(x - around.x, border + read('pad_left'), border + read('pad_right'), holder.rect.width - width);
    const top = fit(y - around.y, border + read('pad_top'), border + read('pad_bottom'), holder.rect.height - height);
    getProjectStore(widget).updateObject<LVGLWidget>(widget, { ...(widget.leftUnit === 'px' && { left }), ...(widget.topUnit === 'px' && { top }) });
}
