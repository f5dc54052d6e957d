/*
 * Registers a set of LVGL widget classes that differ only in settings: name, icon, palette group,
 * parts, flags and the call that makes the object. A call of registerPlainWidget builds a subclass
 * of LVGLWidget, derives its class info from that of the base class and registers it. All of this
 * runs as a side effect of loading the module, which exports nothing. Code generation later
 * reaches the `create` callback through toLVGLCode.
 */
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import type { LVGLCode } from '../code/lvgl-code.ts';
import { isOfferedInLvgl } from './check-lvgl-widget.ts';
import { IMAGE_FLAGS, oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

const BASIC = '!1Basic';
const VISUALISER = '!1Visualiser';
const size = (width: number, height: number) => ({ left: 0, top: 0, width, height, clickableFlag: true });

interface Plain {
    name: string;
    icon: string;
    group: string;
    parts?: string[];
    isOld?: boolean;
    create(code: LVGLCode): void;
    /**
     * Spread last into the class info, so a key given here replaces the whole default for it.
     * Nothing is merged deeper, which is why an `lvgl` entry has to repeat `parts`.
     */
    more?: object;
}

/** Widgets without properties of their own: LVGL makes the object, and users fill it from their code. */
function registerPlainWidget({ name, icon, group, parts = ['MAIN'], isOld = false, create, more }: Plain): void {
    // 'Chart' gives 'LVGLChartWidget', which is also the key in the registry.
    const className = `LVGL${name}Widget`;
    // The class gets its name from the key.
    const classes = {
        [className]: class extends LVGLWidget {
            override toLVGLCode(code: LVGLCode): void {
                create(code);
            }

            static override classInfo: ClassInfo<LVGLWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
                componentPaletteGroupName: group,
                icon: `material:${icon}`,
                defaultValue: size(180, 100),
                lvgl: { parts, defaultFlags: STANDARD_FLAGS, ...(isOld && oldScrolling) },
                ...more
            });
        }
    };
    registerClass(className, classes[className]!);
}

registerPlainWidget({
    ...{ name: 'MessageBox', icon: 'chat_bubble', group: BASIC },
    create: code => {
        // LVGL 9 needs only the parent. LVGL 8 also takes title, text, buttons and a close button
        // flag, and the 0 below means no list of buttons.
        if (code.isV9) return code.createObject('lv_msgbox_create');
        const empty = code.stringLiteral('');
        code.createObject('lv_msgbox_create', empty, empty, 0, code.constant('true'));
    },
    more: { defaultValue: { ...size(180, 100), localStyles: { definition: { MAIN: { DEFAULT: { align: 'DEFAULT' } } } } } }
});
registerPlainWidget({ name: 'Chart', icon: 'show_chart', group: VISUALISER, parts: ['MAIN', 'ITEMS', 'INDICATOR'], isOld: true, create: code => code.createObject('lv_chart_create') });
registerPlainWidget({
    ...{ name: 'Lottie', icon: 'animation', group: VISUALISER },
    // Unless both conditions hold, a bare object takes its place, so later calls still have an
    // object to work on.
    create: code => code.createObject(code.lvglBuild && code.isV9 ? 'lv_lottie_create' : 'lv_obj_create'),
    more: { enabledInComponentPalette: isOfferedInLvgl('9.') }
});
registerPlainWidget({
    ...{ name: 'List', icon: 'list', group: BASIC, parts: ['MAIN', 'SCROLLBAR'], create: (code: LVGLCode) => code.createObject('lv_list_create') },
    // Its buttons and texts, which it puts one below the other.
    more: { findWidgetPlace: ({ children }: LVGLWidget) => children }
});
registerPlainWidget({
    ...{ name: 'Canvas', icon: 'brush', group: VISUALISER, create: (code: LVGLCode) => code.createObject('lv_canvas_create') },
    more: { defaultValue: { left: 0, top: 0, width: 180, height: 100 }, lvgl: { parts: ['MAIN'], defaultFlags: IMAGE_FLAGS } }
});
registerPlainWidget({ name: 'Table', icon: 'table_chart', group: BASIC, parts: ['MAIN', 'ITEMS', 'SCROLLBAR'], create: code => code.createObject('lv_table_create') });
registerPlainWidget({ name: 'Menu', icon: 'menu', group: BASIC, create: code => code.createObject('lv_menu_create') });
// The replacement puts SCROLL_ONE before the first SCROLL_WITH: 'A|SCROLL_WITH_ARROW' would become
// 'A|SCROLL_ONE|SCROLL_WITH_ARROW'. Without a match the list would stay unchanged.
registerPlainWidget({
    ...{ name: 'TileView', icon: 'view_carousel', group: BASIC, create: (code: LVGLCode) => code.createObject('lv_tileview_create') },
    more: { lvgl: { parts: ['MAIN'], defaultFlags: STANDARD_FLAGS.replace('SCROLL_WITH', 'SCROLL_ONE|SCROLL_WITH') } }
});
// LVGL 8 wants the height of the header, here 50, as a further argument.
registerPlainWidget({ name: 'Window', icon: 'web_asset', group: BASIC, create: code => (code.isV9 ? code.createObject('lv_win_create') : code.createObject('lv_win_create', 50)) });
