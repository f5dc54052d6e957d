/*
 * Runs a project by exchanging debugger messages with an engine. Commands such as resume, pause
 * and single step are only sent; the state machine moves when the engine reports its new state
 * through onEngineStateChanged. Steps over and out are made here out of single steps: at each
 * reported pause continueStep compares the front of the queue with the task where the step began,
 * and either sends another step or shows where the run stands. setAssetMap has to come before
 * anything that turns engine numbers into flows, components or values.
 */
import { action, runInAction } from 'mobx';
import { delay } from '../../../base/common/delay.ts';
import { messageOf } from '../../../base/common/error-message.ts';
import type { AssetMap } from '../../../build/common/assets/asset-map.ts';
import { type BuiltAssets, buildAssets } from '../../../build/common/build-assets.ts';
import { loadImages } from '../../../build/common/image/bitmap-records.ts';
import { DebuggerState, MessagesFromDebugger as From, writeMessage } from '../../../engine/common/debugger/protocol.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { Message, MessageType } from '../../../project/common/model/message.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import type { FlowState } from '../flow-state.ts';
import type { QueueTask } from '../queue-task.ts';
import { BUILD_ERROR } from '../run-modes.ts';
import { RuntimeBase, type SingleStepMode, StateMachineAction } from '../runtime-base.ts';
import type { DebuggerConnectionBase } from './debugger-connection.ts';
import { RunMap } from './run-map.ts';
import { ValueHolders } from './value-holders.ts';

/**
 * The stopped state has no entry, because onEngineStateChanged ends the run before it looks here.
 */
const REQUESTS: Partial<Record<DebuggerState, StateMachineAction>> = {
    [DebuggerState.DEBUGGER_STATE_RESUMED]: StateMachineAction.RUN,
    [DebuggerState.DEBUGGER_STATE_PAUSED]: StateMachineAction.PAUSE,
    [DebuggerState.DEBUGGER_STATE_SINGLE_STEP]: StateMachineAction.SINGLE_STEP
};

/** A project that an engine runs which speaks the language of the debugger: in this page, or in an instrument. */
export abstract class DebuggedRuntime extends RuntimeBase {
    debuggerConnection: DebuggerConnectionBase | undefined;
    /**
     * When set, the connection sends a resume as soon as it is open, so the engine doesn't wait
     * for the user.
     */
    resumeAtStart = false;
    /** The engine hasn't said yet that it goes on. */
    private isResuming = false;
    /**
     * True while a step over or out has left the queue empty. The next task that arrives then
     * carries the step on instead of ending it.
     */
    private isStepWaiting = false;
    /**
     * Unset until setAssetMap is called, as is debuggerValues.
     */
    runMap!: RunMap;
    debuggerValues!: ValueHolders;
    /** The flows that run, by the numbers of the engine. */
    readonly flowStateMap = new Map<number, FlowState>();

    /** A project with errors isn't run: the user finds them in the Output section. */
    protected async build(form: 'plain' | 'compressed'): Promise<BuiltAssets | undefined> {
        const output = this.projectStore.outputSectionsStore.getSection(Section.OUTPUT);
        output.clear();
        const project = this.projectStore.project!;
        // The user sees first that a run begins.
        await delay(0);
        await loadImages(project, 'buildAssets');
        // The run may have been stopped during either of the two waits above, and then nothing may
        // be built or reported.
        if (this.isStopped) return undefined;
        try {
            const built = buildAssets(project, form);
            if (output.numWarnings > 0) this.showOutput();
            // Errors that the build only writes to the section count as much as a thrown one: both
            // end at the stop below. Warnings open the output but let the run go on.
            if (output.numErrors === 0) return built;
        } catch (error) {
            output.messages.push(new Message(MessageType.ERROR, `Module build error: ${messageOf(error)}`));
        }
        this.stopRuntimeWithError(BUILD_ERROR);
        this.leave();
        return undefined;
    }

    /** What happens now comes of a step that the user takes. */
    get isHeld(): boolean {
        // Between the sending of a resume and the engine's answer the state still says paused.
        // isResuming covers that gap, so tasks that arrive in it aren't taken for results of a
        // step.
        return (this.isPaused || this.isSingleStep) && !this.isResuming;
    }

    override getBitmapName(number: number): string | undefined {
        // Bitmap numbers begin at 1, so number 1 reads entry 0, and 0 gives undefined.
        return this.runMap.assetMap.bitmaps[number - 1];
    }

    protected setAssetMap(map: AssetMap): void {
        this.runMap = new RunMap(this.projectStore.project!, map);
        // Ids can be resolved to objects only where the engine shares this page. Without
        // getObject, an object is read as a text such as "json (id=5)".
        this.debuggerValues = new ValueHolders({ types: map.types, getObject: this.hasEngineObjects ? id => this.getEngineObject(id) : undefined });
    }

    /** Whether the objects that the engine names by ids are in this page. */
    protected get hasEngineObjects(): boolean {
        return false;
    }

    getEngineObject(_id: number): unknown {
        return undefined;
    }

    getFlowIndex(flowState: FlowState): number {
        return this.runMap.getFlowIndex(flowState.flow);
    }

    onEngineStateChanged(state: DebuggerState): void {
        // Whatever state is reported, the engine has answered, so a pending resume is over.
        this.isResuming = false;
        if (state === DebuggerState.DEBUGGER_STATE_STOPPED) return this.end();
        this.transition(REQUESTS[state]!);
        // Each pause is where an unfinished step over or out decides whether to go on.
        if (this.isPaused) this.continueStep();
    }

    onFlowStateFinished(_flowState: FlowState): void {
        this.cleanupFlowStates();
    }

