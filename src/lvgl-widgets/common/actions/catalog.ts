/*
 * Fills the list of LVGL actions as a side effect of the import, so code that reads the
 * definitions needs this module loaded first. Small builders make the property entries, and
 * wrappers such as `set`, `setAnimated`, `turn` and `animate` put them together for actions of the
 * same shape. They end in `register`, which hands one definition to `registerAction`. The
 * enumerations are imported because types such as `enum:LV_ANIM_PATH` refer to them by name.
 */
import './enumerations.ts';
import { type LVGLActionDefinition, type LVGLActionPropertyDefinition, registerAction } from './lvgl-action-type.ts';
import type { ActionPropertyType } from './action-properties.ts';

/* All that flows can do with LVGL's objects. A number once given stays: built projects hold it. */

const property = (name: string, type: ActionPropertyType, helpText: string): LVGLActionPropertyDefinition => ({ name, type, helpText });
/**
 * Marks a property that takes a value instead of giving one: it names the variable to store into.
 * The build writes it as an assignable expression, and the checks never treat it as a plain value.
 */
const result = (name: string, type: ActionPropertyType, helpText: string): LVGLActionPropertyDefinition => ({ name, type, helpText, isAssignable: true });
/**
 * The property is called `object` in whichever action uses it, so that summaries can pick it out
 * by that name. `widget` alone asks for no special type, `widget:Arc` asks for an arc; `undefined`
 * as help text keeps the default.
 */
const object = (helpText = 'The object to change', type: ActionPropertyType = 'widget') => property('object', type, helpText);

type More = Pick<LVGLActionDefinition, 'summarize' | 'turnsImages'>;

/**
 * The id is what the build writes for the action, so two actions must not share one. The numbers
 * have gaps and don't follow the order of the calls.
 */
function register(
    id: number,
    name: string,
    group: string,
    helpText: string,
    properties: LVGLActionPropertyDefinition[],
    defaults: { [name: string]: unknown } = {},
    more: More = {}
): void {
    registerAction({ id, name, group, helpText, properties, defaults, ...more });
}

/**
 * Shared by both screen actions: `changeScreen` puts the screen before these three and `useStack`
 * after them, `changeToPreviousScreen` takes them as they are.
 */
const loading = [
    property('fadeMode', 'enum:LV_SCR_LOAD_ANIM', 'How the new screen comes'),
    property('speed', 'integer', 'How long that takes, in milliseconds'),
    property('delay', 'integer', 'How long to wait before it begins, in milliseconds')
];
const loadingDefaults = { fadeMode: 'FADE_IN', speed: 200, delay: 0 };
const useStack = property('useStack', 'boolean', 'Let "Change to Previous Screen" come back to the screen that is shown now');
// The order of this array is the order in which the build writes the expressions: screen, fade
// mode, speed, delay, stack. Moving one changes what a built project holds.
register(1, 'changeScreen', 'Screen', 'Show another screen', [property('screen', 'screen', 'The screen to show'), ...loading, useStack], { ...loadingDefaults, useStack: true });
register(2, 'changeToPreviousScreen', 'Screen', 'Show the screen that was shown before', loading, loadingDefaults);

/** An action that sets one thing about an object. */
const set = (id: number, name: string, group: string, helpText: string, field: string, type: ActionPropertyType, value?: unknown, objectType?: ActionPropertyType, more?: More) =>
    register(id, name, group, helpText, [object(undefined, objectType), property(field, type, 'The new value')], value === undefined ? {} : { [field]: value }, more);
/**
 * `kind` serves as the group, as the widget type and, in lower case, in the help text. `Bar` with
 * the field `value` gives the group `Bar`, the type `widget:Bar` and the text "Set the value of
 * the bar"; the defaults are 0 and no animation.
 */
function setAnimated(id: number, name: string, kind: string, field: string): void {
    const properties = [object(undefined, `widget:${kind}`), property(field, 'integer', 'The new value'), property('animated', 'boolean', 'Move to the new value')];
    register(id, name, kind, `Set the ${field} of the ${kind.toLowerCase()}`, properties, { [field]: 0, animated: false });
}

