import { makeSliderActionParamsValue, SLIDER_CHANGE_EVENT_STRUCT_NAME } from '../../../flow/common/types/system-structures.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import { getAnyValue } from '../../../pages/common/drawing/property-values.ts';
import type { Widget } from '../../../pages/common/widgets/widget.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';

/** What a widget shows. In projects without flows it names a variable. */
export function getData(flowContext: FlowContext, widget: Widget, defaultValue: unknown): unknown {
    if (hasFlowSupport(widget)) return getAnyValue(flowContext, widget, 'data', defaultValue);
    return (widget.data && flowContext.dataContext.get(widget.data)) ?? defaultValue;
}

/** While a widget runs and its value isn't known yet it looks hollow: what it shows then is no value. */
export function noValueClass<Owner extends Widget>(flowContext: FlowContext, widget: Owner, property: keyof Owner & string): string | false {
    const isBound = flowContext.flowState !== undefined && Boolean(widget[property]);
    return isBound && getAnyValue(flowContext, widget, property, undefined) === undefined && 'no-value';
}

export interface Change<Value> {
    /** The property that takes the value, where the widget has set it. */
    property?: string;
    event: string;
    /** What the event carries. */
    structure: string;
    makeValue(flowContext: FlowContext, value: Value): unknown;
}

/**
 * Tells a running flow what the user has done: first the new value, then the event. In the editor nothing happens. Answers false for a
 * value that the widget's variable can't take.
 */
export function report<Value>(flowContext: FlowContext, widget: Widget, value: Value, { property, event, structure, makeValue }: Change<Value>, written: unknown = value): boolean {
    const { flowState } = flowContext;
    if (!flowState?.isRunning) return true;
    const isBound = property && (widget as unknown as Record<string, unknown>)[property];
    const isTaken = !isBound || flowState.assignProperty(flowContext, widget, property, written);
    flowState.executeWidgetAction(flowContext, widget, event, makeValue(flowContext, value), `struct:${structure}`);
    return isTaken;
}

/** What fields and sliders tell of a number that the user changes. */
export const numberChange = { property: 'value', event: 'ON_CHANGE', structure: SLIDER_CHANGE_EVENT_STRUCT_NAME, makeValue: makeSliderActionParamsValue };
