import type { EngineObserver } from '../run/engine-observer.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';

/** Keeps what tests look at of a run. */
export class RunRecorder implements EngineObserver {
    readonly logs: string[] = [];
    /** Component and message of an error that ended the run. */
    error?: { component: FlowComponent; message: string };
    runningFlows = 0;

    onFlowStarted(): void {
        this.runningFlows++;
    }

    onFlowFinished(): void {
        this.runningFlows--;
    }

    onFlowError(_state: FlowState, component: FlowComponent, message: string): void {
        this.error = { component, message };
    }

    onLog(_type: unknown, _state: FlowState, _component: FlowComponent, message: string): void {
        this.logs.push(message);
    }

    onAsyncChanged(): void {}
    onComponentStateChanged(): void {}
    onTimelineMoved(): void {}

    onPageShown(): void {}
    onStopped(): void {}
}
