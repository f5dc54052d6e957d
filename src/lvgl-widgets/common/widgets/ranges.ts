/*
 * Defines the arc, bar and slider, which show numbers within a range, and writes their LVGL calls.
 * Each toLVGLCode makes the object first and, where a range applies, sets it before the values,
 * because LVGL limits a value to the range it has at that moment. A number can be a literal or an
 * expression, so the setters and getters are handed to bindInteger and bindRange together with the
 * property names. The class infos hold the editor's properties, the defaults and the checks, and
 * fill in what loaded data lacks.
 */
import { ARC_MODES, BAR_MODES, SLIDER_MODES } from '../../../lvgl/common/constants/enumerations.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { propertyMessage } from '../../../project/common/messages/property-messages.ts';
import { type ClassInfo, makeDerivedClassInfo } from '../../../project/common/model/class-info.ts';
import { registerClass } from '../../../project/common/model/class-registry.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { assignableIntegerProperty, bindInteger, bindRange, choiceProperty, integerProperty, previewProperty, switchProperty } from './bound-values.ts';
import { checkIntegers } from './check-lvgl-widget.ts';
import { oldBar, oldPlain } from './flag-lists.ts';
import { isVersion9 } from './flags.ts';
import { LVGLWidget } from './lvgl-widget.ts';

/**
 * A string can hold the text of an expression, so code asks isExpression before it treats a bound
 * as a plain number.
 */
type Bound = number | string;
/** What older files lack is as LVGL has it. */
const addLvglValues = (json: Record<string, unknown>, values: { [name: string]: number }) => {
    // Only null and undefined are replaced, so a stored 0 stays: { min: 5 } with the values { min:
    // 0, max: 100 } becomes { min: 5, max: 100 }.
    for (const [name, value] of Object.entries(values)) json[name] ??= value;
};
/**
 * Builds the fields that mark properties as literals: 'min' gives { minType: 'literal' }.
 */
const literals = (...names: string[]) => Object.fromEntries(names.map(name => [`${name}Type`, 'literal']));

/** Calls a setter that can take some time to reach the value. Where widgets are edited they are at rest. */
const moveTo = (code: LVGLCode, { enableAnimation }: LVGLBarWidget | LVGLSliderWidget, setter: string) => (value: Value) =>
    code.callObjectFunction(setter, value, code.constant(enableAnimation && !code.pageRuntime?.isEditor ? 'LV_ANIM_ON' : 'LV_ANIM_OFF'));

/** Version 8 divides by the length of the range. */
function checkRange(widget: LVGLBarWidget | LVGLSliderWidget, messages: Message[]): void {
    // With an expression at either end the length of the range isn't known here, so nothing is
    // reported. Number makes '5' and 5 equal, whichever way a bound is stored.
    const isEmpty = !isExpression(widget, 'min') && !isExpression(widget, 'max') && Number(widget.min) === Number(widget.max);
    if (isEmpty && !isVersion9(getProject(widget))) messages.push(propertyMessage(widget, 'max', 'Max must differ from Min, or LVGL 8 stops the program'));
}

/** Where LVGL's own arcs begin and end. */
const ANGLES = { bgStartAngle: 135, bgEndAngle: 45, rotation: 0, startAngle: 135, endAngle: 45 };

