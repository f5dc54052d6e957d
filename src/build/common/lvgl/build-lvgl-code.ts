/*
 * Turns the calls by which widgets describe themselves into lines of C, which go to the shared
 * `LVGLBuild`. One object serves one widget after another: `startWidget` sets the current one, and
 * `endWidget` runs what was put off until its end. Methods return C text, such as a variable name
 * or a call, that widgets pass on to further methods. Code written at once speaks of the local
 * `obj`, whereas code wrapped by `later` runs in another C function and looks the object up.
 * Expressions become calls with indexes where flows are supported, and getters or setters of
 * variables where they aren't.
 */
import type { LVGLCode, Value, ValueOrNone } from '../../../lvgl-widgets/common/code/lvgl-code.ts';
import { escapeCString } from '../../../lvgl-widgets/common/properties/c-strings.ts';
import { toIdentifier } from '../../../lvgl-widgets/common/names/lvgl-identifiers.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { isExpression, type ValueKind } from '../../../lvgl-widgets/common/properties/lvgl-expression-property.ts';
import type { LVGLWidget } from '../../../lvgl-widgets/common/widgets/lvgl-widget.ts';
import { ColorFormat } from '../../../assets/common/colors/color-format.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { findVariable } from '../../../project/common/project/assets.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { getFunctionName } from '../../../lvgl/common/constants/function-names.ts';
import { isFrom, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { writeStyleValues } from './build-styles.ts';
import { HELPERS } from './helper-functions.ts';
import { declareVariable } from '../code/code-text.ts';
import { toColorExpression } from './colors.ts';
import type { LVGLBuild } from './lvgl-build.ts';
import { fillUserWidget } from './user-widgets.ts';
import { PREVIEW_FUNCTIONS_8, PREVIEW_FUNCTIONS_9 } from './preview-functions.ts';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';

const text = (value: unknown) => (value === undefined || value === null ? '' : String(value));

/** What a widget says that no C function does: previews have helpers of their own. */
export class NotInC extends Error {}

/** Writes down in C what widgets say. */
export class BuildLVGLCode implements LVGLCode {
    /**
     * Unset until `startWidget`; most methods rely on it.
     */
    widget!: LVGLWidget;
    /** The code runs later: the object that it speaks of isn't at hand, and must be looked up. */
    private isLater = false;
    /**
     * The property whose expression is being written. `addToTickMulti` sets it before each
     * callback, and `evaluate` needs it when flows are supported.
     */
    private property: string | undefined;
    private afterWidget: (() => void)[] = [];

    constructor(readonly lvglBuild: LVGLBuild) {}

    get project() {
        return this.lvglBuild.project;
    }

    get isV9() {
        // One test decides the table of preview functions, the allocator and the event getter, so
        // these change together.
        return this.isFrom('9.2.2');
    }

    isFrom(version: LvglVersion): boolean {
        return isFrom(this.lvglBuild.version, version);
    }

    get hasFlowSupport() {
        return this.lvglBuild.hasFlowSupport;
    }

    /**
     * The name of the C variable, which is pasted into calls as their first argument.
     */
    readonly flowState = 'flowState';

    get lv_event_get_target() {
        return this.isV9 ? 'lv_event_get_current_target_obj' : 'lv_event_get_current_target';
    }

    get objectAccessor(): string {
        return this.lvglBuild.getLvglObjectAccessor(this.widget);
    }

    /**
     * The order counts: a helper is noted down even if a preview function then writes the call,
     * and a name is refused only when no preview function knows it.
     */
    private call(fn: string, args: readonly Value[]): string {
        if (HELPERS[fn]) this.lvglBuild.helpers.add(fn);
        const write = (this.isV9 ? PREVIEW_FUNCTIONS_9 : PREVIEW_FUNCTIONS_8)[fn];
        // Preview functions get the values as they are, before the rounding below.
        if (write) return write(...args);
        // Matches names like lvglX or _lvglX, but not lv_obj_x, which has an underscore after lv.
        if (/^_?lvgl[A-Z]/.test(fn)) throw new NotInC(fn);
        // LVGL takes whole numbers, as previews do, where what is no number or isn't there is 0 too.
        const texts = args.map(value => (typeof value === 'number' ? Math.trunc(value) : value) || 0);
        // 2.7 is written as 2 and -2.7 as -2; NaN, undefined and an empty text become 0.
        return `${getFunctionName(this.lvglBuild.version, fn)}(${texts.join(', ')})`;
    }

    private get target(): string {
        // `obj` is a local variable of the function that creates the widget, so code in another
        // function can't name it.
        return this.isLater ? this.objectAccessor : 'obj';
    }

    startWidget(widget: LVGLWidget): void {
        this.widget = widget;
    }

    endWidget(): void {
        // `splice` empties the queue first, so a callback that is added meanwhile waits for the
        // next call, and nothing runs twice.
        for (const write of this.afterWidget.splice(0)) write();
    }

    /** Writes something for the widget of now, when its object is no longer at hand. */
    later(write: () => void): () => void {
        // The widget is taken now, because by the time the function runs `this.widget` may be
        // another one.
        const { widget } = this;
        return () => {
            // The property is kept too, since a tick callback overwrites it. `finally` restores
            // all three even when `write` throws `NotInC`, or the next widget would go on in the
            // wrong state.
            const before = { widget: this.widget, isLater: this.isLater, property: this.property };
            Object.assign(this, { widget, isLater: true });
            try {
                write();
            } finally {
                Object.assign(this, before);
            }
        };
    }

    // Values

    constant(name: string): string {
        return name;
    }

    stringLiteral(literal: string): string {
        return escapeCString(literal);
    }

    stringProperty(kind: ValueKind, value: unknown, _previewValue?: unknown, nonEmpty = false): string {
        // An expression has no text yet, so a placeholder is written: empty, or one space where
        // the text must not be empty.
        if (kind === 'expression') return nonEmpty ? '" "' : '""';
        const literal = escapeCString(text(value));
        // `_()` is the usual macro for looking up a translation; the literal inside is already
        // escaped.
        return kind === 'translated-literal' ? `_(${literal})` : literal;
    }

    color(color: Value): string {
        const written = String(color);
        // Three cases: C code that already makes a colour stays as it is, a colour that the
        // project knows is converted, and the rest is taken for a number, so 0xff0000 gives
        // lv_color_hex(0xff0000).
        if (written.startsWith('lv_color')) return written;
        return ColorFormat.isValid(written, this.project) ? toColorExpression(this.project, written, '0').text : `lv_color_hex(${written})`;
    }

    image(bitmapName: string | undefined): Value {
        // Without an accessor 0 is passed, which is a null pointer in C.
        return this.lvglBuild.getImageAccessor(this.widget, bitmapName) ?? 0;
    }

    font(name: string): Value {
        return this.lvglBuild.getFontAccessor(this.widget, name) ?? 0;
    }

    array(type: string, name: string, values: readonly Value[]): string {
        // Static, so that a pointer to the array stays valid after the function returns. The line
        // is written at once, which puts the declaration ahead of the call that uses the returned
        // name.
        this.lvglBuild.line(`static ${declareVariable(type, name)}[] = { ${values.join(', ')} };`);
        return name;
    }

    or(...values: Value[]): string {
        return values.join(' | ');
    }

    clamp(value: Value, min: Value, max: Value): Value {
        // The value is assigned to, so it has to be the name of a variable: x with 0 and 100 gives
        // if (x < 0) x = 0; else if (x > 100) x = 100;
        this.lvglBuild.line(`if (${value} < ${min}) ${value} = ${min};`);
        this.lvglBuild.line(`else if (${value} > ${max}) ${value} = ${max};`);
        return value;
    }

    /** Screens that are deleted and made again find it where it was. */
    createStyle(owner: QelObject, name: string, values: { readonly [property: string]: unknown }): string {
        // The id joins owner and name, so two styles of one owner need different names.
        const style = this.genStateVar(`${owner.objID} ${name}`, 'lv_style_t *', name);
        // Memory is taken and initialised just the first time, while the pointer is still null;
        // without the check each new creation of the screen would take more.
        this.lvglBuild.block(`if (!${style}) {`, () => {
            this.lvglBuild.line(`${style} = ${this.newStyle};`);
            this.lvglBuild.line(`lv_style_init(${style});`);
        });
        // Stands outside the condition, so the values are set on each run, also for a style that
        // exists already.
        writeStyleValues(this.lvglBuild, owner, style, values);
        return style;
    }

    get newStyle(): string {
        return `(lv_style_t *)${this.isV9 ? 'lv_malloc' : 'lv_mem_alloc'}(sizeof(lv_style_t))`;
    }

    // Objects

    createScreen(): void {
        const { lvglBuild } = this;
        // Such a page is placed inside another one, so its root needs `parent_obj`; a real screen
        // is created without a parent.
        if (lvglBuild.currentPage.isUsedAsUserWidget) return this.createObject('lv_obj_create');
        lvglBuild.line('lv_obj_t *obj = lv_obj_create(0);');
        lvglBuild.buildWidgetAssign(this.widget);
        this.setPlace();
    }

    createObject(createFunction: string, ...args: Value[]): void {
        this.take(createFunction, 'parent_obj', ...args);
        this.setPlace();
    }

    createObjectWithoutPosAndSize(createFunction: string, ...args: Value[]): void {
        // Differs from `createObject` in that no position and size are written, which leaves them
        // to LVGL.
        this.getObject(createFunction, ...args);
    }

    getObject(getter: string, ...args: Value[]): void {
        this.take(getter, 'parent_obj', ...args);
        // Counts as a use of the variable, which keeps C compilers from warning when no further
        // line mentions it.
        this.lvglBuild.line('(void)obj;');
    }

    getParentObject(getter: string, ...args: Value[]): void {
        // Asks one level higher: the getter receives the parent of `parent_obj`.
        this.take(getter, 'lv_obj_get_parent(parent_obj)', ...args);
        this.lvglBuild.line('(void)obj;');
    }

    createUserWidget(page: Page): void {
        fillUserWidget(this.lvglBuild, this.widget, page);
    }

    private take(fn: string, ...args: Value[]): void {
        // Declares `obj`, so one C block has room for a single call of this method.
        this.lvglBuild.line(`lv_obj_t *obj = ${this.call(fn, args)};`);
        this.lvglBuild.buildWidgetAssign(this.widget);
    }

    private setPlace(): void {
        const { widget } = this;
        const page = getFlow(widget) as Page;
        const isScreen = widget === page.lvglScreenWidget;
        // A size by content ignores the number. 33.4 with % gives LV_PCT(33), and NaN becomes 0.
        const toText = (value: number, unit: string) => (unit === 'content' ? 'LV_SIZE_CONTENT' : unit === '%' ? `LV_PCT(${Math.round(value) || 0})` : `${Math.round(value) || 0}`);
        // The root widget takes its place and size from the page, in pixels; the units count for
        // the other widgets alone.
        const of = (name: 'left' | 'top' | 'width' | 'height') => (isScreen ? `${Math.round(page[name])}` : toText(widget[name], widget[`${name}Unit`]));
        this.lvglBuild.line(`lv_obj_set_pos(obj, ${of('left')}, ${of('top')});`);
        this.lvglBuild.line(`lv_obj_set_size(obj, ${of('width')}, ${of('height')});`);
    }

    // Calls

    callObjectFunction(fn: string, ...args: Value[]): string {
        return this.callFreeFunction(fn, this.target, ...args);
    }

    callObjectFunctionWithAssignment(type: string, name: string, fn: string, ...args: Value[]): string {
        return this.callFreeFunctionWithAssignment(type, name, fn, this.target, ...args);
    }

    callObjectFunctionWithAssignmentToStateVar(id: string, type: string, name: string, fn: string, ...args: Value[]): string {
        // The variable is declared elsewhere by `genStateVar`, so the next line assigns without a
        // type, unlike `assign`.
        const variable = this.genStateVar(id, type, name);
        this.lvglBuild.line(`${variable} = ${this.call(fn, [this.target, ...args])};`);
        return variable;
    }

    callObjectFunctionInline(fn: string, ...args: Value[]): string {
        // Returns the call as text and writes no line, for use inside a condition or another call.
        return this.call(fn, [this.target, ...args]);
    }

    callFreeFunction(fn: string, ...args: Value[]): string {
        this.lvglBuild.line(`${this.call(fn, args)};`);
        // A statement has no value to pass on, hence the empty text.
        return '';
    }

    callFreeFunctionWithAssignment(type: string, name: string, fn: string, ...args: Value[]): string {
        return this.assign(type, name, this.call(fn, args));
    }

    callFreeFunctionInline(fn: string, ...args: Value[]): string {
        return this.call(fn, args);
    }

    // Expressions: without flows they are names of variables, which the device's own code keeps

    private evaluate(fn: string, type: string, name: string, expression: unknown, errorMessage: string, ...more: string[]): string {
        // Without flows the getter takes no arguments, and the error message and `more` are
        // dropped.
        if (!this.hasFlowSupport) return this.assign(type, name, `${this.nameVariable('get', expression)}()`);
        // The expression itself isn't written: the device finds it by the indexes of component and
        // property. `property` must be set by now, so this belongs in a tick callback.
        return this.assign(type, name, this.call(fn, ['flowState', ...this.findProperty(this.property!), escapeCString(errorMessage), ...more]));
    }

    /** Without flows an expression is the name of a variable. The checks tell when there is none. */
    private nameVariable(verb: 'get' | 'set', expression: unknown): string {
        const name = text(expression).trim();
        const variable = findVariable(getProject(this.widget), name) as Variable | undefined;
        // A name that the project doesn't know still gives a function name, get_var_ or set_var_
        // and the identifier, so writing the code goes on.
        if (!variable) return `${verb}_var_${toIdentifier(name)}`;
        const { getVariableGetter, getVariableSetter } = this.lvglBuild.names;
        return (verb === 'get' ? getVariableGetter : getVariableSetter)(variable);
    }

    private findProperty(name: string): number[] {
        const { assets } = this.lvglBuild;
        // Component first, then property: the order in which the calls pass them.
        return [assets.getComponentIndex(this.widget), assets.getComponentPropertyIndex(this.widget, name)];
    }

    evalTextProperty(type: string, name: string, expression: unknown, errorMessage: string): string {
        return this.evaluate('evalTextProperty', type, name, expression, errorMessage);
    }

    evalIntegerProperty(type: string, name: string, expression: unknown, errorMessage: string): string {
        return this.evaluate('evalIntegerProperty', type, name, expression, errorMessage);
    }

    evalUnsignedIntegerProperty(type: string, name: string, expression: unknown, errorMessage: string): string {
        return this.evaluate('evalUnsignedIntegerProperty', type, name, expression, errorMessage);
    }

    evalBooleanProperty(type: string, name: string, expression: unknown, errorMessage: string): string {
        return this.evaluate('evalBooleanProperty', type, name, expression, errorMessage);
    }

    evalStringArrayPropertyAndJoin(type: string, name: string, expression: unknown, errorMessage: string): string {
        // The backslash is doubled so that the C code holds the literal "\n", the separator
        // between the joined texts.
        return this.evaluate('evalStringArrayPropertyAndJoin', type, name, expression, errorMessage, '"\\n"');
    }

    private assignProperty(fn: string, propertyName: string, expression: unknown, value: Value, errorMessage: string): void {
        // The property is named by the caller instead of read from `this.property`, as that is set
        // just for tick callbacks. Without flows the setter receives the value alone.
        if (this.hasFlowSupport) this.callFreeFunction(fn, 'flowState', ...this.findProperty(propertyName), value, escapeCString(errorMessage));
        else this.callFreeFunction(this.nameVariable('set', expression), value);
    }

    assignIntegerProperty(propertyName: string, expression: unknown, value: Value, errorMessage: string): void {
        this.assignProperty('assignIntegerProperty', propertyName, expression, value, errorMessage);
    }

    assignBooleanProperty(propertyName: string, expression: unknown, value: Value, errorMessage: string): void {
        this.assignProperty('assignBooleanProperty', propertyName, expression, value, errorMessage);
    }

    assignStringProperty(propertyName: string, expression: unknown, value: Value, errorMessage: string): void {
        this.assignProperty('assignStringProperty', propertyName, expression, value, errorMessage);
    }

    addToTick(propertyName: string, callback: () => void): void {
        // A fixed value can't change, so it needs no tick. Names with a dot skip this check and
        // are added in any case.
        if (!propertyName.includes('.') && !isExpression(this.widget, propertyName)) return;
        // The callback writes its own lines; the empty text merely fills the place of a value,
        // which the empty `combine` ignores.
        this.addToTickMulti([{ propertyName, callback: () => (callback(), '') }], () => {});
    }

    addToTickMulti(items: { propertyName: string; callback(): Value }[], combine: (values: ValueOrNone[]) => void): void {
        // Nothing is written yet: `later` ties the code to the widget of now, and the build runs
        // it when it writes the tick function.
        const write = this.later(() =>
            this.lvglBuild.ifThere(this.widget, () =>
                combine(
                    items.map(({ propertyName, callback }) => {
                        // Has to come before the callback, which may evaluate the expression of
                        // this very property.
                        this.property = propertyName;
                        return callback();
                    })
                ))
        );
        this.lvglBuild.addTickCallback(write);
    }

    tickChangeStart(): void {
        // Tells event handlers which object the tick is changing, so that they can distinguish
        // this from a change by the user. `tickChangeEnd` must follow, or the mark would stay.
        this.lvglBuild.line(`tick_value_change_obj = ${this.objectAccessor};`);
    }

    tickChangeEnd(): void {
        this.lvglBuild.line('tick_value_change_obj = NULL;');
    }

    // Conditions

    assign(type: string, name: string, value: Value): string {
        // Declares the variable, so the name must be new in its C block.
        this.lvglBuild.line(`${declareVariable(type, name)} = ${value};`);
        return name;
    }

    if(condition: Value, then: () => void, otherwise?: () => void): void {
        // With an alternative the first block is closed by the line that opens the second. Its
        // indentation must then be set by hand, and `blockEnd` takes it back.
        this.lvglBuild.block(`if (${condition}) {`, then, otherwise ? '} else {' : '}');
        if (!otherwise) return;
        this.lvglBuild.indent();
        otherwise();
        this.blockEnd('}');
    }

    ifNot(condition: Value, then: () => void): void {
        // The ! binds to what follows directly: pass a single term or put brackets around it,
        // since !a == b would negate just a.
        this.if(`!${condition}`, then);
    }

    ifStringNotEqual(a: Value, b: Value, then: () => void): void {
        // C compares pointers with !=, so texts need `strcmp`; both have to be valid strings, not
        // NULL.
        this.if(`strcmp(${a}, ${b}) != 0`, then);
    }

    ifLess(a: Value, b: Value, then: () => void): void {
        this.if(`${a} < ${b}`, then);
    }

    ifNotEqual(a: Value, b: Value, then: () => void): void {
        this.if(`${a} != ${b}`, then);
    }

    // Colours

    buildColor<T>(object: object, color: string, getParams: () => T, apply: (color: Value, params?: T) => void, update: (color: Value, params: T) => void): void {
        // One colour is handled as a list of one, so both methods share `buildColors`.
        this.lvglBuild.buildColors(object as LVGLWidget, [color], getParams, ([now], params) => apply(now!, params), ([next], params) => update(next!, params));
    }

    buildColor2<T>(
        object: object,
        color1: string,
        color2: string,
        getParams: () => T,
        apply: (color1: Value, color2: Value, params?: T) => void,
        update: (color1: ValueOrNone, color2: ValueOrNone, params: T) => void
    ): void {
        const colors = [color1, color2];
        // In `update` either colour may be undefined, so the callback has to check both, whereas
        // `apply` counts on having them.
        this.lvglBuild.buildColors(object as LVGLWidget, colors, getParams, ([a, b], params) => apply(a!, b!, params), ([a, b], params) => update(a, b, params));
    }

    genStateVar(id: string, type: string, name: string): string {
        return this.lvglBuild.genStateVar(id, type, name);
    }

    assingToStateVar(stateVariable: ValueOrNone, value: Value): void {
        // Without a variable there is nothing to remember, and no line is written.
        if (stateVariable !== undefined) this.lvglBuild.line(`${stateVariable} = ${value};`);
    }

    blockStart(start: string): void {
        // The line comes before the indentation here and after it in `blockEnd`, so both ends of
        // the block stand at the same depth. Calls have to come in pairs.
        this.lvglBuild.line(start);
        this.lvglBuild.indent();
    }

    blockEnd(end: string): void {
        this.lvglBuild.unindent();
        this.lvglBuild.line(end);
    }

    // What comes later

    addEventHandler(eventName: string, callback: (event: Value, changing: Value) => void): void {
        // `e` is the C name of the event, and the second argument is the variable that
        // `tickChangeStart` sets. Through `later` the handler looks up its object, as `obj` is
        // gone when the event arrives.
        this.lvglBuild.addEventHandler(this.widget, eventName, this.later(() => callback('e', 'tick_value_change_obj')));
    }

    postPageExecute(callback: () => void): void {
        // Runs after other widgets were handled, so `later` has to bring this one back.
        this.lvglBuild.postBuildAdd(this.later(callback));
    }

    postWidgetExecute(callback: () => void): void {
        // Needs no `later`: `endWidget` runs it while the widget is still the current one and
        // `obj` is in reach.
        this.afterWidget.push(callback);
    }
}
