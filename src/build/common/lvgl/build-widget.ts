/*
 * Writes the C code for a widget tree, from the top down. For each widget it creates the object,
 * then sets flags, states, styles and event handlers on the C variable `obj`, and then goes on to
 * the children in nested blocks. Event handlers take one of two routes: with flows they are stored
 * on the build and written later into one callback per widget, and without flows each action is
 * registered directly with LVGL.
 */
import { messageOf } from '../../../base/common/error-message.ts';
import { followFlags, followStates, listenToCheckedState } from '../../../lvgl-widgets/common/widgets/create-widget.ts';
import { splitNames } from '../../../lvgl-widgets/common/widgets/flags.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import type { EventHandler } from '../../../pages/common/widgets/event-handler.ts';
import { findAction } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { BuildException } from '../build-exception.ts';
import { NotInC } from './build-lvgl-code.ts';
import { writeCellSpans, writeLocalStyles } from './build-styles.ts';
import { isReadWhenDeleted } from './deleted-objects.ts';
import type { LVGLBuild } from './lvgl-build.ts';

/** Writes what makes the widget's object, and everything inside it. */
export function buildWidget(build: LVGLBuild, widget: LVGLWidget): void {
    const { code } = build;
    if (widget.identifier) build.comment(widget.identifier);
    code.startWidget(widget);
    if (isReadWhenDeleted(build, widget)) build.watch(widget);
    try {
        // Comes first because the steps after it write calls on `obj`, which must exist by then.
        widget.toLVGLCode(code);
        writeFlags(build, widget);
        const style = widget.styleTemplate;
        if (style) build.line(`${build.names.getAddStyle(style)}(obj);`);
        writeLocalStyles(build, widget);
        writeCellSpans(build, widget);
        writeEventHandlers(build, widget);
        code.endWidget();
    } catch (error) {
        // Whoever sees the message has to find the widget.
        if (!(error instanceof NotInC)) throw new BuildException(`This widget can't be written in C: ${messageOf(error)}`, widget);
        // This doesn't end the build: the error is recorded for the widget and its children are
        // still visited, so one run can report several widgets.
        build.assets.reportError(widget, `This can't be written in C yet (${error.message})`);
    }
    if (widget.children.length === 0) return;
    build.block('{', () => {
        // The pointer is copied before the children's blocks open, since each child has an `obj`
        // of its own that hides this one.
        build.line('lv_obj_t *parent_obj = obj;');
        for (const child of widget.children) build.block('{', () => buildWidget(build, child));
    });
}

function writeFlags(build: LVGLBuild, widget: LVGLWidget): void {
    const { code } = build;
    const { defaultFlags } = widget;
    // Only differences from the defaults are written. With defaults `CLICKABLE` and `SCROLLABLE`
    // and wanted flags `CLICKABLE` and `HIDDEN`, the code adds `LV_OBJ_FLAG_HIDDEN` and removes
    // `LV_OBJ_FLAG_SCROLLABLE`.
    const flags = splitNames(widget.allFlags);
    const change = (fn: string, prefix: string, names: readonly string[]) => {
        if (names.length > 0) code.callObjectFunction(fn, names.map(name => prefix + name).join('|'));
    };
    change('lv_obj_add_flag', 'LV_OBJ_FLAG_', flags.filter(flag => !defaultFlags.includes(flag)));
    change('lv_obj_remove_flag', 'LV_OBJ_FLAG_', defaultFlags.filter(flag => !flags.includes(flag)));
    followFlags(widget, code);
    change('lv_obj_add_state', 'LV_STATE_', splitNames(widget.allStates));
    followStates(widget, code);
}

