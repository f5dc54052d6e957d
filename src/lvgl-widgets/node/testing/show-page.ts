import '../../../pages/common/register-pages.ts';
import '../../common/register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { createModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { getLvglVersion } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { readBuiltInFonts } from '../../../lvgl/node/testing/fonts.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { LVGLPageEditorRuntime } from '../../common/pages/page-editor-runtime.ts';
import type { LVGLWidget } from '../../common/widgets/lvgl-widget.ts';

const fonts = readBuiltInFonts();
const WIDTH = 200;
const HEIGHT = 100;

/** The JSON of a widget as the palette makes it, but for what is given. */
export const widget = (type: string, json: object = {}) => ({ ...structuredClone(findClass(`LVGL${type}Widget`)!.classInfo.defaultValue), type: `LVGL${type}Widget`, ...json });

/** Shows widgets as the editor does, on a page of 200 x 100 pixels. */
export function show(components: object[], { isUserWidget = false, lvglVersion = '9.2.2', ...more }: { isUserWidget?: boolean; lvglVersion?: LvglVersion; [part: string]: unknown } = {}) {
    const json = { name: 'Main', left: 0, top: 0, width: WIDTH, height: HEIGHT, components, isUsedAsUserWidget: isUserWidget };
    const general = { lvglVersion, displayWidth: WIDTH, displayHeight: HEIGHT };
    const project = openProject({ projectType: 'lvgl', flowSupport: true, general, userPages: isUserWidget ? [] : [json], userWidgets: isUserWidget ? [json] : [], ...more });
    const page = (isUserWidget ? project.userWidgets : project.userPages)[0] as Page;
    const shown = showPage(page);
    const widgets = ((page.lvglScreenWidget as LVGLWidget | undefined)?.children ?? page.components) as LVGLWidget[];
    /** The colour of each pixel as it is now: "#ff0000". */
    const getPixels = () => {
        const pixels = shown.getPicture();
        return (x: number, y: number) => `#${pixels.toString('hex', (y * WIDTH + x) * 4, (y * WIDTH + x) * 4 + 3)}`;
    };
    /** Asks LVGL for something about one of the widgets. */
    const ask = (fn: string, index = 0, ...args: number[]) => shown.runtime.call(fn, shown.runtime.call('lv_obj_get_child', shown.runtime.call('lv_screen_active'), index), ...args);
    return { project, store: getProjectStore(project), page, ...shown, widgets, getPixels, ask };
}

/** Shows a page in an engine of its own. */
export function showPage(page: Page) {
    const lvglVersion = getLvglVersion(page);
    const module = createModule(lvglVersion, { fonts });
    module._init!(0, 0, 0, 0, WIDTH, HEIGHT, 0, 0, 0);
    const runtime = new LVGLPageEditorRuntime(page, module);
    /** What the editor does whenever something has been made anew. */
    const showMoment = (timelinePosition = 0) => {
        module._lvglSetTimelinePosition!(timelinePosition);
        runtime.scrollWidgets();
        runtime.placeWidgets();
    };
    const draw = (timelinePosition?: number) => {
        runtime.build();
        showMoment(timelinePosition);
    };
    draw();
    /** All pixels as they are now. */
    const getPicture = () => {
        runtime.call('lv_obj_invalidate', runtime.call('lv_screen_active'));
        const frame = module._getSyncedBuffer!();
        return Buffer.from(module.HEAPU8.slice(frame, frame + WIDTH * HEIGHT * 4));
    };
    return { module, runtime, draw, showMoment, getPicture };
}
