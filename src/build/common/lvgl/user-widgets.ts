import { getLvglStylePropName } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { getStateArgument } from './page-state.ts';

/** What LVGL's theme gives plain objects, and what stands around a page shall not have. */
const LOOK = ['pad_left', 'pad_top', 'pad_right', 'pad_bottom', 'bg_opa', 'border_width'];

/** Writes the object around an instance, and the calls that fill it and keep it up to date. */
export function createUserWidget(build: LVGLBuild, widget: LVGLWidget): void {
    const { code, hasFlowSupport, names } = build;
    code.createObject('lv_obj_create');
    for (const name of LOOK)
        if (widget.getMainStyle(name) === undefined)
            build.line(`lv_obj_set_style_${getLvglStylePropName(widget, name)}(obj, 0, LV_PART_MAIN | LV_STATE_DEFAULT);`);
    const { innerPage } = widget;
    if (!innerPage) return;
    const start = `${build.currentPage.isUsedAsUserWidget ? 'startWidgetIndex + ' : ''}${build.getWidgetObjectIndex(widget) + 1}`;
    const flowState = hasFlowSupport ? [`getFlowState(flowState, ${build.assets.getComponentIndex(widget)})`] : [];
    const args = [...flowState, start, ...getStateArgument(build, widget)].join(', ');
    build.line(`${names.getPageFunction('create', innerPage)}(obj, ${args});`);
    build.addTickCallback(() => build.line(`${names.getPageFunction('tick', innerPage)}(${args});`));
}
