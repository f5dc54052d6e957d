/*
 * Rebuilds a recorded run as live objects, so that the debugger can show it like any paused run.
 * Starting copies the plain values, restores the tree of flow states from the top down, then looks
 * up queue, logs and selection in that tree, and ends in the paused state. Paths are resolved
 * against the project as it is now, and what is not found there is dropped. Resuming, pausing and
 * stepping do nothing; stopping or toggling the debugger leaves the run.
 */
import { runInAction } from 'mobx';
import { getProjectScope } from '../../../flow/common/expression/project-scope.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { ConnectionLine } from '../../../pages/common/flows/connection-line.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { Page } from '../../../pages/common/pages/page.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { FlowState } from '../flow-state.ts';
import { RuntimeBase, StateMachineAction } from '../runtime-base.ts';
import type { DebugInfo, RecordedFlowState } from './debug-info.ts';

/** Shows a recorded run in the debugger. Nothing runs in it. */
export class DebugInfoRuntime extends RuntimeBase {
    override readonly isRecorded = true;
    /**
     * The recorded id for the flow state that is built next; makeFlowStateId answers with it.
     */
    private nextFlowStateId = '';

    constructor(
        store: ProjectStore,
        private readonly debugInfo: DebugInfo
    ) {
        super(store);
    }

    protected doStartRuntime(): void {
        const { debugInfo: info, dataContext, projectStore } = this;
        runInAction(() => {
            const { error, totalMemory, freeMemory } = info;
            Object.assign(this, { error, totalMemory, freeMemory });
            dataContext.debugInfo = info.variables;
            // Has to come before the queue, the logs and the selection, which find their flow
            // states by id in this tree.
            this.flowStates = this.restoreFlowStates(info.flowStates);
            for (const task of info.queue) {
                const flowState = this.findFlowStateById(task.flowState);
                // A task is left out when its flow state or component can't be found; a connection
                // line that is missing only stays undefined.
                const component = this.find<Component>(task.component);
                if (flowState && component) this.pushTask({ flowState, component, connectionLine: this.find<ConnectionLine>(task.connectionLine) });
            }
            this.logs.loadDebugInfo(projectStore.project!, id => this.findFlowStateById(id), info.logs);
            this.selectedPage = this.find<Page>(info.selectedPage);
            this.selectedFlowState = info.selectedFlowState ? this.findFlowStateById(info.selectedFlowState) : undefined;
        });
        this.transition(StateMachineAction.PAUSE);
    }

    /** What the project has no more is left out, with all that it had started. */
    private restoreFlowStates(recorded: readonly RecordedFlowState[], parent?: FlowState): FlowState[] {
        // The empty array makes flatMap drop a record whose flow is gone, and its nested records
        // are then not visited.
        return recorded.flatMap(record => {
            const flow = this.find<Flow>(record.flow);
            if (!flow) return [];
            // Set anew for each record, since restoring nested flow states overwrites it.
            this.nextFlowStateId = record.id;
            const flowState = new FlowState(this, flow, parent, this.find<Component>(record.component));
            const { flowStateIndex, isFinished, error, timelinePosition } = record;
            Object.assign(flowState, { flowStateIndex, isFinished, error, timelinePosition });
            flowState.dataContext.debugInfo = record.variables;
            for (const { component: path, values } of record.inputs) {
                const component = this.find<Component>(path);
                if (component) this.restoreInputs(flowState, component, values);
            }
            // The children come last because each is given its parent, which has to exist by then.
            flowState.flowStates = this.restoreFlowStates(record.flowStates, flowState);
            return [flowState];
        });
    }

    private restoreInputs(flowState: FlowState, component: Component, values: Record<string, unknown>): void {
        const scope = getProjectScope(getProject(component));
        for (const [name, value] of Object.entries(values)) {
            // The declared type decides how a recorded value is restored; an input that the
            // component no longer has counts as 'any'.
            const type = component.inputs.find(input => input.name === name)?.type ?? 'any';
            flowState.getComponentState(component).setInputData(name, scope.restoreValue(value, type));
        }
    }

    private find<T>(path: string | undefined): T | undefined {
        return path ? (this.projectStore.getObjectFromStringPath(path) as T | undefined) : undefined;
    }

    override makeFlowStateId(): string {
        return this.nextFlowStateId;
    }

    /** Whoever leaves the debugger leaves the recorded run. */
    toggleDebugger(): void {
        this.leave();
    }

    stop(): void {
        this.leave();
    }

    /**
     * Nothing runs here, so there is nothing to end, and the controls below leave the run paused.
     */
    protected doStopRuntime(): void {}
    resume(): void {}
    pause(): void {}
    runSingleStep(): void {}
}
