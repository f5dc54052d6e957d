/*
 * Brings a widget to life in the running LVGL engine. createWidget wraps create, which has the
 * widget make its object and then adds flags, states, styles, event handlers, group, keyframes and
 * children, in that order. If this fails in the editor, a red box with the reason takes the
 * widget's place; elsewhere the error goes on to the caller. Values given as expressions are
 * followed in the tick, and for the checked state a change by the user is also written back.
 */
import { getEasingFunctionCode } from '../../../base/common/easing.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import { KeyframeBends } from '../../../lvgl/common/constants/codes.ts';
import { getLvglFlagCodes, getLvglStates } from '../../../lvgl/common/versions/lvgl-versions.ts';
import type { TimelineKeyframe } from '../../../pages/common/timeline/timeline-keyframe.ts';
import type { EventHandler } from '../../../pages/common/widgets/event-handler.ts';
import { findAction } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { applyLocalStyles } from '../styles/apply-styles.ts';
import { changeInTick, getTarget, onUserChange } from './bound-values.ts';
import { getCode, splitNames } from './flags.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/** Makes the widget's object with everything inside it, and answers its address. */
export function createWidget(widget: LVGLWidget, runtime: LVGLPageRuntime, parentObject: number): number {
    // Without a parent the count is 0 both before and after, so the clean-up below then deletes
    // nothing.
    const countObjects = () => (parentObject ? runtime.call('lv_obj_get_child_count', parentObject) : 0);
    const before = runtime.isEditor ? countObjects() : 0;
    try {
        return create(widget, runtime, parentObject);
    } catch (error) {
        if (!runtime.isEditor) throw error;
        console.error(`A widget of the type ${widget.type} can not be shown:`, error);
        // Removes what the failed attempt left in the parent. With 3 children before and 5 now,
        // index 3 is deleted twice, because the last one moves down after the first deletion. The
        // older children keep their places.
        while (countObjects() > before) runtime.call('lv_obj_delete', runtime.call('lv_obj_get_child', parentObject, before));
        return createFailed(widget, runtime, parentObject, messageOf(error));
    }
}

/**
 * Has the shape of a widget's local styles, part, then state, then property, so that
 * applyLocalStyles can take it.
 */
const FAILED = { MAIN: { DEFAULT: { border_color: '#d32f2f', border_width: 2, bg_color: '#ffffff', text_color: '#d32f2f' } } };

/** What stands on an edited page for a widget that can't be made: the others are shown all the same. */
function createFailed(widget: LVGLWidget, runtime: LVGLPageRuntime, parentObject: number, reason: string): number {
    // The box stands where the widget would have stood. It gets none of the widget's own flags,
    // handlers or children.
    const { left, top, width, height } = widget.getLvglCreateRect();
    const object = runtime.call('lv_obj_create', parentObject);
    runtime.call('lv_obj_set_pos', object, left, top);
    runtime.call('lv_obj_set_size', object, width, height);
    applyLocalStyles(runtime, widget, FAILED, object);
    runtime.call('lv_label_set_text', runtime.call('lv_label_create', object), runtime.stringLiteral(reason));
    // Recorded like a proper object, so the widget still has an address in the runtime.
    runtime.recordObject(widget, object);
    return object;
}

function create(widget: LVGLWidget, runtime: LVGLPageRuntime, parentObject: number): number {
    const code = runtime.toLVGLCode;
    code.startWidget(widget, parentObject);
    // Must leave the new or fetched object in code.obj, which is read right after and on which the
    // following steps work.
    widget.toLVGLCode(code);
    const object = code.obj;
    // Objects inside a user widget are not recorded here.
    if (!runtime.isInsideUserWidget) runtime.recordObject(widget, object);
    flagsToCode(widget, code);
    statesToCode(widget, code);
    stylesToCode(widget, runtime, object);
    eventHandlersToCode(widget, code);
    code.endWidget();
    // From here on the steps go to the runtime with the address itself, as the code for this
    // widget has ended.
    if (widget.group) runtime.registerGroupWidget(widget.group, widget.groupIndex, object);
    for (const keyframe of widget.timeline) addKeyframe(runtime, object, keyframe);
    // The children come last, when their parent is complete; a container that stands for a part of
    // its parent relies on that.
    runtime.createInside(object, () => widget.children);
    return object;
}

