/*
 * Runs a compiled program in the simulator and connects it with the display and the debugger. The
 * work of the simulator comes in pieces: runFor() takes them one by one within a slice of time,
 * and can hold before a component whenever a piece names one. The first work is the simulator's
 * init(), and after that each tick starts new work with one pointer sample. While held, the work
 * stays where it is and the device's clock stands still, until goOn() wakes the loop again.
 */
import { action, runInAction } from 'mobx';
import { messageOf } from '../../../base/common/error-message.ts';
import type { DisplayInput, PointerSample } from '../../../engine/common/display/display-input.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import { reportError } from '../../../project/common/dialogs/project-dialogs.ts';
import { Section } from '../../../project/common/messages/output-sections.ts';
import { RuntimeType } from '../../../project/common/project/project-types.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { RunningDisplay } from '../../../runtime/common/display/running-display.ts';
import { FlowState } from '../../../runtime/common/flow-state.ts';
import { executeComponentLogItem } from '../../../runtime/common/logs/log-items.ts';
import { BUILD_ERROR, registerRuntime } from '../../../runtime/common/run-modes.ts';
import { RuntimeBase, StateMachineAction } from '../../../runtime/common/runtime-base.ts';
import { MainLoop } from '../../../runtime/common/simulator/main-loop.ts';
import { compileLiteModule } from '../module/lite-module.ts';
import type { Program } from '../program/program.ts';
import type { LiteVariable } from '../values/code.ts';
import { ShownValues } from './shown-values.ts';
import type { Call, Place, Simulator, Work } from './simulator.ts';

/** The device looks at everything again after so many milliseconds. */
const TICK = 16;

/** Runs a lite project in this page, with a debugger that takes one component after the other. */
export class QelGuiLiteWasmRuntime extends RuntimeBase {
    private simulator: Simulator | undefined;
    private program: Program | undefined;
    /** What is being done: nothing between two ticks. */
    private work: Work | undefined;
    /** Where the work is held. */
    private place: Place | undefined;
    /**
     * Holds at the next component even without a breakpoint, for single steps and for a start with
     * the debugger.
     */
    private stopsAtNext = false;
    /**
     * On the clock of performance.now(), which runs on while the device is held, unlike getTick().
     */
    private nextTick = 0;
    private readonly loop = new MainLoop({ run: milliseconds => this.runFor(milliseconds), onWork: undefined }, () => {
        this.showAll();
        return Infinity;
    });
    /** The device's time stands still while it is held. */
    private heldSince: number | undefined;
    /**
     * The sum of the holds that are over; one that still lasts is counted from heldSince.
     */
    private heldFor = 0;
    private readonly start = performance.now();
    /**
     * Samples that wait for their tick: each tick takes one.
     */
    private pointerEvents: PointerSample[] = [];
    /**
     * The sample that was taken last. It counts again in ticks for which no new one has come.
     */
    private pointer: PointerSample = { x: -1, y: -1, pressed: false };
    /**
     * Weak, so that the entry of a call doesn't keep it in memory after it has returned.
     */
    private readonly flowStatesOfCalls = new WeakMap<Call, FlowState>();
    private readonly shownValues = new ShownValues();

    constructor(store: ProjectStore) {
        super(store);
        runInAction(() => (this.selectedPage = store.project!.userPages[0]));
    }

    protected async doStartRuntime(isDebuggerActive: boolean): Promise<void> {
        const { project, outputSectionsStore } = this.projectStore;
        outputSectionsStore.clear(Section.OUTPUT);
        const [{ compileProgram, reportProblems }, { Simulator }] = await Promise.all([import('../program/program.ts'), import('./simulator.ts')]);
        // The runtime may be stopped during any await, so this is asked again after each one
        // before anything is set up.
        if (this.isStopped) return;
        const program = compileProgram(project!);
        if (!reportProblems(program)) {
            this.stopRuntimeWithError(BUILD_ERROR);
            return this.leave();
        }
        const compiled = await compileLiteModule();
        if (this.isStopped) return;
        const { displayWidth, displayHeight } = project!.settings.general;
        // Both sizes must be set: with 480 and 0, the size of the first page is taken. That page
        // is there, because a program without pages has a problem and doesn't get this far.
        const size = displayWidth && displayHeight ? { width: displayWidth, height: displayHeight } : program.pages[0]!.page;
        this.program = program;
        const simulator = new Simulator(program, compiled, size, {
            getTick: () => this.getTick(),
            onLog: (text, call, component) => this.flowStatesOfCalls.get(call)?.log('info', text, component),
            onCall: call => this.addFlowState(call),
            onReturn: call => this.finishFlowState(call)
        });
        this.simulator = simulator;
        // The pages need their flow states before init() runs, so that logs of their flows have a
        // place to go and the actions they call find a parent.
        for (const call of simulator.pageCalls.values()) this.addFlowState(call);
        const engine = { showPage: () => {}, showFrame: (input: DisplayInput) => this.showFrame(input) };
        runInAction(() => (this.display = new RunningDisplay(engine, simulator.module.width, simulator.module.height, () => {})));
        // Waits here for the loop, which takes it before it starts a first tick.
        this.work = simulator.init();
        // Must come before the loop wakes, since runFor() does nothing unless the runtime is
        // running.
        this.transition(StateMachineAction.RUN);
        if (isDebuggerActive) this.showFlows();
        this.stopsAtNext = isDebuggerActive;
        this.loop.wake();
    }

