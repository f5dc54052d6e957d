/*
 * Defines the calendar, colour wheel and QR code widgets, and a group of widgets that need little
 * more than a create call. Each toLVGLCode creates its object first and then configures it,
 * choosing function names and arguments by LVGL version because these differ between releases. The
 * class info beside it supplies palette entry, properties, defaults, parts and flags. The simple
 * widgets share one factory, which builds and registers a class from a short description when the
 * module loads.
 */
import { COLORWHEEL_MODES } from '../../../lvgl/common/constants/enumerations.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { choiceProperty, numberProperty, switchProperty } from './bound-values.ts';
import { checkWidgetTypeLvglVersion, isOfferedInLvgl } from './check-lvgl-widget.ts';
import { IMAGE_FLAGS, oldScrolling, STANDARD_FLAGS } from './flag-lists.ts';
import { LVGLWidget } from './lvgl-widget.ts';

const BASIC = '!1Basic';
const VISUALISER = '!1Visualiser';
const INPUT = '!1Input';
/**
 * Starting geometry at the parent's origin, clickable. Widgets that shouldn't be clickable by
 * default have to spell out their own defaults.
 */
const size = (width: number, height: number) => ({ left: 0, top: 0, width, height, clickableFlag: true });

export class LVGLCalendarWidget extends LVGLWidget {
    declare todayYear: number;
    declare todayMonth: number;
    declare todayDay: number;
    declare header: 'None' | 'Arrow' | 'Dropdown';
    declare chineseMode: boolean;

    /**
     * The version tests accept prefixes as well as full versions: '8.' covers all of version 8,
     * while '8.4.0' names one release.
     */
    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_calendar_create');
        const kind = this.header.toLowerCase();
        // The same header is made by differently named functions. 'Arrow' gives
        // lv_calendar_header_arrow_create for the listed versions and lv_calendar_add_header_arrow
        // otherwise; 'None' makes no call.
        if (this.header !== 'None') code.callObjectFunction(code.isLVGLVersion(['8.4.0', '9.2.2']) ? `lv_calendar_header_${kind}_create` : `lv_calendar_add_header_${kind}`);
        code.callObjectFunction('lv_calendar_set_today_date', this.todayYear, this.todayMonth, this.todayDay);
        // The month on display is separate from today's date, so it has to be set too, or the
        // calendar could open on another month.
        const show = code.isLVGLVersion(['8.', '9.2']) ? 'lv_calendar_set_showed_date' : 'lv_calendar_set_month_shown';
        code.callObjectFunction(show, this.todayYear, this.todayMonth);
        // Emitted only for version 9, even if the property is set in a project for version 8.
        if (this.chineseMode && code.isV9) code.callObjectFunction('lv_calendar_set_chinese_mode', code.constant('true'));
    }

    static override classInfo: ClassInfo<LVGLCalendarWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: INPUT,
        icon: 'material:calendar_month',
        properties: [
            numberProperty('todayYear', 'Year'),
            numberProperty('todayMonth', 'Month'),
            numberProperty('todayDay', 'Day'),
            choiceProperty('header', ['None', 'Arrow', 'Dropdown']),
            { ...switchProperty('chineseMode'), readOnlyInPropertyGrid: calendar => getProject(calendar).settings.general.lvglVersion === '8.4.0' }
        ],
        defaultValue: { ...size(230, 240), todayYear: 2022, todayMonth: 11, todayDay: 1, header: 'Arrow', chineseMode: false },
        lvgl: { parts: ['MAIN', 'ITEMS'], defaultFlags: STANDARD_FLAGS, ...oldScrolling },
        // Fills in properties that stored JSON may lack. `??=` leaves existing values alone,
        // including 'None' and false.
        beforeLoadHook: (_calendar, json) => {
            json.header ??= 'Arrow';
            json.chineseMode ??= false;
        },
        // Year, month and day are tested in turn, each with 1 for the parts not tested yet, so a
        // failure points to the part just added. Year 2022 with month 13 passes the first test,
        // fails the second as "2022-13-1" and is reported on todayMonth; the day is then not
        // looked at.
        check: (calendar, messages) => {
            const { todayYear: year, todayMonth: month, todayDay: day } = calendar;
            const isDate = (...parts: number[]) => !Number.isNaN(Date.parse(parts.join('-')));
            const report = (name: string, text: string) => messages.push(propertyMessage(calendar, name, text));
            if (!isDate(year, 1, 1)) report('todayYear', 'Invalid year');
            else if (!isDate(year, month, 1)) report('todayMonth', 'Invalid month');
            else if (!isDate(year, month, day)) report('todayDay', 'Invalid day');
        }
    });
}
registerClass('LVGLCalendarWidget', LVGLCalendarWidget);

