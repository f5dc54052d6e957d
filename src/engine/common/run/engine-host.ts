import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { FlowComponent, Line } from './flow-component.ts';
import type { FlowState } from './flow-state.ts';

export interface InstrumentLineOptions {
    isQuery: boolean;
    /** In milliseconds; without them the connection's own hold. */
    timeout?: number | undefined;
    delay?: number | undefined;
}

/** What an engine asks of whoever runs it. */
export interface EngineHost {
    /** The project that runs, for the components that the host executes. */
    readonly projectStore?: ProjectStore;
    /** Runs a component that the engine doesn't know itself. The name is that of its class, where the component's number is the same in all builds. */
    executeComponent(state: FlowState, component: FlowComponent, className?: string): void;
    /** The field of an object whose type isn't a structure, by its number or name. */
    getObjectField(object: object, valueType: string | undefined, field: number | string): unknown;
    getSystemConstant(name: string): unknown;
    /** The pages are written from right to left, or no longer. */
    setDirection?(isRTL: boolean): void;
    setColorTheme?(name: string): void;
    /** Sends a command line to an instrument that a flow holds. A query completes with its answer. */
    sendToInstrument?(instrument: unknown, line: string, options: InstrumentLineOptions): Promise<unknown>;
    /** What a component kept in a flow that has ended. */
    releaseComponentState(state: unknown): void;
    /** No flow holds the object any more. */
    releaseObject(object: object, valueType: string): void;
}

/** Decides, while a debugger is there, whether the first waiting step may be taken. */
export type Gate = (state: FlowState, line: Line) => boolean;