    // Time

    override getTick(): number {
        // If the runtime was made at 1000 and held for 500 before, and is held again since 4200,
        // then at 5000 this is 800 and the tick is 5000 - 1000 - 500 - 800 = 2700. It stays 2700
        // until the hold ends.
        const held = this.heldSince === undefined ? 0 : performance.now() - this.heldSince;
        // The last step makes it a signed number of 32 bits, which turns negative after about 25
        // days.
        return Math.floor(performance.now() - this.start - this.heldFor - held) | 0;
    }

    /** Works for some time at most, and answers for how long there is nothing to do then. */
    private runFor(milliseconds: number): number {
        if (!this.isRunning) return Infinity;
        const now = performance.now();
        // With the next tick at 116 and the time at 110, the answer is 6. Work that isn't finished
        // doesn't wait for a tick.
        if (!this.work && now < this.nextTick) return this.nextTick - now;
        try {
            // When the time is up in the middle of a tick, the work is kept and the answer is 0,
            // so that the rest follows in the next slice.
            while (performance.now() < now + milliseconds) {
                this.work ??= this.startTick();
                const { done, value: place } = this.work.next();
                if (done) {
                    this.work = undefined;
                    // A tick that took 20 milliseconds is 4 late, and the answer is then 1 instead
                    // of -4.
                    return Math.max(this.nextTick - performance.now(), 1);
                }
                // A piece without a component gives the loop a chance to look at the time, but the
                // debugger can't hold there.
                if (!place) continue;
                // The component hasn't run yet when it is held. Going on asks the work for its
                // next piece, so the same breakpoint doesn't hold it a second time in the same
                // place.
                if (this.stopsAtNext || this.hasBreakpoint(place.component)) {
                    this.hold(place);
                    return Infinity;
                }
                this.pass(place);
            }
        } catch (error) {
            this.fail(error);
        }
        return 0;
    }

    private showAll(): void {
        if (!this.simulator) return;
        this.display!.showFrame(this.isPaused);
        this.showValues();
    }

    private startTick(): Work {
        // Counted from the beginning of the tick, so that the time the work takes is part of the
        // 16 milliseconds.
        this.nextTick = performance.now() + TICK;
        // Comes before the queue is read, as showFrame() below is where the display's new pointer
        // samples join it.
        this.display!.showFrame(false);
        // One sample for each tick, so that a press and a release that arrive together are still
        // seen as two states.
        const [next, ...others] = this.pointerEvents;
        this.pointer = next ?? this.pointer;
        this.pointerEvents = others;
        const { x, y, pressed } = this.pointer;
        return this.simulator!.tick(Math.floor(x), Math.floor(y), pressed);
    }

    /**
     * Five samples, two released, two pressed and one released, become three: the last of each
     * run. No change between pressed and released is lost, and the queue stays short.
     */
    private showFrame({ pointerEvents }: DisplayInput): Uint8ClampedArray<ArrayBuffer> | undefined {
        for (const sample of pointerEvents) {
            // Of a way, its end counts.
            if (this.pointerEvents.at(-1)?.pressed === sample.pressed) this.pointerEvents.pop();
            this.pointerEvents.push(sample);
        }
        return this.simulator!.module.takePicture();
    }

    private fail(error: unknown): void {
        console.error(error);
        this.stopRuntimeWithError(messageOf(error));
    }

    // The debugger

    private hasBreakpoint(component: Component): boolean {
        return this.projectStore.uiStateStore?.isBreakpointEnabledForComponent(component) === true;
    }

    /** The component has its turn. */
    private pass({ line }: Place): void {
        if (line) this.setActiveConnectionLine(line);
    }

