import type { Page } from '../../../pages/common/pages/page.ts';
import type { UserWidgetPlace } from '../code/lvgl-code.ts';
import { isLvglWidget } from '../names/page-widgets.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import type { LVGLPageRuntime } from './lvgl-page-runtime.ts';

/** Makes the objects of a page: a screen, or an object in another page when it has a place there. Answers the outermost. */
export function createPage(page: Page, runtime: LVGLPageRuntime, parentObject: number, place?: UserWidgetPlace): number {
    const screen = page.lvglScreenWidget as LVGLWidget | undefined;
    if (screen) return screen.lvglCreate(runtime, parentObject, place);
    const { left, top, width, height } = place ?? page.rect;
    const create = place ? runtime.wasm._lvglCreateUserWidget! : runtime.wasm._lvglCreateScreen!;
    const object = create(parentObject, place?.widgetIndex ?? runtime.getPageIndex(page), left, top, width, height);
    for (const widget of page.components.filter(isLvglWidget)) widget.lvglCreate(runtime, object);
    return object;
}
