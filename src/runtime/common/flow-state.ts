/*
 * Holds what views can watch of a running flow: its child flows, whether it has finished, its
 * error and its timeline position, and for each component the latest inputs and the execution
 * state. Component states are made when first asked for. The flow state is itself the context in
 * which expressions are evaluated, while properties, assignments and widget actions are passed on
 * to the runtime, which also supplies the id, the data context and the log.
 */
import { action, makeObservable, observable, type ObservableMap, observableRef, observableShallow } from 'mobx';
import { DataContext } from '../../flow/common/data-context.ts';
import { evalExpression, type Expression, type ExpressionContext } from '../../flow/common/expression/expression.ts';
import type { Component } from '../../pages/common/components/component.ts';
import type { FlowContext, FlowStateLike } from '../../pages/common/components/flow-context.ts';
import type { TypedValue } from '../../pages/common/drawing/property-values.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { LogItem, type LogItemType } from './logs/log-items.ts';
import type { RuntimeBase } from './runtime-base.ts';

/** One component within one running flow. */
export class ComponentState {
    /** What a component of the host keeps between its executions. */
    executionState: unknown = undefined;
    asyncState = false;
    /**
     * Not deep: a view hears of a new value for an input, not of changes inside the value.
     */
    private readonly inputs: ObservableMap<string, unknown> = observable.map(undefined, { deep: false });

    constructor(readonly component: Component) {
        makeObservable(this, { executionState: observableRef, asyncState: observable });
    }

    /**
     * Undefined as long as nothing has arrived, and also when undefined itself has arrived.
     */
    getInputValue(inputName: string): unknown {
        return this.inputs.get(inputName);
    }

    /** Those that can be written as JSON. */
    get inputValues(): Record<string, unknown> {
        // Each value is tried by itself, so one that can't be written doesn't cost the others.
        const values = [...this.inputs].filter(([, value]) => isWritable(value));
        return Object.fromEntries(values);
    }

    setInputData(inputName: string, value: unknown): void {
        this.inputs.set(inputName, value);
    }
}

/**
 * `JSON.stringify` answers undefined for undefined, functions and symbols, and throws for cycles
 * and bigints; both count as not writable.
 */
function isWritable(value: unknown): boolean {
    try {
        return JSON.stringify(value) !== undefined;
    } catch {
        return false;
    }
}

/** One running instance of a page or an action, as views see it. The engine has a `FlowState` of its own, which does the work. */
export class FlowState implements FlowStateLike, ExpressionContext {
    readonly id: string;
    flowStates: FlowState[] = [];
    /** The engine's number; interpreted flows have none. */
    flowStateIndex?: number;
    isFinished = false;
    error: string | undefined = undefined;
    timelinePosition = 0;
    readonly dataContext: DataContext;
    /**
     * A plain map: views aren't told when a component gets its first state.
     */
    private readonly componentStates = new Map<Component, ComponentState>();

    constructor(
        readonly runtime: RuntimeBase,
        readonly flow: Flow,
        readonly parentFlowState?: FlowState,
        /** The component of the parent that has started this flow. */
        readonly component?: Component
    ) {
        this.id = runtime.makeFlowStateId();
        this.dataContext = runtime.dataContext.createWithLocalVariables(flow.userPropertiesAndLocalVariables);
        // `flowStateIndex` isn't among these, so setting it updates no view. The list of children
        // is shallow because each child makes its own fields observable.
        makeObservable(this, {
            flowStates: observableShallow,
            isFinished: observable,
            error: observable,
            timelinePosition: observable,
            addChild: action
        });
    }

    get projectStore(): ProjectStore {
        return this.runtime.projectStore;
    }

    get flowState(): this {
        return this;
    }

    /** @contract */
    get expressionContext(): ExpressionContext {
        return this;
    }

    get isRunning(): boolean {
        return !this.isFinished;
    }

    /**
     * The constructor doesn't do this: whoever makes a child has to add it to its parent's list.
     */
    addChild(flowState: FlowState): void {
        this.flowStates.push(flowState);
    }

    /**
     * Finished children can still be in the list, so they are passed over. If several of one
     * component are running, the one added first is the answer.
     */
    getFlowStateByComponent(component: Component): FlowState | undefined {
        return this.flowStates.find(flowState => flowState.component === component && !flowState.isFinished);
    }

    /**
     * Asking is enough to create the state, so `getInputValue` and `getComponentExecutionState`
     * also make a component appear in `usedComponentStates`.
     */
    getComponentState(component: Component): ComponentState {
        let state = this.componentStates.get(component);
        if (!state) this.componentStates.set(component, (state = new ComponentState(component)));
        return state;
    }

    get usedComponentStates(): ComponentState[] {
        return [...this.componentStates.values()];
    }

    getInputValue(component: Component, inputName: string): unknown {
        return this.getComponentState(component).getInputValue(inputName);
    }

    getBitmapName(number: number): string | undefined {
        return this.runtime.getBitmapName(number);
    }

    getComponentExecutionState(component: Component): unknown {
        return this.getComponentState(component).executionState;
    }

    /**
     * A failure ends as undefined and isn't logged here, so callers can't tell it from an
     * expression whose value is undefined.
     */
    evalExpression(component: Component, expression: Expression): unknown {
        try {
            // This is the imported function, not a call of the method itself.
            return evalExpression(this, component, expression);
        } catch {
            return undefined;
        }
    }

    evalProperty(flowContext: FlowContext, object: QelObject, propertyName: string): TypedValue | undefined {
        return this.runtime.evalPropertyWithType(flowContext, object as Component, propertyName);
    }

    assignProperty(flowContext: FlowContext, component: Component, propertyName: string, value: unknown): boolean {
        return this.runtime.assignProperty(flowContext, component, propertyName, value);
    }

    executeWidgetAction(flowContext: FlowContext, widget: Component, eventName: string, value: unknown, valueType: string): void {
        this.runtime.executeWidgetAction(flowContext, widget, eventName, value, valueType);
    }

    /**
     * The item refers to this flow state, which therefore stays in memory while the log keeps the
     * item.
     */
    log(type: LogItemType, message: string, component?: Component): void {
        this.runtime.logs.addLogItem(new LogItem(type, message, { flowState: this, component }));
    }
}
