/*
 * Carries out the calls of `LVGLCode` straight away in the WebAssembly module of a page's runtime,
 * where values are numbers and addresses in its memory. A single instance serves one widget after
 * another: `startWidget` sets the widget and its parent, a create or get function sets `obj`, and
 * `endWidget` finishes the layout and frees temporary memory. What runs later, on a tick, an event
 * or a change of colour, is wrapped by `later`, which puts the widget's own state back for as long
 * as the callback runs. Expressions are not read here; the engine finds them by the indexes in
 * `place`.
 */
import { clamp } from '../../../base/common/numbers.ts';
import { evalConstantExpression } from '../../../flow/common/expression/expression.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { findBitmap } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { LvglCodes } from '../../../lvgl/common/constants/object-codes.ts';
import { isFrom, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { unescapeCString } from '../properties/c-strings.ts';
import type { ValueKind } from '../properties/lvgl-expression-property.ts';
import { isExpression } from '../properties/lvgl-expression-property.ts';
import { createOwnStyle } from '../styles/apply-styles.ts';
import { createWidgetsOf } from '../pages/create-page.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';
import type { LVGLCode, Value, ValueOrNone } from './lvgl-code.ts';

/** Where the engine finds an expression of a widget. */
interface PropertyPlace {
    componentIndex: number;
    propertyIndex: number;
}

/**
 * Plain `String` would show the words `undefined` and `null`.
 */
const text = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** Carries out at once what widgets say, in the engine of a page. */
export class SimulatorLVGLCode implements LVGLCode {
    widget!: LVGLWidget;
    /**
     * 0 means that there is no parent, and `createScreen` then makes a real screen.
     */
    parentObj = 0;
    obj = 0;
    /**
     * Set only through `later`, from the flow state that was current when the callback was
     * registered.
     */
    flowState = 0;
    /**
     * The value that `assingToStateVar` kept last, for the colour functions to pass to their
     * updates.
     */
    buildColorParams: number | undefined;
    /**
     * The expression that the `eval…` functions evaluate. Tick callbacks set it just before they
     * use it.
     */
    private place: PropertyPlace = { componentIndex: 0, propertyIndex: 0 };
    /**
     * Addresses that `free` gives back. While a callback runs, this is the callback's own list.
     */
    private allocated: number[] = [];
    private postWidgetExecuteCallbacks: (() => void)[] = [];

    constructor(
        readonly runtime: LVGLPageRuntime,
        private readonly constants: LvglCodes
    ) {}

    get project() {
        return this.runtime.project;
    }

    get pageRuntime() {
        return this.runtime;
    }

    get isV9() {
        return this.runtime.isV9;
    }

    isFrom(version: LvglVersion): boolean {
        return isFrom(this.runtime.lvglVersion, version);
    }

    get hasFlowSupport() {
        return this.project.projectTypeTraits.hasFlowSupport;
    }

    get lv_event_get_target() {
        return this.isV9 ? 'lv_event_get_current_target_obj' : 'lv_event_get_current_target';
    }

    get objectAccessor() {
        return this.obj;
    }

    startWidget(widget: LVGLWidget, parentObject: number): void {
        this.widget = widget;
        this.parentObj = parentObject;
        // A part kept for the widget before must not reach the colours of this one.
        this.buildColorParams = undefined;
    }

    endWidget(): void {
        const callbacks = this.postWidgetExecuteCallbacks;
        // The list is replaced before the callbacks run, so one that is added meanwhile goes into
        // the new list and doesn't lengthen this loop.
        this.postWidgetExecuteCallbacks = [];
        for (const run of callbacks) run();
        this.call('lv_obj_update_layout', this.obj);
        // Has to be last: the callbacks above may still pass texts and colours to LVGL.
        this.free();
    }

    /** Texts and colours are needed only while a function takes them. */
    private free(): void {
        // `splice(0)` empties the list but keeps the array, so no address is freed twice and
        // `later` can use its array again on the next run.
        for (const address of this.allocated.splice(0)) this.runtime.wasm._free!(address);
    }

    private call(name: string, ...args: Value[]): number {
        // The cast converts nothing. Texts and colours have to be made into addresses first, by
        // `stringProperty`, `stringLiteral` or `color`.
        return this.runtime.call(name, ...(args as number[]));
    }

    // Values

    constant(name: string): number {
        // An unknown name gives 0 without an error.
        return this.constants[name] ?? 0;
    }

    /**
     * Not entered in `allocated`, so `free` doesn't touch it, unlike the text of `stringProperty`.
     */
    stringLiteral(literal: string): number {
        return this.runtime.stringLiteral(literal);
    }

    /**
     * The address is good only until `endWidget`, or until the end of the callback that asked for
     * it. Literals are stored with C escapes, which are resolved here; the text for an expression
     * comes from `getFirstText`.
     */
    stringProperty(kind: ValueKind, value: unknown, previewValue?: unknown, nonEmpty = false): number {
        const shown = kind === 'expression' ? this.getFirstText(value, previewValue, nonEmpty) : unescapeCString(text(value));
        const address = this.runtime.wasm.stringToNewUTF8(shown);
        this.allocated.push(address);
        return address;
    }

    /** What stands for an expression until its value is there; where no flow runs, that is for ever. */
    private getFirstText(expression: unknown, previewValue: unknown, nonEmpty: boolean): string {
        // The order decides. With an assets map the engine will deliver the value, so a blank
        // stands in, a space where the text mustn't be empty. Otherwise the preview value comes
        // first, and only the editor goes on to try the expression as a constant. If that fails or
        // gives null, `count` is shown as `{count}`.
        if (this.runtime.assetsMap) return nonEmpty ? ' ' : '';
        if (text(previewValue)) return unescapeCString(text(previewValue));
        if (!this.runtime.isEditor) return '';
        try {
            const { value } = evalConstantExpression(getProject(this.widget), text(expression));
            if (value !== undefined && value !== null) return String(value);
        } catch {
            // It depends on something: its text says on what.
        }
        return `{${text(expression)}}`;
    }

    color(color: Value): number {
        const { wasm } = this.runtime;
        const cell = wasm._malloc!(4);
        // `HEAPU32` counts in units of four bytes, so address 4096 is index 1024. It is read after
        // `_malloc`, because growing memory can replace the view.
        wasm.HEAPU32[cell >> 2] = typeof color === 'string' ? this.runtime.getColorNum(color) : color;
        this.allocated.push(cell);
        return cell;
    }

    image(bitmapName: string | undefined): number {
        const bitmap = findBitmap(getProject(this.widget), bitmapName);
        return bitmap ? this.runtime.getBitmapPtr(bitmap) : 0;
    }

    font(name: string): number {
        return this.runtime.getFontPtrByName(name);
    }

    array(type: string, _name: string, values: readonly Value[]): number {
        // The engine reads the elements directly from memory, so their width has to fit the C
        // type: 16 bits for the controls of a button matrix, 32 for the rest.
        return type === 'lv_btnmatrix_ctrl_t' ? this.runtime.allocateInt16Array(values as number[], true) : this.runtime.allocateInt32Array(values as number[], true);
    }

    or(...values: Value[]): number {
        // 1 and 4 give 5; no values at all give 0.
        return (values as number[]).reduce((all, value) => all | value, 0);
    }

    clamp(value: Value, min: Value, max: Value): number {
        return clamp(value as number, min as number, max as number);
    }

    createStyle(owner: QelObject, _name: string, values: { readonly [property: string]: unknown }): number {
        return createOwnStyle(this.runtime, owner, values);
    }

    // Objects

    createScreen(): void {
        // In a user widget it is an object like others.
        if (this.parentObj) return this.createObject('lv_obj_create');
        const { left, top, width, height } = this.widget.getLvglCreateRect();
        // The widget's index goes along in this call, so `take` with its `setObjectIndex` isn't
        // needed.
        this.obj = this.call('lvglCreateScreen', 0, this.runtime.getCreateWidgetIndex(this.widget), left, top, width, height);
    }

    createObject(createFunction: string, ...args: Value[]): void {
        this.createObjectWithoutPosAndSize(createFunction, ...args);
        // The object has to exist before its rectangle is read, hence create first, then position
        // and size.
        const { left, top, width, height } = this.runtime.readRect(this.widget, this.obj);
        this.call('lv_obj_set_pos', this.obj, left, top);
        this.call('lv_obj_set_size', this.obj, width, height);
    }

    createObjectWithoutPosAndSize(createFunction: string, ...args: Value[]): void {
        this.take(this.call(createFunction, this.parentObj, ...args));
    }

    getObject(getter: string, ...args: Value[]): void {
        // A getter takes the parent as its first argument just as a create function does, and the
        // object found gets the widget's index in the same way.
        this.createObjectWithoutPosAndSize(getter, ...args);
    }

    getParentObject(getter: string, ...args: Value[]): void {
        this.take(this.call(getter, this.call('lv_obj_get_parent', this.parentObj), ...args));
    }

    createUserWidget(page: Page): void {
        // Copied because making the inner widgets can move this shared instance on to them; the
        // last line puts the values back, so that the outer widget can go on.
        const { runtime, widget, parentObj, obj } = this;
        const outer = runtime.lvglCreateContext.flowState;
        const component = runtime.findComponent(widget)?.componentIndex;
        // Index 0 is a valid component, hence the comparison with undefined. Without an outer flow
        // state or a component, the inner widgets get 0.
        const flowState = outer && component !== undefined ? this.call('lvglGetFlowState', outer, component) : 0;
        runtime.withinUserWidget(widget, flowState, () => createWidgetsOf(page, runtime, obj));
        Object.assign(this, { widget, parentObj, obj, buildColorParams: undefined });
    }

    private take(object: number): void {
        this.obj = object;
        // Ties the object to its widget's index, whether LVGL made it now or had made it before.
        this.call('setObjectIndex', object, this.runtime.getCreateWidgetIndex(this.widget));
    }

    // Calls

    callObjectFunction(fn: string, ...args: Value[]): number {
        return this.call(fn, this.obj, ...args);
    }

    /**
     * Type and name matter only for a variable in C. Here the result is simply returned, as in the
     * other variants.
     */
    callObjectFunctionWithAssignment(_type: string, _name: string, fn: string, ...args: Value[]): number {
        return this.call(fn, this.obj, ...args);
    }

    callObjectFunctionWithAssignmentToStateVar(_id: string, _type: string, _name: string, fn: string, ...args: Value[]): number {
        // Nothing is kept here; only `assingToStateVar` stores a value for later colours.
        return this.call(fn, this.obj, ...args);
    }

    callObjectFunctionInline(fn: string, ...args: Value[]): number {
        return this.call(fn, this.obj, ...args);
    }

    callFreeFunction(fn: string, ...args: Value[]): number {
        return this.call(fn, ...args);
    }

    callFreeFunctionWithAssignment(_type: string, _name: string, fn: string, ...args: Value[]): number {
        return this.call(fn, ...args);
    }

    callFreeFunctionInline(fn: string, ...args: Value[]): number {
        return this.call(fn, ...args);
    }

    // Expressions

    private evaluate(fn: string, errorMessage: string, ...more: number[]): number {
        // The `expression` given to the `eval…` functions is ignored, so they have to be called
        // inside a tick callback, where `place` points to the right one.
        const { componentIndex, propertyIndex } = this.place;
        return this.call(fn, this.flowState, componentIndex, propertyIndex, this.stringLiteral(errorMessage), ...more, 0, 0);
    }

    evalTextProperty(_type: string, _name: string, _expression: unknown, errorMessage: string): number {
        return this.evaluate('_evalTextProperty', errorMessage);
    }

    evalIntegerProperty(_type: string, _name: string, _expression: unknown, errorMessage: string): number {
        return this.evaluate('_evalIntegerProperty', errorMessage);
    }

    evalUnsignedIntegerProperty(_type: string, _name: string, _expression: unknown, errorMessage: string): number {
        return this.evaluate('_evalUnsignedIntegerProperty', errorMessage);
    }

    evalBooleanProperty(_type: string, _name: string, _expression: unknown, errorMessage: string): number {
        return this.evaluate('_evalBooleanProperty', errorMessage);
    }

    evalStringArrayPropertyAndJoin(_type: string, _name: string, _expression: unknown, errorMessage: string): number {
        return this.evaluate('_evalStringArrayPropertyAndJoin', errorMessage, this.stringLiteral('\n'));
    }

    private assignProperty(fn: string, propertyName: string, value: Value, errorMessage: string): void {
        // Looked up on each call and not taken from `place`, since an event handler runs without a
        // tick having set it. A property without an expression has nowhere to store to, and the
        // call does nothing.
        const place = this.findProperty(propertyName);
        if (place) this.call(fn, this.flowState, place.componentIndex, place.propertyIndex, value, this.stringLiteral(errorMessage), 0, 0);
    }

    assignIntegerProperty(propertyName: string, _expression: unknown, value: Value, errorMessage: string): void {
        this.assignProperty('_assignIntegerProperty', propertyName, value, errorMessage);
    }

    assignBooleanProperty(propertyName: string, _expression: unknown, value: Value, errorMessage: string): void {
        this.assignProperty('_assignBooleanProperty', propertyName, value, errorMessage);
    }

    assignStringProperty(propertyName: string, _expression: unknown, value: Value, errorMessage: string): void {
        this.assignProperty('_assignStringProperty', propertyName, value, errorMessage);
    }

    /** Nothing where no flow runs, and for values that are written out. */
    private findProperty(name: string): PropertyPlace | undefined {
        // Names with a dot skip the test for an expression and are looked up directly among the
        // component's indexes. Index 0 is valid there too.
        if (!name.includes('.') && !isExpression(this.widget, name)) return undefined;
        const component = this.runtime.findComponent(this.widget);
        const propertyIndex = component?.propertyIndexes[name];
        return component && propertyIndex !== undefined ? { componentIndex: component.componentIndex, propertyIndex } : undefined;
    }

    /** One object serves all widgets: what runs later finds it as it was for its own. */
    private later<Arguments extends unknown[]>(run: (...args: Arguments) => void, flowState = this.runtime.lvglCreateContext.flowState): (...args: Arguments) => void {
        // Taken when the callback is registered, so `obj` must already be the widget's object. The
        // list of its own keeps `free` from giving back memory that interrupted code still uses.
        const own = { widget: this.widget, obj: this.obj, flowState, allocated: [] };
        return (...args) => {
            // A change that a tick makes is an event for others, before the tick goes on.
            const { widget, obj, flowState, place, allocated } = this;
            // If a tick of widget A changes a value and that sets off a handler of widget B, the
            // handler works with B's state, and the tick then goes on with A's.
            Object.assign(this, own);
            try {
                run(...args);
            } finally {
                // Must come before the state is put back, while `allocated` is still the
                // callback's list. `finally` does both even when the callback throws.
                this.free();
                Object.assign(this, { widget, obj, flowState, place, allocated });
            }
        };
    }

    addToTick(propertyName: string, callback: () => void): void {
        const place = this.findProperty(propertyName);
        // A value that is written out doesn't change by itself, so no callback is added to the
        // tick.
        if (!place) return;
        this.tick(() => {
            // Set on every run, because other callbacks use the same field in between.
            this.place = place;
            callback();
        });
    }

    /** LVGL deletes objects by itself, such as a message box that the user closes. */
    private tick(run: () => void): void {
        // The check comes first on each tick, so a callback for a deleted object does nothing.
        this.runtime.addTickCallback(this.later(() => this.call('lv_obj_is_valid', this.obj) && run()));
    }

    addToTickMulti(items: { propertyName: string; callback(): Value }[], combine: (values: ValueOrNone[]) => void): void {
        const places = items.map(({ propertyName }) => this.findProperty(propertyName));
        this.tick(() =>
            combine(
                items.map(({ callback }, index) => {
                    const place = places[index];
                    // A property without an expression gives undefined at its position, and
                    // `combine` still runs with the others. It has to cope with any mixture of the
                    // two.
                    if (!place) return undefined;
                    this.place = place;
                    return callback();
                })
            ));
    }

    tickChangeStart(): void {
        // Event handlers get this object as `changing`, by which they can tell a change by the
        // tick from one by the user. It has to be set back to 0 afterwards, or later changes would
        // look like the tick's.
        this.runtime.tick_value_change_obj = this.obj;
    }

    tickChangeEnd(): void {
        this.runtime.tick_value_change_obj = 0;
    }

    // Conditions

    assign(_type: string, _name: string, value: Value): Value {
        return value;
    }

    if(condition: Value, then: () => void, otherwise?: () => void): void {
        if (condition) then();
        else otherwise?.();
    }

    ifNot(condition: Value, then: () => void): void {
        if (!condition) then();
    }

    ifStringNotEqual(a: Value, b: Value, then: () => void): void {
        // Both are addresses, and equal texts can lie at different ones, so the contents are
        // compared.
        if (this.call('strcmp', a, b) !== 0) then();
    }

    ifLess(a: Value, b: Value, then: () => void): void {
        if (a < b) then();
    }

    ifNotEqual(a: Value, b: Value, then: () => void): void {
        if (a !== b) then();
    }

    // Colours

    buildColor<T>(_object: object, color: string, getParams: () => T, apply: (color: Value) => void, update: (color: Value, params: T) => void): void {
        // `apply` goes first because it may keep a part with `assingToStateVar`, which `getParams`
        // then prefers. The colour is handed on as its string; `color` turns it into an address.
        apply(color);
        this.followColor(color, this.getParams(getParams), update);
    }

    buildColor2<T>(
        _object: object,
        color1: string,
        color2: string,
        getParams: () => T,
        apply: (color1: Value, color2: Value) => void,
        update: (color1: ValueOrNone, color2: ValueOrNone, params: T) => void
    ): void {
        apply(color1, color2);
        const params = this.getParams(getParams);
        // Each colour is followed by itself. The update gets undefined for the other one, which
        // means that it hasn't changed.
        this.followColor(color1, params, color => update(color, undefined, params));
        this.followColor(color2, params, color => update(undefined, color, params));
    }

    private getParams<T>(getParams: () => T): T {
        // Even a kept 0 counts; `getParams` is asked only when nothing was kept.
        return (this.buildColorParams as T | undefined) ?? getParams();
    }

    private followColor<T>(color: string, params: T, update: (color: Value, params: T) => void): void {
        // `params` stay as they were at registration, while the new colour arrives as a number.
        this.runtime.lvglUpdateColor(color, this.later((next: number) => update(next, params)));
    }

    genStateVar(): undefined {
        return undefined;
    }

    assingToStateVar(_stateVariable: ValueOrNone, value: Value): void {
        // There is no real state variable, so the first argument is ignored and a later value
        // replaces the one before.
        this.buildColorParams = value as number;
    }

    blockStart(): void {}
    blockEnd(): void {}

    // What comes later

    addEventHandler(eventName: string, callback: (event: Value, changing: Value) => void): void {
        // LVGL reports both as one event, so the two names share it and the callback has to find
        // out the state by itself.
        const name = eventName === 'CHECKED' || eventName === 'UNCHECKED' ? 'VALUE_CHANGED' : eventName;
        // `tick_value_change_obj` is read when the event arrives, not when the handler is added.
        this.runtime.addEventHandler(this.obj, name, this.later((event: number) => callback(event, this.runtime.tick_value_change_obj)));
    }

    postPageExecute(callback: () => void): void {
        // By then other widgets have passed through this instance, so the callback needs the state
        // that `later` restores.
        this.runtime.addPostCreateCallback(this.later(callback));
    }

    postWidgetExecute(callback: () => void): void {
        // No `later` here: `endWidget` runs it while the widget is still the current one.
        this.postWidgetExecuteCallbacks.push(callback);
    }
}
