import type { Engine } from '../run/engine.ts';
import type { Line } from '../run/flow-component.ts';
import type { FlowState } from '../run/flow-state.ts';
import { DebuggerState, MessageReader, MessagesFromDebugger as From } from './protocol.ts';
import type { Reporter } from './reporter.ts';

/** Does what the debugger asks of an engine: holds it, lets it take single steps, and stops it at breakpoints. */
export class EngineDebugger {
    private readonly reader = new MessageReader();
    private state = DebuggerState.DEBUGGER_STATE_PAUSED;
    private isDebugging = false;
    /** Something may have run. */
    hasBegun = false;
    /** The step before which the user resumes goes on, whether it has a breakpoint or not: that is where he is already. */
    private isGoingOn = false;

    /** An engine waits until it is resumed. */
    constructor(
        private readonly engine: Engine,
        private readonly reporter: Reporter
    ) {
        engine.gate = () => false;
        reporter.reportState(this.state);
        reporter.onEngineStopped = () => this.enter(DebuggerState.DEBUGGER_STATE_STOPPED);
    }

    get isPaused(): boolean {
        return this.state === DebuggerState.DEBUGGER_STATE_PAUSED;
    }

    /** The run is about to end: what is held never comes, and nothing is held from now on. */
    letGo(): void {
        const { queue, tracer } = this.engine;
        while (this.isPaused && queue.length > 0) {
            queue.removeFirst();
            tracer?.onStepRemoved();
        }
        this.isDebugging = false;
        this.enter(DebuggerState.DEBUGGER_STATE_RESUMED);
        this.setGate();
    }

    /** Takes complete messages and parts of them. */
    receive(text: string): void {
        for (const [code, ...fields] of this.reader.read(text)) this.handle(Number(code), fields.map(Number));
    }

    private handle(code: From, [first = 0, second = 0]: number[]): void {
        if (this.state === DebuggerState.DEBUGGER_STATE_STOPPED) return;
        switch (code) {
            case From.MESSAGE_FROM_DEBUGGER_RESUME:
                if (this.isPaused) this.isGoingOn = this.engine.queue.length > 0;
                return this.enter(DebuggerState.DEBUGGER_STATE_RESUMED);
            case From.MESSAGE_FROM_DEBUGGER_PAUSE:
                return this.enter(DebuggerState.DEBUGGER_STATE_PAUSED);
            case From.MESSAGE_FROM_DEBUGGER_SINGLE_STEP:
                return this.takeStep();
            case From.MESSAGE_FROM_DEBUGGER_ADD_BREAKPOINT:
            case From.MESSAGE_FROM_DEBUGGER_ENABLE_BREAKPOINT:
            case From.MESSAGE_FROM_DEBUGGER_REMOVE_BREAKPOINT:
            case From.MESSAGE_FROM_DEBUGGER_DISABLE_BREAKPOINT: {
                const component = this.engine.getFlow(first)?.components[second];
                const isActive = code === From.MESSAGE_FROM_DEBUGGER_ADD_BREAKPOINT || code === From.MESSAGE_FROM_DEBUGGER_ENABLE_BREAKPOINT;
                if (component) component.hasBreakpoint = isActive;
                return;
            }
            case From.MESSAGE_FROM_DEBUGGER_MODE:
                this.isDebugging = first === 1;
                return this.setGate();
        }
    }

    private enter(state: DebuggerState): void {
        if (state === this.state) return;
        this.state = state;
        this.hasBegun = true;
        this.setGate();
        this.reporter.reportState(state);
    }

    /** Exactly one component runs, whether it has a breakpoint or not. */
    private takeStep(): void {
        if (!this.isPaused || this.engine.queue.length === 0) return;
        this.enter(DebuggerState.DEBUGGER_STATE_SINGLE_STEP);
        this.engine.gate = undefined;
        this.engine.runSteps(1);
        if (!this.engine.isStopped) this.enter(DebuggerState.DEBUGGER_STATE_PAUSED);
    }

    /** The engine asks before each step only while that can matter: it costs time. */
    private setGate(): void {
        if (this.isPaused) this.engine.gate = () => false;
        else this.engine.gate = this.isDebugging ? (_state: FlowState, line: Line) => this.mayPass(line) : undefined;
    }

    private mayPass({ target }: Line): boolean {
        const { isGoingOn } = this;
        this.isGoingOn = false;
        if (isGoingOn || !target.hasBreakpoint) return true;
        this.enter(DebuggerState.DEBUGGER_STATE_PAUSED);
        return false;
    }
}