/** A ring with a knob; or one whose two ends are given as angles. */
export class LVGLArcWidget extends LVGLWidget {
    declare rangeMin: Bound;
    /**
     * Together with rangeMin and value this counts only while useAngle is off.
     */
    declare rangeMax: Bound;
    declare value: Bound;
    declare previewValue?: string;
    declare mode: keyof typeof ARC_MODES;
    /**
     * In degrees, clockwise from the right-hand side. The default of 135 to 45 passes over the top
     * and covers 45 - 135 + 360 = 270 degrees.
     */
    declare bgStartAngle: Bound;
    declare previewBgStartAngle?: string;
    declare bgEndAngle: Bound;
    declare previewBgEndAngle?: string;
    declare rotation: Bound;
    declare previewRotation?: string;
    /**
     * Chooses what sets the indicator: its two angles, or a value within the range. It also
     * decides which of these properties the grid hides.
     */
    declare useAngle: boolean;
    declare startAngle: Bound;
    declare previewStartAngle?: string;
    declare endAngle: Bound;
    declare previewEndAngle?: string;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_arc_create');
        // Binds one number of the arc. `usual` is the value that LVGL starts with: a literal equal
        // to it needs no call. Without `usual` every literal is written, even 0.
        const bind = (property: string, label: string, setter: string, getter: string, usual?: number) => {
            const write = (value: Value) => code.callObjectFunction(setter, value);
            // Finds the preview property by name: 'bgStartAngle' gives 'previewBgStartAngle'. A
            // new property has to follow this pattern to get its preview.
            const preview = `preview${property[0]!.toUpperCase()}${property.slice(1)}`;
            // `isAssigned` goes with assignableIntegerProperty in the class info: of the arc's
            // numbers only `value` has both.
            bindInteger(code, this, 'Arc', { property, label, getter, write, preview, writeLiteral: value => value !== usual && write(value), isAssigned: property === 'value' });
        };
        // The two ways exclude each other, because LVGL works out the indicator's angles from
        // value and range. If both were written, the later call would overwrite what the earlier
        // one had set.
        if (this.useAngle) {
            bind('startAngle', 'Start angle', 'lv_arc_set_start_angle', 'lv_arc_get_angle_start');
            bind('endAngle', 'End angle', 'lv_arc_set_end_angle', 'lv_arc_get_angle_end');
        } else {
            const range = { getMin: 'lv_arc_get_min_value', getMax: 'lv_arc_get_max_value', set: 'lv_arc_set_range' };
            // Must stand before the value. In an arc from 0 to 200, a value of 150 written first
            // would be cut to 100, the upper end that LVGL starts with.
            bindRange(code, this, 'Arc', { min: ['rangeMin', 'Range min'], max: ['rangeMax', 'Range max'], ...range });
            bind('value', 'Value', 'lv_arc_set_value', 'lv_arc_get_value');
            if (this.mode !== 'NORMAL') code.callObjectFunction('lv_arc_set_mode', code.constant(`LV_ARC_MODE_${this.mode}`));
        }
        // 135, 45 and 0 are the same numbers as in ANGLES, so an arc with untouched background and
        // rotation gets no calls for them.
        bind('bgStartAngle', 'Bg start angle', 'lv_arc_set_bg_start_angle', 'lv_arc_get_bg_angle_start', 135);
        bind('bgEndAngle', 'Bg end angle', 'lv_arc_set_bg_end_angle', 'lv_arc_get_bg_angle_end', 45);
        // LVGL 8 has no getter for the rotation, so a helper of another name takes its place
        // there.
        bind('rotation', 'Rotation', 'lv_arc_set_rotation', code.isV9 ? 'lv_arc_get_rotation' : 'lvglArcGetRotation', 0);
    }

    static override classInfo: ClassInfo<LVGLArcWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Basic',
        icon: 'material:data_usage',
        properties: [
            ...integerProperty('rangeMin', { hideInPropertyGrid: ({ useAngle }) => useAngle }),
            ...integerProperty('rangeMax', { hideInPropertyGrid: ({ useAngle }) => useAngle }),
            ...assignableIntegerProperty('value', { hideInPropertyGrid: ({ useAngle }) => useAngle }),
            { ...previewProperty('previewValue', 'value'), hideInPropertyGrid: ({ useAngle }) => useAngle },
            { ...choiceProperty('mode', Object.keys(ARC_MODES)), hideInPropertyGrid: ({ useAngle }) => useAngle },
            ...integerProperty('bgStartAngle'),
            previewProperty('previewBgStartAngle', 'bgStartAngle'),
            ...integerProperty('bgEndAngle'),
            previewProperty('previewBgEndAngle', 'bgEndAngle'),
            ...integerProperty('rotation'),
            previewProperty('previewRotation', 'rotation'),
            {
                ...switchProperty('useAngle', 'Use start/end angle'),
                formText: ({ useAngle }) =>
                    useAngle
                        ? 'Make the arc non-adjustable: set the opacity (in Miscellaneous style section) of the knob to 0 and make the arc non-clickable (uncheck "Clickable" flag).'
                        : undefined
            },
            ...integerProperty('startAngle', { hideInPropertyGrid: ({ useAngle }) => !useAngle }),
            { ...previewProperty('previewStartAngle', 'startAngle'), hideInPropertyGrid: ({ useAngle }) => !useAngle },
            ...integerProperty('endAngle', { hideInPropertyGrid: ({ useAngle }) => !useAngle }),
            { ...previewProperty('previewEndAngle', 'endAngle'), hideInPropertyGrid: ({ useAngle }) => !useAngle }
        ],
        defaultValue: {
            ...{ left: 0, top: 0, width: 150, height: 150, clickableFlag: true },
            ...{ rangeMin: 0, rangeMax: 100, value: 25, previewValue: '25', mode: 'NORMAL', useAngle: false },
            ...ANGLES,
            ...{ previewBgStartAngle: '135', previewBgEndAngle: '45', previewRotation: '0', previewStartAngle: '135', previewEndAngle: '45' },
            ...literals('rangeMin', 'rangeMax', 'value', 'bgStartAngle', 'bgEndAngle', 'rotation', 'startAngle', 'endAngle')
        },
        lvgl: {
            parts: ['MAIN', 'INDICATOR', 'KNOB'],
            defaultFlags: 'CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_WITH_ARROW|SNAPPABLE',
            ...oldPlain
        },
        // Fills gaps with what LVGL itself would use, not with the defaults of a new widget: a
        // missing value becomes 0, though a new arc starts at 25. Taking 25 here would change how
        // stored projects look.
        beforeLoadHook: (_arc, json) => {
            addLvglValues(json, { rangeMin: 0, rangeMax: 100, value: 0, ...ANGLES });
            json.useAngle ??= false;
        },
        // All eight numbers are checked, whichever way useAngle stands, so hidden ones can give
        // messages too.
        check: (arc, messages) =>
            checkIntegers(
                arc,
                {
                    ...{ rangeMin: 'Range min', rangeMax: 'Range max', value: 'Value', bgStartAngle: 'Bg start angle', bgEndAngle: 'Bg end angle' },
                    ...{ rotation: 'Rotation', startAngle: 'Start angle', endAngle: 'End angle' }
                },
                messages
            )
    });
}
registerClass('LVGLArcWidget', LVGLArcWidget);

