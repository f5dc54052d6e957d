import type { Page } from '../../../pages/common/pages/page.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { Widget } from '../../../pages/common/widgets/widget.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';

export const isLvglWidget = (object: object): object is LVGLWidget => object instanceof Widget && 'widgetFlags' in object;

/** Each before those inside it. What user widgets hold belongs to their own pages. */
export const getLvglWidgets = (page: Page): LVGLWidget[] => [...visitObjects(page.components)].filter(isLvglWidget);
