/*
 * Runs the LVGL actions of a flow component on the display. `prepareLvglActions` decodes the
 * component's list once into steps; the function that it answers goes through them in order at
 * each execution. For each step, `resolve` turns the evaluated inputs into a value and a number
 * each, and the entry of `runs` with the action's name does the work, often by handing the numbers
 * straight to an LVGL function. Objects are numbered within their flow or, when a variable holds
 * them, among all objects of the display.
 */
import { COMPONENT_TYPE_LVGL_USER_WIDGET } from '../../../flow/common/component-type-ids.ts';
import { toText, toWholeNumber } from '../../../flow/common/expression/dynamic-values.ts';
import type { Engine } from '../../../engine/common/run/engine.ts';
import type { Execute, FlowComponent } from '../../../engine/common/run/flow-component.ts';
import type { FlowState } from '../../../engine/common/run/flow-state.ts';
import { findActionDefinitionById } from '../../../lvgl-widgets/common/actions/lvgl-action-type.ts';
import { lvglPropertiesMap } from '../../../lvgl-widgets/common/styles/catalog.ts';
import { getLvglIdentifiers, toIdentifier } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import { getLvglStylePropCode } from '../../../lvgl/common/versions/lvgl-versions.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { LvglDisplay } from './lvgl-display.ts';

/** What an action gets: its values in the order of their properties, and where its result goes. */
interface Call {
    display: LvglDisplay;
    /**
     * Properties that take a result are left out here and among the numbers, so `values[i]` and
     * the number at i belong to the same input.
     */
    values: unknown[];
    /**
     * Does nothing when the action has no property for a result.
     */
    assign(value: unknown): void;
}
type Run = (call: Call, ...numbers: number[]) => void;

/**
 * The order matters: the position in this list is the property number that `_lvglAnimate` gets,
 * for example 0 for `animX` and 2 for `animWidth`.
 */
const ANIMATIONS = ['animX', 'animY', 'animWidth', 'animHeight', 'animOpacity', 'animImageZoom', 'animImageAngle'];

/** Calls a function of LVGL with the numbers that an action has. */
const call =
    (name: string): Run =>
    ({ display: { pages } }, ...numbers) =>
        void pages.call(name, ...numbers);
/**
 * Passes on only the object; the switch itself is used up here, with 0 as off.
 */
const choose =
    (whenOn: Run, whenOff: Run): Run =>
    (each, object, isOn) =>
        (isOn ? whenOn : whenOff)(each, object!);
/**
 * Adds fixed arguments after the object. `objSetFlagHidden` with object 5 and switch 1 thus goes
 * through `choose` and ends as `lv_obj_add_flag(5, 1)`.
 */
const withConstant =
    (run: Run, ...constants: number[]): Run =>
    (each, object) =>
        run(each, object!, ...constants);

const addFlag = call('lv_obj_add_flag');
const removeFlag = call('lv_obj_remove_flag');
const addState = call('lv_obj_add_state');
const removeState = call('lv_obj_remove_state');
const HIDDEN = 1;
/**
 * The constant is looked up at each run because it comes from the display's pages, which are known
 * only then.
 */
const stateOf =
    (name: 'LV_STATE_CHECKED' | 'LV_STATE_DISABLED'): Run =>
    (each, object, isOn) =>
        (isOn ? addState : removeState)(each, object!, each.display.pages.toLVGLCode.constant(name));

/**
 * The keys must be the names in the action definitions: `prepareLvglActions` finds the function by
 * that name and throws when there is none.
 */
