import { type EngineObserver, LogType } from '../run/engine-observer.ts';
import type { FlowComponent } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';

/** Keeps what tests look at of a run. */
export class RunRecorder implements EngineObserver {
    readonly logs: string[] = [];
    /** What went to instruments, and came from them. */
    readonly scpi: string[] = [];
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

    onLog(type: LogType, _state: FlowState, _component: FlowComponent, getMessage: () => string): void {
        (type === LogType.SCPI ? this.scpi : this.logs).push(getMessage());
    }

    onAsyncChanged(): void {}
    onComponentStateChanged(): void {}
    onTimelineMoved(): void {}

    onPageShown(): void {}
    onStopped(): void {}
}