/** Only version 8 has it. */
export class LVGLColorwheelWidget extends LVGLWidget {
    declare mode: keyof typeof COLORWHEEL_MODES;
    declare fixedMode: boolean;
    declare knobRecolor: boolean;

    /**
     * Version 9 gets a plain object, and none of the settings below apply to it.
     */
    override toLVGLCode(code: LVGLCode): void {
        if (code.isV9) return code.createObject('lv_obj_create');
        // Knob recolouring is an argument of the create function, unlike mode and fixed mode,
        // which have setters.
        code.createObject('lv_colorwheel_create', code.constant(String(Boolean(this.knobRecolor))));
        // Hue is the mode LVGL starts with, so it needs no call. Other keys complete the
        // constant's name: 'VALUE' gives LV_COLORWHEEL_MODE_VALUE.
        if (this.mode !== 'HUE') code.callObjectFunction('lv_colorwheel_set_mode', code.constant(`LV_COLORWHEEL_MODE_${this.mode}`));
        if (this.fixedMode) code.callObjectFunction('lv_colorwheel_set_mode_fixed', code.constant('true'));
    }

    /**
     * The flags are the standard ones plus ADV_HITTEST and minus the two scroll chain flags. The
     * removal works on text: both names must stand side by side in STANDARD_FLAGS, each followed
     * by a bar, or nothing is removed.
     */
    static override classInfo: ClassInfo<LVGLColorwheelWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: INPUT,
        enabledInComponentPalette: isOfferedInLvgl('8.'),
        icon: 'material:palette',
        properties: [choiceProperty('mode', Object.keys(COLORWHEEL_MODES)), switchProperty('fixedMode'), switchProperty('knobRecolor')],
        defaultValue: { ...size(150, 150), mode: 'HUE', fixedMode: false, knobRecolor: false },
        lvgl: { parts: ['MAIN', 'KNOB'], defaultFlags: `ADV_HITTEST|${STANDARD_FLAGS.replace('SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|', '')}`, ...oldScrolling },
        beforeLoadHook: (_wheel, json) => {
            json.knobRecolor ??= false;
        },
        check: (wheel, messages) => checkWidgetTypeLvglVersion(wheel, messages, '8.')
    });
}
registerClass('LVGLColorwheelWidget', LVGLColorwheelWidget);

export class LVGLQRCodeWidget extends LVGLWidget {
    declare text: string;
    declare darkColor: string;
    declare lightColor: string;

    /**
     * Draws the symbol last in either version, since lv_qrcode_update needs an object that already
     * has its size and colours.
     */
    override toLVGLCode(code: LVGLCode): void {
        // The symbol is square, so the shorter side decides: 160 by 120 gives 120.
        const symbolSize = Math.min(this.width, this.height);
        // The length is in UTF-8 bytes, not characters, because C receives bytes: "é" counts as 2.
        // A character count would cut such a text short.
        const draw = () => code.callObjectFunction('lv_qrcode_update', code.stringLiteral(this.text), new TextEncoder().encode(this.text).length);
        // In version 8 the size and both colours are arguments of the create function, so the
        // object is created inside the colour callback. The update callback is empty, as no colour
        // setter exists there.
        if (!code.isV9)
            code.buildColor2(
                ...[this, this.darkColor, this.lightColor, () => 0] as const,
                (dark, light) => code.createObject('lv_qrcode_create', symbolSize, code.color(dark), code.color(light)),
                () => {}
            );
        else {
            // Version 9 creates a bare object and sets the size and each colour with calls of
            // their own.
            code.createObject('lv_qrcode_create');
            code.callObjectFunction('lv_qrcode_set_size', symbolSize);
            for (const [name, color] of [
                ['dark', this.darkColor],
                ['light', this.lightColor]
            ] as const) {
                const apply = (value: Value) => code.callObjectFunction(`lv_qrcode_set_${name}_color`, code.color(value));
                // At creation the colour is only set, as the draw at the end covers both. A later
                // change must draw again, because the symbol keeps its old look until
                // lv_qrcode_update runs.
                code.buildColor(this, color, () => 0, apply, value => {
                    apply(value);
                    draw();
                });
            }
        }
        draw();
    }

    static override classInfo: ClassInfo<LVGLQRCodeWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: BASIC,
        icon: 'material:qr_code_2',
        properties: [
            { name: 'text', type: PropertyType.String, propertyGridGroup: 'specific' },
            { name: 'darkColor', type: PropertyType.ThemedColor, propertyGridGroup: 'specific' },
            { name: 'lightColor', type: PropertyType.ThemedColor, propertyGridGroup: 'specific' }
        ],
        defaultValue: { ...size(160, 160), text: 'https://example.com', darkColor: '#20429F', lightColor: '#E2F5FE' },
        lvgl: {
            parts: ['MAIN'],
            defaultFlags:
                'CLICK_FOCUSABLE|SCROLLABLE|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|SCROLL_CHAIN|SCROLL_WITH_ARROW|SNAPPABLE|PRESS_LOCK|GESTURE_BUBBLE|ADV_HITTEST'
        }
    });
}
registerClass('LVGLQRCodeWidget', LVGLQRCodeWidget);

