/*
 * Builds one device program with a step that holds nearly all LVGL actions, clicks a button to run
 * it, and compares the LVGL calls with a fixed list. The properties of the actions are filled from
 * their definitions, mostly with running numbers, so each number in a call shows which property it
 * came from. The step wrong follows in the same flow and checks the error for a group that does
 * not exist. All of this is built once, while the module loads.
 */
import { afterAll, expect, test } from 'vitest';
import { setVariable } from '../../actions/common/testing/describe-flow.ts';
import { actionDefinitions, type LVGLActionPropertyDefinition } from '../../lvgl-widgets/common/actions/lvgl-action-type.ts';
import { describeProject } from './testing/compare-with-device.ts';
import { DeviceProgram } from './testing/device-program.ts';
import { describeScreen } from './testing/run-lvgl.ts';

/**
 * The order counts: objects are numbered as they are made, which gives Arc #5, Bar #6 and so on to
 * Tabview #14, and then #15 for the screen Other.
 */
const KINDS = ['Arc', 'Bar', 'Slider', 'Label', 'Dropdown', 'Roller', 'Image', 'Keyboard', 'Textarea', 'Tabview'];
/**
 * Here number is the global variable of the flow, which starts at 0, so the condition is true and
 * the text is "text 0". Some names are spelled differently from what they refer to: "OTHER" is the
 * page Other, "_Some" the group some and "but-ton" the widget button.
 */
const VALUES: Record<string, string> = { boolean: 'number >= 0', string: '"text " + number', screen: '"OTHER"', style: '"plain"', group: '"_Some"', widget: '"but-ton"', 'style-property': '29', 'style-value': '100' };

/** Objects have the names of their kinds, and each number comes once. */
function valueOf({ type }: LVGLActionPropertyDefinition, number: number): string {
    return VALUES[type] ?? (type.startsWith('widget:') ? JSON.stringify(type.slice('widget:'.length)) : type === 'image' ? '"none"' : String(number));
}

/** Animations differ only in what they move. */
const isOwnKind = ({ name }: { name: string }) => !name.startsWith('anim') || name === 'animOpacity';

const EXPECTED = `
lv_screen_load_anim(#15, 2, 3, 4, 0)
lv_anim_delete(#2, 0)
lv_obj_set_pos(#2, 0, 0)
lv_obj_remove_local_style_prop(#2, 95, 0)
lv_anim_delete(#15, 0)
lv_obj_set_pos(#15, 0, 0)
lv_obj_remove_local_style_prop(#15, 95, 0)
lv_screen_load_anim(#2, 6, 7, 8, 0)
lv_obj_set_x(#3, 10)
lv_obj_set_y(#3, 12)
lv_obj_set_width(#3, 14)
lv_obj_set_height(#3, 16)
lv_obj_set_style_opa(#3, 18, 0)
lv_obj_add_flag(#3, 1)
lv_obj_add_flag(#3, 26)
lv_obj_remove_flag(#3, 28)
lv_obj_add_state(#3, 1)
lv_obj_add_state(#3, 128)
lv_obj_add_state(#3, 34)
lv_obj_remove_state(#3, 36)
lv_obj_set_local_style_prop(#3, 29, {}, 0)
lv_arc_set_value(#5, 41)
lv_bar_set_value(#6, 43, 1)
lv_slider_set_value(#7, 46, 1)
lv_label_set_text(#8, "text 0")
lv_dropdown_set_selected(#9, 51)
lv_roller_set_selected(#10, 53, 1)
lv_image_set_src(#11, 0)
lv_image_set_rotation(#11, 58)
lv_image_set_scale(#11, 60)
lv_keyboard_set_textarea(#12, #13)
lv_tabview_set_active(#14, 64, 1)
lv_group_focus_obj(#3)
lv_group_focus_next(#1)
lv_group_focus_prev(#1)
lv_group_focus_freeze(#1, 1)
lv_group_set_wrap(#1, 1)
lv_group_set_editing(#1, 1)
lv_anim_init(…)
lv_anim_set_var(…, #3)
lv_anim_set_exec_cb(…, …)
lv_anim_set_values(…, 96, 97)
lv_anim_set_delay(…, 80)
lv_anim_set_duration(…, 81)
lv_anim_set_early_apply(…, 1)
lv_anim_set_path_cb(…, …)
lv_anim_start(…)
`;

/**
 * Counts the properties that get a value, also those whose value does not use the number. That
 * explains the gaps: x is 10 and y is 12, because 11 went to the widget in between. A new property
 * in the middle moves the numbers after it in EXPECTED.
 */
let number = 0;
/**
 * An assignable property takes a result, so it gets the name of a variable of fitting type. It
 * uses up no number and has no Type entry beside it.
 */
const actions = actionDefinitions.filter(isOwnKind).map(({ name, properties }) => ({
    action: name,
    ...Object.fromEntries(properties.flatMap(property => (property.isAssignable ? [[property.name, property.type === 'widget' ? 'object' : 'number']] : [[property.name, valueOf(property, ++number)], [`${property.name}Type`, 'expression']])))
}));
const button = { type: 'Button', eventHandlers: [{ eventName: 'CLICKED', handlerType: 'flow' }] };
const widgets = Object.fromEntries([['button', button], ...KINDS.map(type => [type.toLowerCase(), { type }])]);
/**
 * A group known only by an expression is looked up when the program runs, so its absence is an
 * error that the flow can catch.
 */
const wrong = { type: 'LVGL', catchError: true, actions: [{ action: 'groupFocusNext', group: '"nobody"', groupType: 'expression' }] };
const steps = { act: { type: 'LVGL', actions }, wrong, note: { ...setVariable('text = why'), customInputs: [{ name: 'why', type: 'string' }] } };
const program = await DeviceProgram.make(
    describeProject({
        userPages: [describeScreen('Main', widgets, steps, ['button.CLICKED -> act', 'act -> wrong', 'wrong.@error -> note.why']), describeScreen('Other', {})],
        globalVariables: [{ name: 'number', type: 'integer', defaultValue: '0' }, { name: 'text', type: 'string', defaultValue: '""' }, { name: 'object', type: 'widget', defaultValue: 'null' }],
        lvglGroups: { groups: [{ name: 'all' }, { name: 'some' }] },
        lvglStyles: { styles: [{ name: 'plain', forWidgetType: 'LVGLButtonWidget', childStyles: [], definition: { definition: {} } }], defaultStyles: {} }
    })
);
afterAll(() => program.remove());

test('devices call LVGL with what the properties of actions say', () => {
    // The first state is from before the click and is skipped.
    const [, { calls, variables }] = program.run(['click button']) as [unknown, { calls: string[]; variables: string[] }];
    expect(calls.filter(call => !call.startsWith('lv_group_remove')).join('\n')).toBe(EXPECTED.trim());
    // text is the second of the global variables, and note has put the message into it.
    expect(variables[1]).toBe('There is no group nobody');
});
