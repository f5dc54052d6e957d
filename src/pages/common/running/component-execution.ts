import type { QelObjectClass } from '../../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { Component } from '../components/component.ts';

/**
 * What a component does that the engine can't do itself: it talks to files, instruments, networks and the page. The engine calls it
 * when a line reaches the component and goes on at once, so it reads its inputs first and finishes later if it must wait.
 */
export type ExecuteComponent = (context: ComponentExecution) => void;

export interface ComponentExecution {
    /** The project that runs. */
    readonly projectStore: ProjectStore;
    readonly flowStateIndex: number;
    getFlowIndex(): number;
    getComponentIndex(): number;
    /** A value of the component's own that lives until the flow ends; `onDestroy` is called then. */
    getComponentExecutionState<T extends HostState>(): T | undefined;
    setComponentExecutionState(state: HostState | undefined): void;

    /** What `buildFlowComponentSpecific` wrote, by its place there. */
    getUint8Param(offset: number): number;
    getUint32Param(offset: number): number;
    getStringParam(offset: number): string;
    getExpressionListParam(offset: number): unknown[];
    getListParamSize(offset: number): number;
    evalListParamElementExpression(
        listOffset: number,
        elementIndex: number,
        expressionOffset: number,
        errorMessage: string,
        expectedTypes?: string | readonly string[]
    ): unknown;

    getInputValue(inputName: string, expectedTypes?: readonly string[]): unknown;
    clearInputValue(inputName: string): void;
    evalProperty(propertyName: string, expectedTypes?: string | readonly string[]): any;
    setPropertyField(propertyName: string, fieldName: string, value: unknown): void;
    assignProperty(propertyName: string, value: unknown, iterators?: readonly number[]): void;
    /** Whether anything receives what the output sends. */
    isOutputUsed(outputName: string): boolean;
    getOutputType(outputName: string): { kind: string; valueType: string } | undefined;
    propagateValue(outputName: string, value: unknown): void;
    /** Gives a part of a large value the form that flows work with. It costs no time any more when the whole is sent. */
    preparePart(outputName: string, part: unknown): unknown;
    /**
     * Sends one of many values. Inputs hold the last that has come, so the next may only follow when this completes: the flow has taken it.
     */
    passOn(outputName: string, value: unknown): Promise<void>;
    propagateValueThroughSeqout(): void;

    /** The flow waits for the component until `endAsyncExecution` of the answer is called. */
    startAsyncExecution(): ComponentExecution;
    endAsyncExecution(): void;
    /** Calls `release` when the run ends, whichever flow is over before. The answer takes that back. */
    own(release: () => void): () => void;
    executeCallAction(flowIndex: number): void;
    /** Starts a user action that handles an event, with what has happened as its first argument. Completes as `passOn` does. */
    callHandler(flowIndex: number, value: unknown, valueType: string): Promise<void>;
    /** The flow of a user action of the project; nothing for one that isn't there or isn't a flow. */
    findActionFlowIndex(actionName: string): number | undefined;
    /** The number by which flows pass the widget on; nothing when it has been given out already. */
    newWidgetHandle(): number | undefined;
    /** The running widget to which such a number belongs. */
    getWidgetHandleInfo(handle: number): { flowStateIndex: number; componentIndex: number } | undefined;
    /** What such a widget lets flows do with it; nothing before it has run. */
    getWidgetState<T extends HostState>(handle: number): T | undefined;
    logInfo(text: string): void;
    throwError(text: string): void;
}

export interface HostState {
    onDestroy?(): void;
}

const executions = new WeakMap<QelObjectClass, ExecuteComponent>();

/** Tells how components of a class run. Registered where the code may run: what needs the page or the main process, in `browser/`. */
export function registerExecution<T extends Component>(componentClass: abstract new () => T, execute: ExecuteComponent): void {
    executions.set(componentClass as unknown as QelObjectClass, execute);
}

type PrepareComponents = (components: Component[]) => Promise<void>;

const preparations = new Map<QelObjectClass, PrepareComponents>();

/** Tells what components of a class need before a run begins. */
export function registerPreparation<T extends Component>(componentClass: abstract new () => T, prepare: (components: T[]) => Promise<void>): void {
    preparations.set(componentClass as unknown as QelObjectClass, prepare as never);
}

export const needsPreparation = (componentClass: QelObjectClass): boolean => preparations.has(componentClass);

/** Completes when the components of a project that is about to run are ready. */
export async function prepareComponents(components: readonly Component[]): Promise<void> {
    await Promise.all([...preparations].map(([type, prepare]) => prepare(components.filter(component => component.constructor === type))));
}

export function getExecution(componentClass: QelObjectClass): ExecuteComponent | undefined {
    for (let type = componentClass; type; type = Object.getPrototypeOf(type)) {
        const execute = executions.get(type);
        if (execute) return execute;
    }
    return undefined;
}
