/*
 * Rewrites the stored JSON of an LVGL step in place, from earlier forms to the present names and
 * fields of actions. A step that is itself one action is first split into a list `actions`, still
 * in the old words; then each entry of the list is translated by tables that lead from old words
 * to new names. This order is needed because the split yields words such as `SET_PROPERTY` that
 * only the second stage understands. Entries that match no old word pass through, except that
 * `changeScreen` may gain `useStack`.
 */
import { takeKey } from '../../../project/common/file/take-key.ts';
import type { JsonObject } from '../../../project/common/model/class-info.ts';

/* Components were once one action each; then their actions were told apart by words, and what they set by further words. */

const setLiteral = (action: JsonObject, ...names: string[]) => names.forEach(name => (action[`${name}Type`] = 'literal'));

function rename(action: JsonObject, from: string, to: string): void {
    // A missing key is not written under the new name, so no entry with the value undefined
    // arises.
    const value = takeKey(action, from);
    if (value !== undefined) action[to] = value;
}

/** The object that the action is about. */
function takeTarget(action: JsonObject, name = 'object'): void {
    rename(action, 'target', name);
    setLiteral(action, name);
}

/**
 * From the old property word to the action. An unknown word has no entry, and the action then
 * stays `PLAY_ANIMATION`.
 */
const ANIMATIONS: { [property: string]: string } = {
    ...{ POSITION_X: 'animX', POSITION_Y: 'animY', WIDTH: 'animWidth', HEIGHT: 'animHeight', OPACITY: 'animOpacity' },
    ...{ IMAGE_ZOOM: 'animImageZoom', IMAGE_ANGLE: 'animImageAngle' }
};

/** By the kind of object and the property: the action, and the name of its value. */
const SETTERS: { [target: string]: [action: string, name: string] } = {
    ...{ arc: ['arcSetValue', 'value'], bar: ['barSetValue', 'value'], slider: ['sliderSetValue', 'value'] },
    ...{ dropdown: ['dropdownSetSelected', 'selected'], roller: ['rollerSetSelected', 'selected'], label: ['labelSetText', 'text'] },
    ...{ 'basic.x': ['objSetX', 'x'], 'basic.y': ['objSetY', 'y'], 'basic.width': ['objSetWidth', 'width'], 'basic.height': ['objSetHeight', 'height'] },
    ...{ 'basic.opacity': ['objSetStyleOpa', 'opacity'], 'basic.hidden': ['objSetFlagHidden', 'hidden'] },
    ...{ 'basic.checked': ['objSetStateChecked', 'checked'], 'basic.disabled': ['objSetStateDisabled', 'disabled'] },
    ...{ 'image.image': ['imageSetSrc', 'src'], 'image.angle': ['imageSetAngle', 'angle'], 'image.zoom': ['imageSetZoom', 'zoom'] }
};
/**
 * Fields that become false when no value was stored; for other fields a missing value stays
 * missing.
 */
const SWITCHES = ['hidden', 'checked', 'disabled'];
/**
 * Kinds of object, not fields, whose setters also have an `animated` value that needs its type.
 */
const ANIMATED = ['bar', 'roller', 'slider'];

const GROUP_ACTIONS: { [action: string]: string } = {
    ...{ SET_WRAP: 'groupSetWrap', FOCUS_OBJ: 'groupFocusObj', FOCUS_NEXT: 'groupFocusNext', FOCUS_PREVIOUS: 'groupFocusPrev' },
    ...{ FOCUS_FREEZE: 'groupFocusFreeze', SET_EDITING: 'groupSetEditing' }
};
/**
 * The second name is a field that keeps its name and value and only gets its type.
 */
const WITH_OBJECT: { [action: string]: [name: string, property: string] } = {
    ...{ ADD_STYLE: ['objAddStyle', 'style'], REMOVE_STYLE: ['objRemoveStyle', 'style'], ADD_FLAG: ['objAddFlag', 'flag'] },
    ...{ CLEAR_FLAG: ['objClearFlag', 'flag'], ADD_STATE: ['objAddState', 'state'], CLEAR_STATE: ['objClearState', 'state'] }
};

