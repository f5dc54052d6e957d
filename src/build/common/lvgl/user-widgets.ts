import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { getStateArgument } from './page-state.ts';

/** Writes the calls that fill the object around an instance, and keep what is in it up to date. */
export function fillUserWidget(build: LVGLBuild, widget: LVGLWidget, page: Page): void {
    const { hasFlowSupport, names } = build;
    const start = `${build.currentPage.isUsedAsUserWidget ? 'startWidgetIndex + ' : ''}${build.getWidgetObjectIndex(widget) + 1}`;
    const flowState = hasFlowSupport ? [`getFlowState(flowState, ${build.assets.getComponentIndex(widget)})`] : [];
    const args = [...flowState, start, ...getStateArgument(build, widget)].join(', ');
    build.line(`${names.getPageFunction('create', page)}(obj, ${args});`);
    build.addTickCallback(() => build.line(`${names.getPageFunction('tick', page)}(${args});`));
}