const runs: { [name: string]: Run } = {
    // `resolve` has already turned the screen into an index from 0, so `values[0]` and `_screen`
    // are the same number. Only 0 switches the stack off; a missing `useStack` counts as on.
    changeScreen: ({ display, values }, _screen, kind, duration, delay, useStack) =>
        display.showPage(values[0] as number, { kind: kind!, duration: duration!, delay: delay! }, useStack !== 0),
    changeToPreviousScreen: ({ display }, kind, duration, delay) => display.showPreviousPage({ kind: kind!, duration: duration!, delay: delay! }),
    objSetX: call('lv_obj_set_x'),
    objSetY: call('lv_obj_set_y'),
    objSetWidth: call('lv_obj_set_width'),
    objSetHeight: call('lv_obj_set_height'),
    // The final 0 is LVGL's style selector: the main part in its default state.
    objSetStyleOpa: (each, object, opacity) => call('lv_obj_set_style_opa')(each, object!, opacity!, 0),
    objAddStyle: ({ display: { pages } }, object, style) => getLvglIdentifiers(pages.page).styles[style!]?.lvglAddStyleToObject(pages, object!),
    objRemoveStyle: ({ display: { pages } }, object, style) => getLvglIdentifiers(pages.page).styles[style!]?.lvglRemoveStyleFromObject(pages, object!),
    objSetFlagHidden: choose(withConstant(addFlag, HIDDEN), withConstant(removeFlag, HIDDEN)),
    objAddFlag: addFlag,
    objClearFlag: removeFlag,
    objSetStateChecked: stateOf('LV_STATE_CHECKED'),
    objSetStateDisabled: stateOf('LV_STATE_DISABLED'),
    objAddState: addState,
    objClearState: removeState,
    objStyleSetProperty: setStyleProperty,
    arcSetValue: call('lv_arc_set_value'),
    barSetValue: call('lv_bar_set_value'),
    sliderSetValue: call('lv_slider_set_value'),
    dropdownSetSelected: call('lv_dropdown_set_selected'),
    rollerSetSelected: call('lv_roller_set_selected'),
    labelSetText: call('lv_label_set_text'),
    imageSetSrc: call('lv_image_set_src'),
    imageSetAngle: call('lv_image_set_rotation'),
    imageSetZoom: call('lv_image_set_scale'),
    keyboardSetTextarea: call('lv_keyboard_set_textarea'),
    tabviewSetActiveTab: call('lv_tabview_set_active'),
    tabviewGetActiveTab: (each, tabview) => each.assign(each.display.pages.call('lv_tabview_get_tab_active', tabview!)),
    groupFocusObj: call('lv_group_focus_obj'),
    groupFocusNext: call('lv_group_focus_next'),
    groupFocusPrev: call('lv_group_focus_prev'),
    // LVGL answers a pointer, which is turned into a number that a variable can hold: index 3 is
    // assigned as -4, and null if the pointer belongs to no known object.
    groupGetFocused: ({ display: { module, pages }, assign }, group) => assign(holdObject(pages.findIndex(module._lv_group_get_focused!(group!)))),
    groupFocusFreeze: call('lv_group_focus_freeze'),
    groupSetWrap: call('lv_group_set_wrap'),
    groupSetEditing: call('lv_group_set_editing'),
    ...Object.fromEntries(
        ANIMATIONS.map((name, property): [string, Run] => [
            name,
            ({ display }, object, start, end, delay, time, relative, instant, path) =>
                display.module._lvglAnimate!(object!, property, start!, end!, delay!, time!, relative!, instant!, path!)
        ])
    )
};

function setStyleProperty({ display: { module, pages }, values }: Call, object: number, code: number): void {
    // Codes depend on the LVGL version of the page, so the catalogue is searched for the entry
    // whose code in that version is the given one.
    const info = [...lvglPropertiesMap.values()].find(each => getLvglStylePropCode(pages.page, each.lvglStyleProp.code) === code);
    // The raw value rather than its number, since fonts and bitmaps are given by name.
    const value = values[2];
    if (!info) throw new Error('There is no such style property');
    // The name is tested before the type, so a font is not looked up as a bitmap whatever its type
    // is. Colours get a full top byte: 0x336699 becomes 0xff336699.
    if (info.name === 'text_font') module._lvglObjSetLocalStylePropPtr!(object, code, pages.getFontPtrByName(toText(value)), 0);
    else if (info.type === PropertyType.ObjectReference) module._lvglObjSetLocalStylePropPtr!(object, code, pages.getBitmapPtrByName(toText(value)), 0);
    else if (info.type === PropertyType.ThemedColor) module._lvglObjSetLocalStylePropColor!(object, code, 0xff000000 + (toWholeNumber(value) & 0xffffff), 0);
    else module._lvglObjSetLocalStylePropNum!(object, code, toWholeNumber(value), 0);
}

/** Where the objects of a user widget begin among all: its flow counts them from there. */
function firstObjectOf({ caller, parent }: FlowState): number {
    // Ends the recursion: a flow that no user widget has started counts from 0. A widget that
    // begins at 3 within another that begins at 12 on the page gives 0 + 12 + 3 = 15.
    if (caller?.data.type !== COMPONENT_TYPE_LVGL_USER_WIDGET || !parent) return 0;
    return firstObjectOf(parent) + caller.data.specific.int32(4);
}

/**
 * What a variable holds for an object: its number among all, told from those that count within a flow. An object may be deleted while a
 * variable holds it.
 */
const holdObject = (index: number | undefined): number | null => (index === undefined ? null : -1 - index);