set(3, 'objSetX', 'Object', 'Set the x coordinate of the object', 'x', 'integer', 0);
set(4, 'objSetY', 'Object', 'Set the y coordinate of the object', 'y', 'integer', 0);
set(5, 'objSetWidth', 'Object', 'Set the width of the object', 'width', 'integer', 0);
set(6, 'objSetHeight', 'Object', 'Set the height of the object', 'height', 'integer', 0);
set(7, 'objSetStyleOpa', 'Object', 'Set the opacity of the object', 'opacity', 'integer', 255);
// Without a value `set` leaves the defaults empty, so a new action has no style, and the check
// reports "not set" until one is chosen.
set(8, 'objAddStyle', 'Object', 'Add a style to the object', 'style', 'style');
set(9, 'objRemoveStyle', 'Object', 'Remove a style from the object', 'style', 'style');
set(10, 'objSetFlagHidden', 'Object', 'Hide or show the object', 'hidden', 'boolean', true);
set(11, 'objAddFlag', 'Object', 'Give the object a flag', 'flag', 'enum:LV_OBJ_FLAG', 'HIDDEN');
set(12, 'objClearFlag', 'Object', 'Take a flag from the object', 'flag', 'enum:LV_OBJ_FLAG', 'HIDDEN');
set(13, 'objSetStateChecked', 'Object', 'Check or uncheck the object', 'checked', 'boolean', true);
set(14, 'objSetStateDisabled', 'Object', 'Disable or enable the object', 'disabled', 'boolean', true);
set(15, 'objAddState', 'Object', 'Give the object a state', 'state', 'enum:LV_STATE', 'CHECKED');
set(16, 'objClearState', 'Object', 'Take a state from the object', 'state', 'enum:LV_STATE', 'CHECKED');
// `followChange` asks for this action and for `property` and `value` by name, so they can't be
// renamed here alone. The two belong together: what the value may be depends on the style property
// chosen.
register(27, 'objStyleSetProperty', 'Object', 'Set a style property of the object', [
    object(),
    property('property', 'style-property', 'The style property to set'),
    property('value', 'style-value', 'The new value')
]);
set(17, 'arcSetValue', 'Arc', 'Set the value of the arc', 'value', 'integer', 0, 'widget:Arc');
setAnimated(18, 'barSetValue', 'Bar', 'value');
setAnimated(20, 'sliderSetValue', 'Slider', 'value');
set(19, 'labelSetText', 'Label', 'Set the text of the label', 'text', 'string', '', 'widget:Label');
set(21, 'dropdownSetSelected', 'Dropdown', 'Select an option of the drop-down', 'selected', 'integer', 0, 'widget:Dropdown');
setAnimated(22, 'rollerSetSelected', 'Roller', 'selected');
// `undefined` holds the place of the default so that the widget type can follow it; the action
// starts without a bitmap.
set(23, 'imageSetSrc', 'Image', 'Show another bitmap', 'src', 'image', undefined, 'widget:Image');
// `turnsImages` makes `checkAction` call `checkTurnedImage` as well.
set(24, 'imageSetAngle', 'Image', 'Rotate the image', 'angle', 'integer', 0, 'widget:Image', { turnsImages: true });
set(25, 'imageSetZoom', 'Image', 'Scale the image; 256 is its own size', 'zoom', 'integer', 256, 'widget:Image', { turnsImages: true });
register(26, 'keyboardSetTextarea', 'Keyboard', 'Let the keyboard type into a text area', [
    object('The keyboard', 'widget:Keyboard'),
    property('textarea', 'widget:Textarea', 'The text area to type into')
]);

const activeTab = [
    object('The tabview to set the active tab', 'widget:Tabview'),
    property('tab', 'integer', 'The index of the tab to activate (0-based)'),
    property('animated', 'boolean', 'Use animation when switching tabs')
];
// `tab` has no default and must be filled in, while `animated` starts as true. Values reach
// `summarize` as text, which gives for example "tabview1 2 Animated=ON".
register(60, 'tabviewSetActiveTab', 'Tabview', 'Set the active tab of the tabview', activeTab, { animated: true }, { summarize: ({ object, tab, animated }) => `${object} ${tab} Animated=${animated}` });
const askedTab = [object('The tabview to get the active tab', 'widget:Tabview'), result('result', 'integer', 'The variable to store the active tab index')];
register(61, 'tabviewGetActiveTab', 'Tabview', 'Get the active tab index of the tabview', askedTab, {}, { summarize: ({ object, result }) => `${object} → ${result}` });

