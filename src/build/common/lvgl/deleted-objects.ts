import { getLvglWidgets } from '../../../lvgl-widgets/common/names/page-widgets.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { LVGLBuild } from './lvgl-build.ts';

/*
 * LVGL deletes objects by itself, and so does the program around the screens. `objects` then has a 0 in their place, and all generated code
 * looks before it uses one. Some of LVGL's own pointers aren't cleared either: that is made good here.
 */

/** LVGL 9 tells a text area that it is no longer pressed when its label is gone already, which it then reads. */
export const isReadWhenDeleted = (build: LVGLBuild, { type }: LVGLWidget): boolean =>
    build.code.isV9 && (type === 'LVGLTextareaWidget' || type === 'LVGLSpinboxWidget');

const hasKeyboards = ({ pages }: LVGLBuild): boolean => pages.some(page => getLvglWidgets(page).some(({ type }) => type === 'LVGLKeyboardWidget'));

/** Writes the functions that notice when an object of a screen is deleted. */
export function defineWatch(build: LVGLBuild): void {
    if (build.pages.every(({ isUsedAsUserWidget }) => isUsedAsUserWidget)) return;
    const { isV9, lv_event_get_target: getTarget } = build.code;
    build.line('// LVGL deletes an object: nothing may lead to it from now on.');
    build.block('static void forget_object(lv_event_t *e) {', () => {
        build.line('lv_obj_t **object = (lv_obj_t **)lv_event_get_user_data(e);');
        build.line(`lv_obj_t *deleted = ${getTarget}(e);`);
        build.line('// Else its screen was made again meanwhile.');
        build.line('if (*object == deleted) *object = 0;');
        // Without flows the program moves the screens itself, and LVGL's header of fields may not be at hand.
        if (build.hasFlowSupport) forgetScreen(build);
        if (hasKeyboards(build)) forgetTextArea(build);
        if (isV9) releaseDevices(build);
    });
    build.line();
    build.block('static void watch_objects(int first, int last) {', () => {
        build.line('lv_obj_t **all = (lv_obj_t **)&objects;');
        build.line('for (int i = first; i <= last; i++) lv_obj_add_event_cb(all[i], forget_object, LV_EVENT_DELETE, &all[i]);');
    });
    build.line();
}

/** The display knows two screens besides the one that it shows, while one takes the place of another. */
function forgetScreen(build: LVGLBuild): void {
    build.line(build.code.isV9 ? 'lv_display_t *display = lv_obj_get_display(deleted);' : 'lv_disp_t *display = lv_obj_get_disp(deleted);');
    for (const name of ['prev_scr', 'scr_to_load']) build.line(`if (display && display->${name} == deleted) display->${name} = 0;`);
}

function forgetTextArea(build: LVGLBuild): void {
    build.line('// Keyboards would go on to write into a text area.');
    build.block('if (lv_obj_has_class(deleted, &lv_textarea_class)) {', () =>
        build.block('for (size_t i = 0; i < sizeof(objects) / sizeof(lv_obj_t *); i++) {', () => {
            build.line('lv_obj_t *keyboard = ((lv_obj_t **)&objects)[i];');
            build.line('if (!keyboard || !lv_obj_check_type(keyboard, &lv_keyboard_class)) continue;');
            build.line('if (lv_keyboard_get_textarea(keyboard) == deleted) lv_keyboard_set_textarea(keyboard, 0);');
        })
    );
}

function releaseDevices(build: LVGLBuild): void {
    const hasTextAreas = build.pages.some(page => getLvglWidgets(page).some(widget => isReadWhenDeleted(build, widget)));
    build.line('// Whoever presses or scrolls it lets go while all of it is there.');
    build.line('bool is_used = (lv_obj_get_state(deleted) & (LV_STATE_PRESSED | LV_STATE_SCROLLED)) != 0;');
    // A finger on a text area may scroll what is around: then it doesn't look pressed.
    if (hasTextAreas) build.line('bool is_textarea = lv_obj_has_class(deleted, &lv_textarea_class);');
    build.block('for (lv_indev_t *device = lv_indev_get_next(0); device; device = lv_indev_get_next(device)) {', () => {
        build.line(`if (!is_used${hasTextAreas ? ' && !(is_textarea && lv_indev_get_scroll_obj(device))' : ''}) continue;`);
        build.line('if (lv_indev_get_state(device) == LV_INDEV_STATE_PRESSED) lv_indev_wait_release(device);');
        build.line('lv_indev_reset(device, 0);');
    });
}

/** Watches the objects of a screen that was just made. */
export function watchObjects(build: LVGLBuild, screen: Page): void {
    const [own = 0, ...inside] = build.table.getIndexesOf(screen);
    build.line(`watch_objects(${own}, ${own});`);
    if (inside.length > 0) build.line(`watch_objects(${inside[0]}, ${inside.at(-1)});`);
}
