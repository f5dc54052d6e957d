import type { LVGLCode, Value } from '../code/lvgl-code.ts';
import { isExpression, makeLvglExpressionProperty, type ValueKind } from '../properties/lvgl-expression-property.ts';
import type { LiteralInfo } from '../../../project/common/model/class-info.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { LVGLWidget } from './lvgl-widget.ts';

/* What widgets show that can be an expression: how such properties are declared, and how their objects follow them. */

/** The group of what only one kind of widget has. */
export const specific = { propertyGridGroup: 'specific' };
const LITERAL_OR_EXPRESSION: ValueKind[] = ['literal', 'expression'];
const TEXT_KINDS: ValueKind[] = ['literal', 'translated-literal', 'expression'];

type Options = Parameters<typeof makeLvglExpressionProperty>[4];

export const integerProperty = <Name extends string>(name: Name, options: Options = {}) =>
    makeLvglExpressionProperty(name, 'integer', 'input', LITERAL_OR_EXPRESSION, { ...specific, ...options });
export const assignableIntegerProperty = <Name extends string>(name: Name, options: Options = {}) =>
    makeLvglExpressionProperty(name, 'integer', 'assignable', LITERAL_OR_EXPRESSION, { ...specific, ...options });
export const textProperty = <Name extends string>(name: Name, options: Options = {}, expressionType = 'string') =>
    makeLvglExpressionProperty(name, expressionType, 'input', TEXT_KINDS, { ...specific, ...options });

export const numberProperty = <Name extends string>(name: Name, displayName?: string) => ({ name, type: PropertyType.Number, ...specific, ...(displayName && { displayName }) });
export const switchProperty = <Name extends string>(name: Name, displayName?: string) => ({
    name,
    type: PropertyType.Boolean,
    checkboxStyleSwitch: true,
    ...specific,
    ...(displayName && { displayName })
});
export const choiceProperty = <Name extends string>(name: Name, ids: Iterable<string>) => ({
    name,
    type: PropertyType.Enum,
    enumItems: [...ids].map(id => ({ id, label: id })),
    enumDisallowUndefined: true,
    ...specific
});
/** Parts of a widget that its properties list, not the tree of widgets. */
export const listProperty = <Name extends string>(name: Name, typeClass: QelObjectClass) => ({
    name,
    type: PropertyType.Array,
    typeClass,
    partOfNavigation: false,
    enumerable: false,
    hasExpressionProperties: true,
    defaultValue: [],
    ...specific
});
/** What the editor shows in place of an expression's value. */
export const previewProperty = <Name extends string>(name: Name, of: string) => ({
    name,
    type: PropertyType.String,
    ...specific,
    disabled: (widget: LVGLWidget) => !isExpression(widget, of)
});
export const colorLiteral = (): LiteralInfo => ({ type: PropertyType.ThemedColor });

const valueOf = (widget: LVGLWidget, name: string) => (widget as unknown as Record<string, unknown>)[name];
/** Whatever follows the number is ignored. */
const readInteger = (text: unknown): number | undefined => {
    const number = parseInt(String(text), 10);
    return Number.isNaN(number) ? undefined : number;
};

/** Changes something that is no change by the user. */
export function changeInTick(code: LVGLCode, change: () => void): void {
    code.tickChangeStart();
    change();
    code.tickChangeEnd();
}

interface BoundInteger {
    property: string;
    /** As messages name it: "Range min". */
    label: string;
    /** LVGL's function that answers the value. */
    getter: string;
    /** Where LVGL has no such function. */
    read?: (() => Value) | undefined;
    write(value: Value): void;
    writeLiteral?(value: number): void;
    /** The property with the value for the editor. */
    preview?: string;
    /** What LVGL makes of the value of an expression. */
    limit?(value: Value): Value;
    /** What the user changes goes back into the expression. */
    isAssigned?: boolean;
    /** An event after which the value can be another one, beside "VALUE_CHANGED". */
    changesWith?: string;
    /** Held back at this moment. */
    isBusy?(): Value;
}

