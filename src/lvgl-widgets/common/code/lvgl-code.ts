import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import type { Project } from '../../../project/common/project/project.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { ValueKind } from '../properties/lvgl-expression-property.ts';
import type { LVGLPageRuntime } from '../pages/lvgl-page-runtime.ts';
import type { LVGLWidget } from '../widgets/lvgl-widget.ts';

/** A number for an engine, an expression in generated C. Widgets pass values on and never look into them. */
export type Value = number | string;
export type ValueOrNone = Value | undefined;

/** What widgets ask of the generator of C beyond what they say to every `LVGLCode`. */
export interface CodeGenerator {
    /** An expression that leads to the object of another widget. */
    getLvglObjectAccessor(widget: LVGLWidget): Value;
    /** Lets the ticks of a meter of version 8 have the texts that the expression gives. */
    labelMeterTicks(propertyName: string): void;
}

/**
 * What widgets say about their LVGL objects: how they are made, and how they follow expressions. Each widget says it once, in
 * `toLVGLCode`; a preview does it at once, and a generator of C writes it down.
 *
 * `type` and `name` are those of a variable in C. Functions have the names of the newest version: others are looked up.
 */
export interface LVGLCode {
    readonly project: Project;
    /** Present in previews and running projects. */
    readonly pageRuntime?: LVGLPageRuntime | undefined;
    /** Present while C is written. */
    readonly lvglBuild?: CodeGenerator | undefined;
    readonly isV9: boolean;
    /** Whether the project's LVGL is of this version or a newer one. */
    isFrom(version: LvglVersion): boolean;
    readonly hasFlowSupport: boolean;
    readonly flowState: Value;
    /** The function that answers the object that hears of an event, which may have begun at one inside it. */
    readonly lv_event_get_target: string;

    startWidget(widget: LVGLWidget, parentObject?: number): void;
    endWidget(): void;

    // Values

    constant(name: string): Value;
    /** Stays for as long as the object that it is given to. */
    stringLiteral(text: string): Value;
    /** What a text property shows at first. */
    stringProperty(kind: ValueKind, value: unknown, previewValue?: unknown, nonEmpty?: boolean): Value;
    color(color: Value): Value;
    image(bitmapName: string | undefined): Value;
    /** 0 when there is no such font. */
    font(name: string): Value;
    /** A list that stays. The type is that of its elements in C. */
    array(type: string, name: string, values: readonly Value[]): Value;
    or(...values: Value[]): Value;
    /** The value, or the bound that it lies beyond. In C it has to be a variable, which changes. */
    clamp(value: Value, min: Value, max: Value): Value;
    /** A style that stays as long as the object, with values as the style editor stores them. */
    createStyle(owner: QelObject, name: string, values: { readonly [property: string]: unknown }): Value;
    readonly objectAccessor: Value;

    // Objects

    createScreen(): void;
    createObject(createFunction: string, ...args: Value[]): void;
    createObjectWithoutPosAndSize(createFunction: string, ...args: Value[]): void;
    /** Takes an object that LVGL has made itself, inside the parent or inside the parent's parent. */
    getObject(getter: string, ...args: Value[]): void;
    getParentObject(getter: string, ...args: Value[]): void;
    /** Makes inside the object what stands on the page, which has a flow of its own there. */
    createUserWidget(page: Page): void;

    // Calls: on the widget's object, or free. Those with a name keep the result.

    callObjectFunction(name: string, ...args: Value[]): Value;
    callObjectFunctionWithAssignment(type: string, name: string, fn: string, ...args: Value[]): Value;
    callObjectFunctionWithAssignmentToStateVar(id: string, type: string, name: string, fn: string, ...args: Value[]): Value;
    callObjectFunctionInline(fn: string, ...args: Value[]): Value;
    callFreeFunction(fn: string, ...args: Value[]): Value;
    callFreeFunctionWithAssignment(type: string, name: string, fn: string, ...args: Value[]): Value;
    callFreeFunctionInline(fn: string, ...args: Value[]): Value;

    // Expressions, while a tick or an event is handled

    evalTextProperty(type: string, name: string, expression: unknown, errorMessage: string): Value;
    evalIntegerProperty(type: string, name: string, expression: unknown, errorMessage: string): Value;
    evalUnsignedIntegerProperty(type: string, name: string, expression: unknown, errorMessage: string): Value;
    evalBooleanProperty(type: string, name: string, expression: unknown, errorMessage: string): Value;
    /** The texts of an array, each in a line. */
    evalStringArrayPropertyAndJoin(type: string, name: string, expression: unknown, errorMessage: string): Value;
    assignIntegerProperty(propertyName: string, expression: unknown, value: Value, errorMessage: string): void;
    assignBooleanProperty(propertyName: string, expression: unknown, value: Value, errorMessage: string): void;
    assignStringProperty(propertyName: string, expression: unknown, value: Value, errorMessage: string): void;

    /** Runs the callback again and again while the page is shown. */
    addToTick(propertyName: string, callback: () => void): void;
    addToTickMulti(items: { propertyName: string; callback(): Value }[], combine: (values: ValueOrNone[]) => void): void;
    /** What the tick changes between these two is no change that the user has made. */
    tickChangeStart(): void;
    tickChangeEnd(): void;

    // Conditions

    assign(type: string, name: string, value: Value): Value;
    if(condition: Value, then: () => void, otherwise?: () => void): void;
    ifNot(condition: Value, then: () => void): void;
    ifStringNotEqual(a: Value, b: Value, then: () => void): void;
    ifLess(a: Value, b: Value, then: () => void): void;
    ifNotEqual(a: Value, b: Value, then: () => void): void;

    /** Sets a colour now, and again whenever the theme changes it. */
    buildColor<T>(object: object, color: string, getParams: () => T, apply: (color: Value, params?: T) => void, update: (color: Value, params: T) => void): void;
    buildColor2<T>(
        object: object,
        color1: string,
        color2: string,
        getParams: () => T,
        apply: (color1: Value, color2: Value, params?: T) => void,
        update: (color1: ValueOrNone, color2: ValueOrNone, params: T) => void
    ): void;
    /** Keeps a part of an object, such as the needle of a meter, for later changes. */
    genStateVar(id: string, type: string, name: string): ValueOrNone;
    assingToStateVar(stateVariable: ValueOrNone, value: Value): void;
    blockStart(text: string): void;
    blockEnd(text: string): void;

    /** `changing` is the object that a tick is changing at this moment. */
    addEventHandler(eventName: string, callback: (event: Value, changing: Value) => void): void;
    postPageExecute(callback: () => void): void;
    postWidgetExecute(callback: () => void): void;
}
