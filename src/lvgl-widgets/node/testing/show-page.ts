import '../../../pages/common/register-pages.ts';
import '../../common/register-lvgl-widgets.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import { createModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { readBuiltInFonts } from '../../../lvgl/node/testing/fonts.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { findClass } from '../../../project/common/model/class-registry.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { LVGLPageEditorRuntime } from '../../common/pages/page-editor-runtime.ts';
import type { LVGLWidget } from '../../common/widgets/lvgl-widget.ts';

const fonts = readBuiltInFonts();
const WIDTH = 200;
const HEIGHT = 100;

/** The JSON of a widget as the palette makes it, but for what is given. */
export const widget = (type: string, json: object = {}) => ({ ...findClass(`LVGL${type}Widget`)!.classInfo.defaultValue, type: `LVGL${type}Widget`, ...json });

/** Shows widgets as the editor does, on a page of 200 x 100 pixels. */
export function show(components: object[], { isUserWidget = false, lvglVersion = '9.2.2', ...more }: { isUserWidget?: boolean; lvglVersion?: LvglVersion; [part: string]: unknown } = {}) {
    const page = { name: 'Main', left: 0, top: 0, width: WIDTH, height: HEIGHT, components, isUsedAsUserWidget: isUserWidget };
    const general = { lvglVersion, displayWidth: WIDTH, displayHeight: HEIGHT };
    const project = openProject({ projectType: 'lvgl', flowSupport: true, general, userPages: isUserWidget ? [] : [page], userWidgets: isUserWidget ? [page] : [], ...more });
    const module = createModule(lvglVersion, { fonts });
    module._init!(0, 0, 0, 0, WIDTH, HEIGHT, 0, 0, 0);
    const shown = (isUserWidget ? project.userWidgets : project.userPages)[0] as Page;
    const runtime = new LVGLPageEditorRuntime(shown, module);
    const draw = () => {
        runtime.build();
        runtime.scrollWidgets();
        runtime.placeWidgets();
    };
    draw();
    const widgets = ((shown.lvglScreenWidget as LVGLWidget | undefined)?.children ?? shown.components) as LVGLWidget[];
    const screen = () => runtime.call('lv_screen_active');
    /** The colour of each pixel as it is now: "#ff0000". */
    const getPixels = () => {
        runtime.call('lv_obj_invalidate', screen());
        const frame = module._getSyncedBuffer!();
        const pixels = Buffer.from(module.HEAPU8.slice(frame, frame + WIDTH * HEIGHT * 4));
        return (x: number, y: number) => `#${pixels.toString('hex', (y * WIDTH + x) * 4, (y * WIDTH + x) * 4 + 3)}`;
    };
    /** Asks LVGL for something about one of the widgets. */
    const ask = (fn: string, index = 0, ...args: number[]) => runtime.call(fn, runtime.call('lv_obj_get_child', screen(), index), ...args);
    return { project, store: project._store!, module, runtime, draw, widgets, getPixels, ask };
}