const group = (helpText: string) => property('group', 'group', helpText);
register(33, 'groupFocusObj', 'Group', 'Focus the object', [object('The object to focus')], {}, { summarize: ({ object }) => object! });
register(34, 'groupFocusNext', 'Group', 'Focus the next object in the group', [group('The group to focus the next object')], {}, { summarize: ({ group }) => group! });
register(35, 'groupFocusPrev', 'Group', 'Focus the previous object in the group', [group('The group to focus the previous object')], {}, { summarize: ({ group }) => group! });
const focused = [group('The group to get the focused object'), result('result', 'widget', 'The variable to store the focused object')];
register(36, 'groupGetFocused', 'Group', 'Get the focused object in the group', focused, {}, { summarize: ({ group, result }) => `${group} → ${result}` });

/** An action that turns something about a group on or off. */
const turn = (id: number, name: string, helpText: string, groupText: string, enabledText: string, enabled: boolean) =>
    register(id, name, 'Group', helpText, [group(groupText), property('enabled', 'boolean', enabledText)], { enabled }, { summarize: values => `${values.group} ${values.enabled}` });
const FREEZE = 'Do not let to change the focus from the current object';
const WRAP = 'Set whether focus next/prev will allow wrapping from first->last or last->first object.';
turn(37, 'groupFocusFreeze', FREEZE, 'The group to freeze/unfreeze the focus', 'true: freeze, false: release freezing (normal mode)', true);
turn(38, 'groupSetWrap', WRAP, 'The group to set the wrap', 'true: wrap, false: no wrap', false);
turn(39, 'groupSetEditing', 'Manually set the current mode (edit or navigate).', 'The group to set the editing mode', 'true: edit mode, false: navigate mode', true);

/**
 * One list for the seven animations, ids 40 to 46: adding, removing or moving an entry changes
 * what the build writes for them all.
 */
const ANIM_PROPERTIES = [
    object('The object to animate'),
    property('start', 'integer', 'The start value of the animation'),
    property('end', 'integer', 'The end value of the animation'),
    property('delay', 'integer', 'Delay in milliseconds before the animation starts'),
    property('time', 'integer', 'Animation duration in milliseconds'),
    property('relative', 'boolean', 'Determines whether `Start` and `End` values are relative to the current value or are absolute values.'),
    property('instant', 'boolean', 'If checked apply the start value immediately, otherwise apply the start value after a delay when the animation really starts'),
    property('path', 'enum:LV_ANIM_PATH', 'The animation path')
];
/** "panel1 Start=0 End=100 Delay=0 Time=1000 RELATIVE LINEAR". */
const animLabel: More['summarize'] = ({ object, start, end, delay, time, relative, instant, path }) => {
    // Booleans come as text, with `ON` for true. A switch brings its own leading space and shows
    // just when it is on, so with both off a single space is left between the time and the path.
    const switches = `${relative === 'ON' ? ' RELATIVE' : ''}${instant === 'ON' ? ' INSTANT' : ''}`;
    return `${object} Start=${start} End=${end} Delay=${delay} Time=${time}${switches} ${path}`;
};
/**
 * A new animation starts without delay and goes evenly from 0 to 100 in one second, counted from
 * the current value because `relative` is on.
 */
const ANIM_DEFAULTS = { start: 0, end: 100, delay: 0, time: 1000, relative: true, instant: false, path: 'LINEAR' };
/**
 * `more` is spread last: it adds to the shared label, and would replace it if it brought a
 * `summarize` of its own.
 */
const animate = (id: number, name: string, what: string, more?: More) =>
    register(id, name, 'Animation', `Animate the ${what}`, ANIM_PROPERTIES, ANIM_DEFAULTS, { summarize: animLabel, ...more });
animate(40, 'animX', 'x coordinate of the object');
animate(41, 'animY', 'y coordinate of the object');
animate(42, 'animWidth', 'width of the object');
animate(43, 'animHeight', 'height of the object');
animate(44, 'animOpacity', 'opacity of the object');
animate(45, 'animImageZoom', 'zoom of the image', { turnsImages: true });
animate(46, 'animImageAngle', 'angle of the image', { turnsImages: true });