/** With flows, or where code of ours has to run, one function hears all events of the object. Otherwise the actions hear them themselves. */
function writeEventHandlers(build: LVGLBuild, widget: LVGLWidget): void {
    const { code, hasFlowSupport, names } = build;
    // Flow handlers are added only in the loop further down, so the check that follows has to ask
    // for them separately from `hasEventHandler`.
    listenToCheckedState(widget, code);
    // Before the actions, which read what the user has changed.
    if (build.hasEventHandler(widget) || (hasFlowSupport && widget.eventHandlers.length > 0))
        build.line(`lv_obj_add_event_cb(obj, ${names.getEventCallback(widget, build.currentPage)}, LV_EVENT_ALL, ${hasFlowSupport ? 'flowState' : '0'});`);
    // An action of the program may delete the object, and flows begin a little later anyway: so they are told first.
    const isOfProgram = ({ handlerType, action }: EventHandler) => handlerType === 'action' && !!action && findAction(getProject(widget), action)?.implementationType === 'native';
    // Splits the handlers into two groups but keeps the order within each: native A, flow B,
    // native C become B, A, C.
    const handlers = hasFlowSupport ? [false, true].flatMap(isLast => widget.eventHandlers.filter(handler => isOfProgram(handler) === isLast)) : widget.eventHandlers;
    for (const handler of handlers) {
        const { eventName, action, userData = 0 } = handler;
        const isChecked = eventName === 'CHECKED' || eventName === 'UNCHECKED';
        const state = `${eventName === 'CHECKED' ? '' : '!'}lv_obj_has_state(${code.lv_event_get_target}(e), LV_STATE_CHECKED)`;
        if (hasFlowSupport) {
            const run = () => writeHandler(build, widget, handler);
            // The function given here runs only when the event callbacks of the page are written,
            // so its lines land in the callback and not in the creating code.
            code.addEventHandler(eventName, () => (isChecked ? code.if(state, run) : run()));
            continue;
        }
        // Without flows, a handler that has no action, or names one that isn't found, produces no
        // code.
        const called = action ? findAction(getProject(widget), action) : undefined;
        if (!called) continue;
        const callAction = names.getActionFunction(called);
        // Each has user data of its own.
        const callback = isChecked ? build.addCallback(widget, () => code.if(state, () => build.line(`${callAction}(e);`))) : callAction;
        // An `UNCHECKED` handler with user data 7 registers its generated callback for
        // `LV_EVENT_VALUE_CHANGED` with `(void *)7`; that callback calls the action only if the
        // state is off.
        build.line(`lv_obj_add_event_cb(obj, ${callback}, LV_EVENT_${isChecked ? 'VALUE_CHANGED' : eventName}, (void *)${userData});`);
    }
}

/**
 * Passed in place of a component index when the number after it is the index of an action's flow
 * and not a component output.
 */
const ACTION = -1;

/** With flows. */
function writeHandler({ assets, code, names }: LVGLBuild, widget: LVGLWidget, handler: EventHandler): void {
    const { eventName, handlerType, action: actionName, userData = 0 } = handler;
    // The shared callback is registered with `flowState` as its user data, so each handler puts
    // its own value into the event just before its call. The callback has already read `flowState`
    // into a local by then.
    const setUserData = () => code.lvglBuild.line(`e->user_data = (void *)${userData};`);
    const send = (component: number, output: number) => {
        // A negative index means there is nothing to send to, so not even the user data is
        // written.
        if (output < 0) return;
        setUserData();
        code.callFreeFunction('flowPropagateValueLVGLEvent', 'flowState', component, output, 'e');
    };
    if (handlerType === 'flow') return send(assets.getComponentIndex(widget), assets.getComponentOutputIndex(widget, eventName));
    const action = actionName ? findAction(getProject(widget), actionName) : undefined;
    if (!action) return;
    if (action.implementationType !== 'native') return send(ACTION, assets.getFlowIndex(action));
    setUserData();
    code.callFreeFunction(names.getActionFunction(action), 'e');
    // A native action may have deleted the object, and returning keeps the later handlers in the
    // same callback from using it. This is also why native actions are sorted last.
    code.lvglBuild.line('if (e->deleted) return;');
}
