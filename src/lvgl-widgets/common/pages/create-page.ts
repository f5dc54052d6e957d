import type { Page } from '../../../pages/common/pages/page.ts';
import { isLvglWidget } from '../names/page-widgets.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import type { LVGLPageRuntime } from './lvgl-page-runtime.ts';

/** Makes the objects of a page, and answers its screen. A page that is a user widget stands on one of its own while it is edited. */
export function createPage(page: Page, runtime: LVGLPageRuntime): number {
    const screenWidget = page.lvglScreenWidget as LVGLWidget | undefined;
    if (screenWidget && !page.isUsedAsUserWidget) return screenWidget.lvglCreate(runtime, 0);
    const { left, top, width, height } = page.rect;
    const screen = runtime.wasm._lvglCreateScreen!(0, runtime.getPageIndex(page), left, top, width, height);
    createWidgetsOf(page, runtime, screen);
    return screen;
}

/** Makes what stands on a page inside an object. */
export function createWidgetsOf(page: Page, runtime: LVGLPageRuntime, parentObject: number): void {
    runtime.createInside(parentObject, () => page.components.filter(isLvglWidget));
}