/** Sets a number of the widget's object, and lets it follow if it is an expression. */
export function bindInteger(code: LVGLCode, widget: LVGLWidget, kind: string, bound: BoundInteger): void {
    const { property, label, getter, write, preview, limit = (value: Value) => value } = bound;
    const value = valueOf(widget, property);
    if (!isExpression(widget, property)) {
        // What an older file lacks is left to LVGL.
        if (value !== undefined && value !== null) (bound.writeLiteral ?? write)(Number(value));
        return;
    }
    const shown = preview && code.pageRuntime?.isEditor ? readInteger(valueOf(widget, preview)) : undefined;
    if (shown !== undefined) write(shown);
    const follow = () => {
        const next = limit(code.evalIntegerProperty('int32_t', 'new_val', value, `Failed to evaluate ${label} in ${kind} widget`));
        code.ifNotEqual(next, bound.read?.() ?? code.callObjectFunctionWithAssignment('int32_t', 'cur_val', getter), () =>
            changeInTick(code, () => write(next)));
    };
    code.addToTick(property, () => (bound.isBusy ? code.ifNot(bound.isBusy(), follow) : follow()));
    if (!bound.isAssigned) return;
    const assign = (target: Value) => {
        const changed = code.callFreeFunctionWithAssignment('int32_t', 'value', getter, target);
        code.assignIntegerProperty(property, value, changed, `Failed to assign ${label} in ${kind} widget`);
    };
    onUserChange(code, assign);
    if (bound.changesWith) onUserChange(code, assign, bound.changesWith);
}

/** The object that hears of an event. */
export const getTarget = (code: LVGLCode, event: Value): Value => code.callFreeFunctionWithAssignment('lv_obj_t *', 'ta', code.lv_event_get_target, event);

/** Runs when the user has changed the value of the object, and not when a tick has. */
export function onUserChange(code: LVGLCode, run: (target: Value) => void, eventName = 'VALUE_CHANGED'): void {
    code.addEventHandler(eventName, (event, changing) => {
        const target = getTarget(code, event);
        code.ifNotEqual(changing, target, () => run(target));
    });
}

interface BoundRange {
    /** The properties of the bounds, and how messages name them. */
    min: [property: string, label: string];
    max: [property: string, label: string];
    getMin: string;
    getMax: string;
    set: string;
    /** Where events follow a change of the range. */
    isGuarded?: boolean;
    /** What stands for a bound that isn't known yet. */
    defaults?: [min: number, max: number];
}

/** A bound is applied only while the lower one stays below the upper one. */
export function bindRange(code: LVGLCode, widget: LVGLWidget, kind: string, range: BoundRange): void {
    const { min, max, getMin, getMax, set, isGuarded, defaults: [defaultMin, defaultMax] = [0, 100] } = range;
    const literal = (name: string, otherwise: number) => (isExpression(widget, name) ? otherwise : Number(valueOf(widget, name) ?? otherwise));
    const [first, last] = [literal(min[0], defaultMin), literal(max[0], defaultMax)];
    const isKnown = !isExpression(widget, min[0]) || !isExpression(widget, max[0]);
    if (isKnown && (first !== 0 || last !== 100)) code.callObjectFunction(set, first, last);
    const follow = ([property, label]: [string, string], getter: string, apply: (value: Value) => void) => {
        if (!isExpression(widget, property)) return;
        code.addToTick(property, () => {
            const next = code.evalIntegerProperty('int32_t', 'new_val', valueOf(widget, property), `Failed to evaluate ${label} in ${kind} widget`);
            code.ifNotEqual(next, code.callObjectFunctionWithAssignment('int32_t', 'cur_val', getter), () => {
                if (isGuarded) changeInTick(code, () => apply(next));
                else apply(next);
            });
        });
    };
    const setRange = (from: Value, to: Value) => code.ifLess(from, to, () => code.callObjectFunction(set, from, to));
    follow(min, getMin, value => {
        const from = code.assign('int32_t', 'min', value);
        setRange(from, code.callObjectFunctionWithAssignment('int32_t', 'max', getMax));
    });
    follow(max, getMax, value => {
        const from = code.callObjectFunctionWithAssignment('int32_t', 'min', getMin);
        setRange(from, code.assign('int32_t', 'max', value));
    });
}