/** Shows a value, or the range between two. */
export class LVGLBarWidget extends LVGLWidget {
    declare min: Bound;
    declare max: Bound;
    declare mode: keyof typeof BAR_MODES;
    declare value: Bound;
    declare previewValue?: string;
    /**
     * The lower end of the bar. It takes effect only in RANGE mode; in other modes the editor
     * disables it and no code is written for it.
     */
    declare valueStart: Bound;
    declare previewValueStart?: string;
    /**
     * Turns the setters' last argument into LV_ANIM_ON, except in the editor.
     */
    declare enableAnimation: boolean;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_bar_create');
        const range = { getMin: 'lv_bar_get_min_value', getMax: 'lv_bar_get_max_value', set: 'lv_bar_set_range' };
        // The range comes before both values, which LVGL would otherwise limit to its own range
        // from 0 to 100.
        bindRange(code, this, 'Bar', { min: ['min', 'Min'], max: ['max', 'Max'], ...range });
        // NORMAL is the mode LVGL starts with, so it needs no call.
        if (this.mode !== 'NORMAL') code.callObjectFunction('lv_bar_set_mode', code.constant(`LV_BAR_MODE_${this.mode}`));
        const write = moveTo(code, this, 'lv_bar_set_value');
        bindInteger(code, this, 'Bar', {
            ...{ property: 'value', label: 'Value', getter: 'lv_bar_get_value', preview: 'previewValue', write },
            // A new bar already stands at 0, so only other literals are written.
            writeLiteral: literal => literal !== 0 && write(literal)
        });
        // The start has a meaning only in RANGE mode. It comes after the value because LVGL
        // doesn't let the start lie beyond the current value.
        if (this.mode !== 'RANGE') return;
        const writeStart = moveTo(code, this, 'lv_bar_set_start_value');
        bindInteger(code, this, 'Bar', {
            ...{ property: 'valueStart', label: 'Value start', getter: 'lv_bar_get_start_value', preview: 'previewValueStart', write: writeStart },
            // The start can't lie beyond a value that isn't known yet.
            writeLiteral: literal => {
                // Lifts the value to the start first. With a start of 30 and an expression as
                // value, the bar still stands at 0 and LVGL would cut the start to 0. Writing 30
                // as the value lets the start become 30, and the expression moves the value later.
                if (isExpression(this, 'value')) write(literal);
                writeStart(literal);
            }
        });
    }

    static override classInfo: ClassInfo<LVGLBarWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Visualiser',
        icon: 'material:horizontal_rule',
        properties: [
            ...integerProperty('min'),
            ...integerProperty('max'),
            choiceProperty('mode', Object.keys(BAR_MODES)),
            ...integerProperty('value'),
            previewProperty('previewValue', 'value'),
            ...integerProperty('valueStart', { disabled: ({ mode }) => mode !== 'RANGE' }),
            { ...previewProperty('previewValueStart', 'valueStart'), disabled: bar => bar.mode !== 'RANGE' || !isExpression(bar, 'valueStart') },
            switchProperty('enableAnimation')
        ],
        defaultValue: {
            ...{ left: 0, top: 0, width: 150, height: 10, clickableFlag: true },
            ...{ min: 0, max: 100, mode: 'NORMAL', value: 25, previewValue: '25', valueStart: 0, previewValueStart: '0', enableAnimation: false },
            ...literals('min', 'max', 'value', 'valueStart')
        },
        lvgl: {
            parts: ['MAIN', 'INDICATOR'],
            defaultFlags:
                'CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLL_CHAIN_HOR|SCROLL_CHAIN_VER|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_WITH_ARROW|SNAPPABLE',
            ...oldBar
        },
        // Only the range is filled in, with the limits that a new LVGL bar has.
        beforeLoadHook: (_bar, json) => addLvglValues(json, { min: 0, max: 100 }),
        // checkIntegers looks at each bound by itself, then checkRange compares the two.
        check: (bar, messages) => {
            checkIntegers(bar, { min: 'Min', max: 'Max' }, messages);
            checkRange(bar, messages);
        }
    });
}
registerClass('LVGLBarWidget', LVGLBarWidget);