/** A number names an object of the flow, or is what a variable holds. */
function findObject({ pages }: LvglDisplay, state: FlowState, value: unknown): number {
    // Expressions give the name as the user wrote it, while the pages are searched by identifier.
    if (typeof value === 'string') return pages.findObjectByName(toIdentifier(value));
    const number = toWholeNumber(value);
    // Undoes `holdObject`: -4 is object 3 among all. A number from 0 up is relative, so 2 in a
    // user widget that begins at 12 is object 14. The shift by one keeps a held object 0, stored
    // as -1, apart from a relative 0.
    return pages.findObject(number < 0 ? -1 - number : firstObjectOf(state) + number);
}

/** What isn't there. A variable whose object is gone holds nothing any more. */
const missing = (kind: string, value: unknown) => new Error(`There is no ${kind} ${typeof value === 'number' && value < 0 ? null : toText(value)}`);

/** What an action works with in place of a value. Names come from expressions, numbers from what was chosen. */
function resolve(display: LvglDisplay, state: FlowState, type: string, value: unknown): { value: unknown; number: number; release?: number } {
    const { pages, module } = display;
    const found = (number: number) => ({ value: number, number });
    const isNothing = value === undefined || value === null;
    // Without a value the search is skipped and -1 stands in, which fails either check and so
    // throws. The default check is for pointers, where 0 means none; `isPlace` is for indexes,
    // where 0 is the first.
    const find = (kind: string, search: () => number, isThere = (number: number) => number > 0) => {
        const number = isNothing ? -1 : search();
        if (!isThere(number)) throw missing(kind, value);
        return found(number);
    };
    const isPlace = (number: number) => number >= 0;
    // Screens given as numbers count from 1: 1 becomes index 0, and 0 becomes -1, which is
    // reported as missing.
    if (type === 'screen') return find('screen', () => (typeof value === 'string' ? display.findPage(value) : toWholeNumber(value) - 1), isPlace);
    if (type.startsWith('widget')) return find('object', () => findObject(display, state, value));
    if (type === 'group') return find('group', () => pages.findGroup(typeof value === 'string' ? value : toWholeNumber(value)));
    if (type === 'style')
        return find('style', () => (typeof value === 'string' ? getLvglIdentifiers(pages.page).styles.findIndex(({ name }) => name === value) : toWholeNumber(value)), isPlace);
    if (type === 'image') return found(pages.getBitmapPtrByName(toText(value)));
    if (type === 'string') {
        // The text is copied into the module's own memory, where LVGL can read it. `release` tells
        // the caller to free that copy after the action.
        const address = module.stringToNewUTF8(isNothing ? '' : toText(value));
        return { value, number: address, release: address };
    }
    // Switches arrive as 1 or 0, which `choose` and `stateOf` rely on.
    return { value, number: typeof value === 'boolean' ? Number(value) : toWholeNumber(value) };
}

/** Reads the actions of a component once, and answers what they do when its turn comes. */
export function prepareLvglActions(engine: Engine, component: FlowComponent, getDisplay: () => LvglDisplay): Execute {
    const steps = component.data.specific.list(0).map(record => {
        const definition = findActionDefinitionById(record.uint32(0));
        const expressions = record.list(4);
        // Expressions are paired with properties by position, so inputs and targets are told apart
        // only after the pairing; filtering first would shift the indexes.
        const properties = (definition?.properties ?? []).map(({ type, isAssignable }, index) =>
            isAssignable ? { type, target: engine.decodeTarget(component, expressions[index]!) } : { type, evaluate: engine.decode(expressions[index]!) });
        // An unknown action gets an empty name and no properties. It throws only when its step
        // runs, not while the flow is being prepared.
        return { name: definition?.name ?? '', properties };
    });
    return state => {
        // Asked for at each execution, so the actions can be prepared before there is a display.
        const display = getDisplay();
        for (const { name, properties } of steps) {
            const run = runs[name];
            if (!run) throw new Error(`Unknown LVGL action ${name}`);
            // Evaluated just before the step runs, so an expression sees what earlier steps of the
            // same component have assigned.
            const inputs = properties.flatMap(({ type, evaluate }) => (evaluate ? [resolve(display, state, type, evaluate(state))] : []));
            const target = properties.find(property => property.target)?.target;
            try {
                run({ display, values: inputs.map(({ value }) => value), assign: value => target?.assign(state, value) }, ...inputs.map(({ number }) => number));
            } finally {
                // Frees the copied texts even if the action throws. Inputs of other types have no
                // `release`.
                for (const { release } of inputs) if (release) display.module._free!(release);
            }
        }
        // Reached only when all steps have succeeded: an error in one leaves the effects of those
        // before it and doesn't send the sequence.
        engine.sendSequence(state, component);
    };
}