/** Lets something about the object follow an expression. */
function followBoolean(code: LVGLCode, name: string, expression: unknown, label: string, read: () => Value, write: (isOn: boolean) => void): void {
    code.addToTick(name, () => {
        const next = code.evalBooleanProperty('bool', 'new_val', expression, `Failed to evaluate ${label}`);
        // Writes only when the object differs from the expression. If the flag is already on and
        // the expression gives true, nothing is called; if it gives false, write(false) runs once
        // and the next tick finds both equal.
        code.ifNotEqual(next, read(), () => changeInTick(code, () => code.if(next, () => write(true), () => write(false))));
    });
}

function flagsToCode(widget: LVGLWidget, code: LVGLCode): void {
    const { defaultFlags } = widget;
    const flags = splitNames(widget.allFlags);
    const codes = getLvglFlagCodes(widget);
    // LVGL has set the default flags itself, so only differences are sent. With defaults CLICKABLE
    // and SCROLLABLE and the wish for CLICKABLE and HIDDEN, HIDDEN is added and SCROLLABLE
    // removed. Defaults that don't match what LVGL really sets would leave wrong flags on the
    // object.
    const added = getCode(flags.filter(flag => !defaultFlags.includes(flag)), codes);
    const cleared = getCode(defaultFlags.filter(flag => !flags.includes(flag)), codes);
    if (added) code.callObjectFunction('lv_obj_add_flag', added);
    if (cleared) code.callObjectFunction('lv_obj_remove_flag', cleared);
    followFlags(widget, code);
}

/** All about flags but the flags themselves, which a number says to an engine and names say in C. */
export function followFlags(widget: LVGLWidget, code: LVGLCode): void {
    for (const [name, flag, label] of [
        ['hiddenFlag', 'LV_OBJ_FLAG_HIDDEN', 'Hidden flag'],
        ['clickableFlag', 'LV_OBJ_FLAG_CLICKABLE', 'Clickable flag']
    ] as const) {
        // A fixed value needs no work in the tick.
        if (!isExpression(widget, name)) continue;
        const read = () => code.callObjectFunctionWithAssignment('bool', 'cur_val', 'lv_obj_has_flag', code.constant(flag));
        followBoolean(code, name, widget[name], label, read, isOn => code.callObjectFunction(isOn ? 'lv_obj_add_flag' : 'lv_obj_remove_flag', code.constant(flag)));
    }
    // An undefined or empty value makes no call and leaves LVGL's own setting. Otherwise the name
    // is completed in capitals: "left" becomes LV_DIR_LEFT.
    const set = (fn: string, prefix: string, value: string | undefined) => value && code.callObjectFunction(fn, code.constant(prefix + value.toUpperCase()));
    set('lv_obj_set_scrollbar_mode', 'LV_SCROLLBAR_MODE_', widget.flagScrollbarMode);
    set('lv_obj_set_scroll_dir', 'LV_DIR_', widget.flagScrollDirection);
    set('lv_obj_set_scroll_snap_x', 'LV_SCROLL_SNAP_', widget.scrollSnapX);
    set('lv_obj_set_scroll_snap_y', 'LV_SCROLL_SNAP_', widget.scrollSnapY);
    // Applies to the edited page only; without a page runtime the condition is false and no code
    // is made.
    if (code.pageRuntime?.isEditor && widget.hiddenInEditor) code.callObjectFunction('lv_obj_add_flag', code.constant('LV_OBJ_FLAG_HIDDEN'));
}

/**
 * Only adds states, since a new object begins in the default state and has none to clear.
 */
function statesToCode(widget: LVGLWidget, code: LVGLCode): void {
    const states = getCode(splitNames(widget.allStates), getLvglStates(widget));
    if (states) code.callObjectFunction('lv_obj_add_state', states);
    followStates(widget, code);
}

/**
 * Does for two states what followFlags does for two flags: the tick compares the object with the
 * expression and corrects the object.
 */
export function followStates(widget: LVGLWidget, code: LVGLCode): void {
    for (const [name, state, label] of [
        ['checkedState', 'LV_STATE_CHECKED', 'Checked state'],
        ['disabledState', 'LV_STATE_DISABLED', 'Disabled state']
    ] as const) {
        if (!isExpression(widget, name)) continue;
        const read = () => code.callObjectFunctionWithAssignment('bool', 'cur_val', 'lv_obj_has_state', code.constant(state));
        followBoolean(code, name, widget[name], label, read, isOn => code.callObjectFunction(isOn ? 'lv_obj_add_state' : 'lv_obj_remove_state', code.constant(state)));
    }
}