    /**
     * Comes with a place from runFor(), or without one from pause(). In the second case the work
     * rests between two pieces, and the debugger has no component to show in its queue.
     */
    private hold(place?: Place): void {
        this.place = place;
        // A hold that already lasts keeps its beginning, or the clock would lose the time before.
        this.heldSince ??= performance.now();
        this.showValues();
        this.transition(StateMachineAction.PAUSE);
        this.showFlows();
        const flowState = place && this.flowStatesOfCalls.get(place.call);
        if (!place || !flowState) return;
        this.pushTask({ flowState, component: place.component, ...(place.line && { connectionLine: place.line }) });
        this.selectQueueTask(this.queue[0]);
    }

    private goOn(stopsAtNext: boolean): void {
        if (!this.isPaused || !this.simulator) return;
        const { place } = this;
        this.place = undefined;
        // Has to happen before heldSince is cleared: the hold moves into the sum, and getTick()
        // goes on from the value at which it stood.
        this.heldFor += performance.now() - (this.heldSince ?? performance.now());
        this.heldSince = undefined;
        // Only single steps leave a log item for the component, and this must come before the
        // queue is emptied.
        if (stopsAtNext) for (const task of this.queue) this.logs.addLogItem(executeComponentLogItem(task));
        runInAction(() => (this.queue = []));
        this.transition(StateMachineAction.RUN);
        // The held component has its turn only now, so its line lights up here and not in hold().
        if (place) this.pass(place);
        this.stopsAtNext = stopsAtNext;
        this.loop.wake();
    }

    private showFlows(): void {
        const { uiStateStore } = this.projectStore;
        runInAction(() => {
            this.isDebuggerActive = true;
            if (uiStateStore) uiStateStore.pageRuntimeFrontFace = false;
        });
    }

    /**
     * Opening the debugger means to pause, and hold() then shows the flows. Closing it lets the
     * program go on and brings back the page.
     */
    toggleDebugger(): void {
        if (!this.isDebuggerActive) return this.pause();
        this.goOn(false);
        const { uiStateStore } = this.projectStore;
        runInAction(() => {
            this.isDebuggerActive = false;
            if (uiStateStore) uiStateStore.pageRuntimeFrontFace = true;
        });
    }

    pause(): void {
        if (this.isRunning) this.hold();
    }

    /**
     * Goes on as far as the next breakpoint, with the debugger still open.
     */
    resume(): void {
        this.goOn(false);
        if (this.isDebuggerActive && this.selectedPage) this.showComponent(this.selectedPage);
    }

    /** All kinds of steps are one component. */
    runSingleStep(): void {
        this.goOn(true);
    }

    // What views see

    private addFlowState(call: Call): void {
        // A call without a caller has no parent and joins the list at the top; others become
        // children of their caller's state.
        const parent = call.caller && this.flowStatesOfCalls.get(call.caller);
        const flowState = new FlowState(this, call.flow, parent, call.component);
        this.flowStatesOfCalls.set(call, flowState);
        if (parent) parent.addChild(flowState);
        else action(() => this.flowStates.push(flowState))();
    }

    private finishFlowState(call: Call): void {
        const flowState = this.flowStatesOfCalls.get(call)!;
        // The values are copied to the view one last time before the state is marked as finished.
        this.shownValues.show(call.values, flowState.dataContext);
        runInAction(() => (flowState.isFinished = true));
        this.cleanupFlowStates();
    }

    private showValues(): void {
        const { globals, pageCalls, selectedPage } = this.simulator!;
        this.shownValues.show(globals, this.dataContext);
        // Of the calls that aren't pages, only the one being held is brought up to date.
        for (const call of [...pageCalls.values(), ...(this.place ? [this.place.call] : [])]) this.shownValues.show(call.values, this.flowStatesOfCalls.get(call)!.dataContext);
        // The program may have changed the page by itself, and the editor follows it.
        if (this.selectedPage !== selectedPage.page) runInAction(() => (this.selectedPage = selectedPage.page));
    }

    /**
     * Finds global variables only, and answers false for other names or before the program is
     * there.
     */
    override setGlobalVariable(fullName: string, value: unknown): boolean {
        const variable = this.program?.variables.find(({ name }: LiteVariable) => name === fullName);
        if (variable) this.simulator!.write(variable, value as number);
        return variable !== undefined;
    }

    stop(): void {
        this.end();
        this.leave();
    }

    protected doStopRuntime(notifyUser: boolean): void {
        this.loop.end();
        // The rest of a tick that was under way is dropped.
        this.work = undefined;
        if (this.error && notifyUser) reportError(`Flow stopped with error: ${this.error}`);
    }
}

// Happens when the module is loaded, so importing it is enough to offer this runtime to projects
// that pass the test.
registerRuntime(RuntimeType.WASM, QelGuiLiteWasmRuntime, ({ isQelGuiLite }) => isQelGuiLite);
