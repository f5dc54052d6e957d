/*
 * Turns one page into C text in three parts: the body that creates its objects, the body run on
 * each tick, and the event callbacks. All three share the state of `build`, which `beginPage` sets
 * up for the page. Building the widgets fills that state with callbacks and event handlers, so the
 * create part must be captured before the events part, which writes out what has been collected.
 */
import { isLvglWidget } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { buildWidget } from './build-widget.ts';
import type { LVGLBuild, PageCode } from './lvgl-build.ts';
import { writeGroupsOfScreen } from './groups.ts';
import { hasState } from './page-state.ts';
import { beginTimeline, writeTimeline } from './timeline.ts';

/** The parameters of the functions of a user widget, by which each instance finds its own objects and values. */
export function getParameters(build: LVGLBuild, page: Page, isCreating: boolean): string {
    // `void` is C's way to declare an empty parameter list. A user widget being created with flows
    // and state gets `lv_obj_t *parent_obj, void *flowState, int startWidgetIndex, ... *state`;
    // calls have to pass their arguments in this same order.
    if (!page.isUsedAsUserWidget) return 'void';
    return [
        ...(isCreating ? ['lv_obj_t *parent_obj'] : []),
        ...(build.hasFlowSupport ? ['void *flowState'] : []),
        'int startWidgetIndex',
        ...(hasState(build, page) ? [`${build.names.getStateType(page)} *state`] : [])
    ].join(', ');
}

/** Writes the functions of a page apart from their heads: what they need is complete only when all pages have been written. */
export function buildPage(build: LVGLBuild, page: Page): PageCode {
    build.beginPage(page);
    const create = build.capture(() => {
        const screen = page.lvglScreenWidget as LVGLWidget | undefined;
        if (screen) {
            if (!page.isUsedAsUserWidget) writeGroupsOfScreen(build, screen);
            buildWidget(build, screen);
            // `obj` still names the screen here, because `buildWidget` puts the children in nested
            // C blocks of their own.
            const isDeleted = build.project.settings.build.screensLifetimeSupport && !page.isUsedAsUserWidget && page.deleteOnScreenUnload;
            if (isDeleted) build.line(`lv_obj_add_event_cb(obj, ${build.names.getPageFunction('unload', page)}, LV_EVENT_SCREEN_UNLOADED, 0);`);
        } else for (const widget of page.components.filter(isLvglWidget)) build.block('{', () => buildWidget(build, widget));
        build.postBuildEnd();
        if (build.hasFlowSupport) beginTimeline(build, page);
    }, 1);
    const tick = build.capture(() => {
        build.writeTicks();
        if (build.hasFlowSupport) writeTimeline(build, page);
    }, 1);
    return { create, tick, events: build.capture(() => writeEventCallbacks(build, page)) };
}

function writeEventCallbacks(build: LVGLBuild, page: Page): void {
    for (const { name, write } of build.callbacks) {
        build.block(`static void ${name}(lv_event_t *e) {`, write);
        build.line();
    }
    for (const [widget, handlers] of build.handledEvents) {
        build.block(`static void ${build.names.getEventCallback(widget, page)}(lv_event_t *e) {`, () => {
            build.line('lv_event_code_t event = lv_event_get_code(e);');
            if (build.hasFlowSupport) {
                build.line('void *flowState = lv_event_get_user_data(e);');
                // Keeps the C compiler from warning about an unused variable when no handler below
                // needs the flow state.
                build.line('(void)flowState;');
                build.line();
            }
            for (const { eventName, write } of handlers) {
                // LVGL has no event for checked or unchecked: both arrive as `VALUE_CHANGED`, and
                // the handler's own state test tells them apart.
                const event = eventName === 'CHECKED' || eventName === 'UNCHECKED' ? 'VALUE_CHANGED' : eventName;
                build.block(`if (event == LV_EVENT_${event}) {`, write);
            }
        });
        build.line();
    }
}
