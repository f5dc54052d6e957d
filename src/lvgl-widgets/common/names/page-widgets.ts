import type { Page } from '../../../pages/common/pages/page.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';

export const isLvglWidget = (object: object): object is LVGLWidget => object instanceof Widget && 'widgetFlags' in object;

/** Each before those inside it. What user widgets hold belongs to their own pages. */
export function getLvglWidgets(page: Page): LVGLWidget[] {
    const found: LVGLWidget[] = [];
    const add = (widget: LVGLWidget) => {
        found.push(widget);
        widget.children.forEach(add);
    };
    page.components.filter(isLvglWidget).forEach(add);
    return found;
}