/**
 * Works like the bar, but the user can drag its knobs. Therefore both values are assignable
 * properties and are bound with isAssigned, which the bar's values are not. In RANGE mode
 * `valueLeft` is the lower end and `value` the upper one.
 */
export class LVGLSliderWidget extends LVGLWidget {
    declare min: Bound;
    declare max: Bound;
    declare mode: keyof typeof SLIDER_MODES;
    /**
     * Used only in RANGE mode; otherwise it is disabled in the grid and left out of the code.
     */
    declare valueLeft: Bound;
    declare previewValueLeft?: string;
    declare value: Bound;
    declare previewValue?: string;
    declare enableAnimation: boolean;

    override toLVGLCode(code: LVGLCode): void {
        code.createObject('lv_slider_create');
        const range = { getMin: 'lv_slider_get_min_value', getMax: 'lv_slider_get_max_value', set: 'lv_slider_set_range' };
        // Comes before the values for the same reason as in the bar: a value of 150 would be cut
        // to 100 if the range up to 200 came later.
        bindRange(code, this, 'Slider', { min: ['min', 'Min'], max: ['max', 'Max'], ...range, isGuarded: true });
        if (this.mode !== 'NORMAL') code.callObjectFunction('lv_slider_set_mode', code.constant(`LV_SLIDER_MODE_${this.mode}`));
        const write = moveTo(code, this, 'lv_slider_set_value');
        bindInteger(code, this, 'Slider', {
            ...{ property: 'value', label: 'Value', getter: 'lv_slider_get_value', preview: 'previewValue', write, isAssigned: true },
            // A new slider stands at 0, so a literal 0 needs no call.
            writeLiteral: literal => literal !== 0 && write(literal)
        });
        // Outside RANGE mode there is only one knob, and the left value is not written.
        if (this.mode !== 'RANGE') return;
        const writeLeft = moveTo(code, this, 'lv_slider_set_start_value');
        bindInteger(code, this, 'Slider', {
            ...{ property: 'valueLeft', label: 'Value left', getter: 'lv_slider_get_left_value', preview: 'previewValueLeft', write: writeLeft, isAssigned: true },
            writeLiteral: literal => {
                // As in the bar, an upper value not yet known is first set to the left one. With
                // 20 as `valueLeft`, both become 20, where LVGL would otherwise hold the left end
                // at 0.
                if (isExpression(this, 'value')) write(literal);
                writeLeft(literal);
            }
        });
    }

    static override classInfo: ClassInfo<LVGLSliderWidget> = makeDerivedClassInfo(LVGLWidget.classInfo, {
        componentPaletteGroupName: '!1Input',
        icon: 'material:linear_scale',
        properties: [
            ...integerProperty('min'),
            ...integerProperty('max'),
            choiceProperty('mode', Object.keys(SLIDER_MODES)),
            ...assignableIntegerProperty('valueLeft', { disabled: ({ mode }) => mode !== 'RANGE' }),
            previewProperty('previewValueLeft', 'valueLeft'),
            ...assignableIntegerProperty('value'),
            previewProperty('previewValue', 'value'),
            switchProperty('enableAnimation')
        ],
        defaultValue: {
            ...{ left: 0, top: 0, width: 150, height: 10, clickableFlag: true },
            ...{ min: 0, max: 100, mode: 'NORMAL', valueLeft: 0, previewValueLeft: '0', value: 25, previewValue: '25', enableAnimation: false },
            ...literals('min', 'max', 'valueLeft', 'value')
        },
        // A function, because the default flags depend on the project's version: for version 9 the
        // list also has SCROLL_CHAIN_VER and SCROLL_ON_FOCUS.
        lvgl: (slider, project: Project) => ({
            parts: ['MAIN', 'INDICATOR', 'KNOB'],
            defaultFlags: isVersion9(project)
                ? 'CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLL_CHAIN_VER|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_ON_FOCUS|SCROLL_WITH_ARROW|SNAPPABLE'
                : 'CLICKABLE|CLICK_FOCUSABLE|GESTURE_BUBBLE|PRESS_LOCK|SCROLL_ELASTIC|SCROLL_MOMENTUM|SCROLL_WITH_ARROW|SNAPPABLE',
            ...oldPlain
        }),
        beforeLoadHook: (_slider, json) => addLvglValues(json, { min: 0, max: 100 }),
        check: checkRange
    });
}
registerClass('LVGLSliderWidget', LVGLSliderWidget);