function updateAction(action: JsonObject): void {
    // A missing action becomes the text `undefined`, which matches no branch.
    const kind = String(action.action);
    if (kind === 'CHANGE_SCREEN') {
        const isPrevious = Boolean(takeKey(action, 'showPreviousScreen'));
        action.action = isPrevious ? 'changeToPreviousScreen' : 'changeScreen';
        // Going back has no `screen` to give a type to.
        setLiteral(action, ...(isPrevious ? [] : ['screen']), 'fadeMode', 'speed', 'delay');
    } else if (kind === 'PLAY_ANIMATION') {
        action.action = ANIMATIONS[String(takeKey(action, 'property'))] ?? kind;
        takeTarget(action);
        action.relative ??= false;
        action.instant ??= false;
        // `||=` also replaces an empty path, while `??=` above keeps a stored false.
        action.path ||= 'LINEAR';
        setLiteral(action, 'start', 'end', 'delay', 'time', 'relative', 'instant', 'path');
    } else if (kind === 'SET_PROPERTY') updateSetter(action);
    else if (kind === 'GROUP') updateGroupAction(action);
    else if (WITH_OBJECT[kind]) {
        const [name, property] = WITH_OBJECT[kind];
        action.action = name;
        takeTarget(action);
        setLiteral(action, property);
    }
    // Stands after the branches so that it reaches both a `CHANGE_SCREEN` just translated and an
    // action that already had the new name. A stored false is kept.
    if (action.action === 'changeScreen' && action.useStack === undefined) Object.assign(action, { useStack: true, useStackType: 'literal' });
}

function updateSetter(action: JsonObject): void {
    const target = String(takeKey(action, 'targetType'));
    const property = String(takeKey(action, 'property'));
    // The kind of object alone decides where it has one setter; otherwise the property is added.
    // `arc` gives `arcSetValue` at once, while `basic` with `x` is found as `basic.x` and gives
    // `objSetX` with the field `x`.
    const [name, field] = SETTERS[target] ?? SETTERS[`${target}.${property}`] ?? [];
    if (name && field) {
        action.action = name;
        const value = takeKey(action, 'value') ?? (SWITCHES.includes(field) ? false : undefined);
        const type = takeKey(action, 'valueType');
        if (value !== undefined) action[field] = value;
        // A stored type is kept, so an expression stays one. `basic` with `hidden` and neither
        // value nor type ends as `hidden: false, hiddenType: 'literal'`.
        action[`${field}Type`] = type ?? 'literal';
        if (ANIMATED.includes(target)) setLiteral(action, 'animated');
    } else if (target === 'keyboard') {
        action.action = 'keyboardSetTextarea';
        setLiteral(action, 'textarea');
    }
    takeTarget(action);
}

function updateGroupAction(action: JsonObject): void {
    const kind = String(takeKey(action, 'groupAction'));
    action.action = GROUP_ACTIONS[kind] ?? 'GROUP';
    // `FOCUS_OBJ` names the object to focus; the others name the group.
    takeTarget(action, kind === 'FOCUS_OBJ' ? 'object' : 'group');
    // Only these three switch something on or off. For them `enable` becomes `enabled`, false when
    // missing.
    if (!['SET_WRAP', 'FOCUS_FREEZE', 'SET_EDITING'].includes(kind)) return;
    action.enabled = takeKey(action, 'enable') ?? false;
    setLiteral(action, 'enabled');
}

/** What a component did that was one action. */
function splitComponent(json: JsonObject): JsonObject[] {
    // Takes the keys of all the names given and answers the first value that is defined, so
    // `changeScreenTarget` wins over `screen`.
    const take = (...names: string[]) => names.map(name => takeKey(json, name)).find(value => value !== undefined);
    const action = takeKey(json, 'action');
    const screen = { screen: take('changeScreenTarget', 'screen'), fadeMode: take('changeScreenFadeMode', 'fadeMode') };
    const loading = { ...screen, speed: take('changeScreenSpeed', 'speed'), delay: take('changeScreenDelay', 'delay') };
    const target = take('animTarget');
    const delay = Number(take('animDelay') ?? 0);
    const items = (take('animItems') ?? []) as JsonObject[];
    const setter = {
        ...{ targetType: take('setPropTargetType'), target: take('setPropTarget'), property: take('setPropProperty') },
        ...{ value: take('setPropValue'), valueType: take('setPropValueType'), animated: take('setPropAnim') }
    };
    // One action for each item, with the step's delay added: 200 for the step and 50 for the item
    // give 250. The step's own `action`, `target` and `delay` come after the item's entries and
    // win. Without items the list is empty.
    if (action === 'PLAY_ANIMATION') return items.map(item => ({ ...item, action, target, delay: delay + Number(item.delay ?? 0) }));
    return [{ action, ...(action === 'SET_PROPERTY' ? setter : loading) }];
}

/** Brings the JSON of an LVGL step up to date. */
export function updateLvglActions(json: JsonObject): void {
    if (json.action !== undefined) json.actions = splitComponent(json);
    json.actions ??= [];
    for (const action of json.actions as JsonObject[]) updateAction(action);
}