/** Local values come after those of the named style, and win. */
function stylesToCode(widget: LVGLWidget, runtime: LVGLPageRuntime, object: number): void {
    widget.styleTemplate?.lvglAddStyleToObject(runtime, object);
    applyLocalStyles(runtime, widget, widget.localStyles.definition, object);
}

const isChecked = (code: LVGLCode, object: Value) => code.callFreeFunctionInline('lv_obj_has_state', object, code.constant('LV_STATE_CHECKED'));

/** What the user checks goes back into the expression. */
export function listenToCheckedState(widget: LVGLWidget, code: LVGLCode): void {
    if (!isExpression(widget, 'checkedState')) return;
    // The opposite direction of followStates, which carries the expression to the object. A fixed
    // checked state has nothing to write to, hence the return above.
    onUserChange(code, target =>
        code.assignBooleanProperty('checkedState', widget.checkedState, isChecked(code, target), 'Failed to assign Checked state'));
}

function eventHandlersToCode(widget: LVGLWidget, code: LVGLCode): void {
    listenToCheckedState(widget, code);
    for (const handler of widget.eventHandlers) {
        const { eventName } = handler;
        code.addEventHandler(eventName, event => {
            const run = () => runHandler(widget, code, handler, event);
            // For these two names the event alone doesn't decide: the state of the target is asked
            // when the event arrives, and the handler runs only if it fits. Other events run their
            // handler at once.
            if (eventName === 'CHECKED') code.if(isChecked(code, getTarget(code, event)), run);
            else if (eventName === 'UNCHECKED') code.ifNot(isChecked(code, getTarget(code, event)), run);
            else run();
        });
    }
}

/**
 * Stands in the place of a component index and marks the number after it as the index of an
 * action's flow.
 */
const ACTION = -1;

function runHandler(widget: LVGLWidget, code: LVGLCode, { eventName, handlerType, action, userData = 0 }: EventHandler, event: Value): void {
    const runtime = code.pageRuntime;
    const send = (component: number | undefined, output: number | undefined) => {
        // Compares with undefined because 0 is a valid index. What can't be found makes no code at
        // all.
        if (component === undefined || output === undefined) return;
        // Has to come before the next call, which passes the same event on to the flow.
        code.callFreeFunction('lvglSetEventUserData', event, userData);
        code.callFreeFunction('flowPropagateValueLVGLEvent', code.flowState, component, output, event);
    };
    if (handlerType === 'flow') {
        const numbers = runtime?.findComponent(widget);
        // Each handler type other than "flow" counts as an action, and is dropped if the project
        // has no action of that name.
        send(numbers?.componentIndex, numbers?.outputIndexes[eventName]);
    } else if (action && findAction(getProject(widget), action)) send(ACTION, runtime?.findActionFlowIndex(widget, action));
}

/**
 * The order is part of the agreement with the engine: it sets both the bit of each setting and the
 * place of its values among the arguments. "left" is bit 0, "rotate" bit 6.
 */
const KEYFRAME_SETTINGS = ['left', 'top', 'width', 'height', 'opacity', 'scale', 'rotate'] as const;

function addKeyframe(runtime: LVGLPageRuntime, object: number, keyframe: TimelineKeyframe): void {
    const settings = KEYFRAME_SETTINGS.map(name => keyframe[name]);
    const points = keyframe.controlPointsArray;
    // Four numbers are two control points, two numbers are one; any other count means no bend.
    const bends = points.length === 4 ? KeyframeBends.two : points.length === 2 ? KeyframeBends.one : 0;
    // Starts with the bits for the bends and adds one per enabled setting: left and opacity give 1
    // and 16, so 17 on top of the bends.
    const flags = settings.reduce((bits, { enabled }, bit) => bits | (enabled ? 1 << bit : 0), bends);
    // A disabled setting still fills its two places with zeros, so there are always 14 numbers and
    // the control points after them don't shift.
    const values = settings.flatMap(({ enabled, value = 0, easingFunction }) => (enabled ? [value, getEasingFunctionCode(easingFunction)] : [0, 0]));
    const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = points;
    runtime.wasm._lvglAddTimelineKeyframe!(object, runtime.lvglCreateContext.flowState, keyframe.start, keyframe.end, flags, ...values, x1, y1, x2, y2);
}