/**
 * What a simple widget has to supply. `parts` defaults to MAIN alone, and `isOld` adds the
 * settings in oldScrolling.
 */
interface Plain {
    name: string;
    icon: string;
    group: string;
    parts?: string[];
    isOld?: boolean;
    create(code: LVGLCode): void;
    /**
     * Extra class info that wins over the generated entries. It replaces a whole key without
     * merging, so an `lvgl` given here must repeat its parts and flags.
     */
    more?: object;
}

/** Widgets without properties of their own: LVGL makes the object, and users fill it from their code. */
function registerPlainWidget({ name, icon, group, parts = ['MAIN'], isOld = false, create, more }: Plain): void {
    // 'List' gives LVGLListWidget, which serves both as class name and as registry key. Changing a
    // `name` therefore changes the type under which the widget is registered.
    const className = `LVGL${name}Widget`;
    // The class gets its name from the key.
    const classes = {
        [className]: class extends LVGLWidget {
            override toLVGLCode(code: LVGLCode): void {
                create(code);
            }

            /**
             * `more` is spread last so that it can override any entry above it. When isOld is
             * false, spreading false adds nothing.
             */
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

// The default style sets align to DEFAULT, so that left and top place the box from the parent's
// usual corner. Because `more` replaces defaultValue, the size is repeated there.
registerPlainWidget({
    ...{ name: 'MessageBox', icon: 'chat_bubble', group: BASIC },
    // Version 8 wants title, text, buttons and close button at creation: 0 stands for no list of
    // buttons, and true adds the close button. In version 9 the function takes only the parent.
    create: code => {
        if (code.isV9) return code.createObject('lv_msgbox_create');
        const empty = code.stringLiteral('');
        code.createObject('lv_msgbox_create', empty, empty, 0, code.constant('true'));
    },
    more: { defaultValue: { ...size(180, 100), localStyles: { definition: { MAIN: { DEFAULT: { align: 'DEFAULT' } } } } } }
});
registerPlainWidget({ name: 'Chart', icon: 'show_chart', group: VISUALISER, parts: ['MAIN', 'ITEMS', 'INDICATOR'], isOld: true, create: code => code.createObject('lv_chart_create') });
registerPlainWidget({
    ...{ name: 'Lottie', icon: 'animation', group: VISUALISER },
    // The real Lottie object is made only in a build for version 9; in other cases a plain object
    // takes up its space.
    create: code => code.createObject(code.lvglBuild && code.isV9 ? 'lv_lottie_create' : 'lv_obj_create'),
    more: { enabledInComponentPalette: isOfferedInLvgl('9.') }
});
registerPlainWidget({ name: 'List', icon: 'list', group: BASIC, parts: ['MAIN', 'SCROLLBAR'], create: code => code.createObject('lv_list_create') });
// Brings its own defaults without clickableFlag, and image flags in place of the standard ones.
registerPlainWidget({
    ...{ name: 'Canvas', icon: 'brush', group: VISUALISER, create: (code: LVGLCode) => code.createObject('lv_canvas_create') },
    more: { defaultValue: { left: 0, top: 0, width: 180, height: 100 }, lvgl: { parts: ['MAIN'], defaultFlags: IMAGE_FLAGS } }
});
registerPlainWidget({ name: 'Table', icon: 'table_chart', group: BASIC, parts: ['MAIN', 'ITEMS', 'SCROLLBAR'], create: code => code.createObject('lv_table_create') });
registerPlainWidget({ name: 'Menu', icon: 'menu', group: BASIC, create: code => code.createObject('lv_menu_create') });
// Adds SCROLL_ONE, which limits a swipe to one tile. Only the first match is replaced, so
// SCROLL_WITH_ARROW becomes SCROLL_ONE|SCROLL_WITH_ARROW and the other flags keep their order.
registerPlainWidget({
    ...{ name: 'TileView', icon: 'view_carousel', group: BASIC, create: (code: LVGLCode) => code.createObject('lv_tileview_create') },
    more: { lvgl: { parts: ['MAIN'], defaultFlags: STANDARD_FLAGS.replace('SCROLL_WITH', 'SCROLL_ONE|SCROLL_WITH') } }
});
// Version 8 takes the height of the header, here 50 pixels, as an argument; version 9 has no such
// argument.
registerPlainWidget({ name: 'Window', icon: 'web_asset', group: BASIC, create: code => (code.isV9 ? code.createObject('lv_win_create') : code.createObject('lv_win_create', 50)) });