    protected send(code: From, ...fields: number[]): void {
        this.debuggerConnection?.sendMessageFromDebugger(writeMessage(code, ...fields));
    }

    toggleDebugger(): void {
        if (this.isDebuggerActive) {
            // Resuming comes before the flag is cleared, because resume shows the selected page
            // only while the debugger is active.
            if (this.isPaused) this.resume();
            action(() => (this.isDebuggerActive = false))();
        } else this.pause();
        this.onDebuggerActiveChanged();
    }

    resume(): void {
        // A step that was under way is given up. Otherwise the next pause, perhaps at a breakpoint
        // much later, would be taken for a part of it.
        this.singleStepQueueTask = undefined;
        this.isStepWaiting = false;
        this.isResuming = true;
        this.send(From.MESSAGE_FROM_DEBUGGER_RESUME);
        if (this.isDebuggerActive && this.selectedPage) this.showComponent(this.selectedPage);
    }

    pause(): void {
        if (!this.isPaused) this.send(From.MESSAGE_FROM_DEBUGGER_PAUSE);
        action(() => (this.isDebuggerActive = true))();
    }

    /** Whoever begins to debug looks at the flow first. */
    protected onDebuggerActiveChanged(): void {
        const { uiStateStore } = this.projectStore;
        if (uiStateStore && this.isDebuggerActive) runInAction(() => (uiStateStore.pageRuntimeFrontFace = false));
        this.send(From.MESSAGE_FROM_DEBUGGER_MODE, this.isDebuggerActive ? 1 : 0);
    }

    /**
     * With a mode, a new step begins and the front task is remembered as its origin. Without one,
     * as continueStep calls it, the origin and mode stay and just one more step is sent. If the
     * queue is empty at the start there is no origin, and the step ends at the next pause.
     */
    runSingleStep(mode?: SingleStepMode): void {
        if (mode) {
            this.singleStepMode = mode;
            this.singleStepQueueTask = this.queue[0];
        }
        this.send(From.MESSAGE_FROM_DEBUGGER_SINGLE_STEP);
    }

    /** Step by step until the goal of the mode is reached, or a breakpoint: "over" lets a called action end, "out" the flow itself. */
    private continueStep(): void {
        const { singleStepQueueTask: task, singleStepMode } = this;
        if (!task) return this.showNext();
        const [next] = this.queue;
        // A flow may wait for something within the step.
        this.isStepWaiting = !next && singleStepMode !== 'step-into';
        if (this.isStepWaiting) return this.showNext();
        // Walks up the parents of a flow state. A flow state counts as inside itself, which is why
        // stepping over needs a separate test for inequality.
        const isInside = (flowState: FlowState | undefined, outer: FlowState): boolean => {
            while (flowState && flowState !== outer) flowState = flowState.parentFlowState;
            return flowState === outer;
        };
        // Say a step over begins in flow F at a component that calls action G. While the front
        // task belongs to G, it is below F and stepping goes on; once it belongs to F again, the
        // step is done. A step out that begins in G goes on while G is unfinished and the front
        // task is in G or in something G called, and ends at the first task of F.
        const isBelow = next && next.flowState !== task.flowState && isInside(next.flowState, task.flowState);
        const goesOn =
            next !== undefined &&
            (singleStepMode === 'step-over' ? isBelow : singleStepMode === 'step-out' && !task.flowState.isFinished && isInside(next.flowState, task.flowState));
        // An enabled breakpoint on the next component ends the step early, with the run held in
        // front of it.
        if (goesOn && !this.projectStore.uiStateStore?.isBreakpointEnabledForComponent(next.component)) return this.runSingleStep();
        this.singleStepQueueTask = undefined;
        this.showNext();
    }

    override pushTask(task: Omit<QueueTask, 'id'>): void {
        // The task is in the queue before the length is checked, so a length of 1 means that the
        // queue was empty. Later tasks don't change what comes next.
        super.pushTask(task);
        // A delay may end while the run is held.
        if (!this.isHeld || this.queue.length > 1) return;
        // A waiting step judges the new task as it would after a pause: it may send another step
        // or end here.
        if (this.isStepWaiting) this.continueStep();
        else if (!this.singleStepQueueTask) this.showNext();
    }

    /** Where the run is held is where the user wants to look. */
    private showNext(): void {
        if (this.isDebuggerActive) this.selectQueueTask(this.queue[0]);
    }

    private sendBreakpoint(code: From, component: Component): void {
        if (!this.debuggerConnection) return;
        const { flowIndex, componentIndex } = this.runMap.findComponentInSourceMap(component);
        // A component outside the build has no number that the engine would know, so its
        // breakpoint is logged and not sent.
        if (componentIndex < 0) console.error('UNEXPECTED!', component);
        else this.send(code, flowIndex, componentIndex);
    }

    override onBreakpointAdded(component: Component): void {
        this.sendBreakpoint(From.MESSAGE_FROM_DEBUGGER_ADD_BREAKPOINT, component);
    }

    override onBreakpointRemoved(component: Component): void {
        this.sendBreakpoint(From.MESSAGE_FROM_DEBUGGER_REMOVE_BREAKPOINT, component);
    }

    override onBreakpointEnabled(component: Component): void {
        this.sendBreakpoint(From.MESSAGE_FROM_DEBUGGER_ENABLE_BREAKPOINT, component);
    }

    override onBreakpointDisabled(component: Component): void {
        this.sendBreakpoint(From.MESSAGE_FROM_DEBUGGER_DISABLE_BREAKPOINT, component);
    }

    protected cleanup(): void {
        // A run can end before setAssetMap has made the holders, for instance when the build
        // fails.
        this.debuggerValues?.clear();
        this.flowStateMap.clear();
    }
}
