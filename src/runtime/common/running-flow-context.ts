/*
 * Gives the views of one flow what they read from a run: its flow state, its data and where it is
 * shown. A context isn't changed when a view goes deeper, into an item of a list, a component with
 * a flow of its own or a nested page. Each such step answers a copy with its own override, or the
 * same context where there is nothing to override. All copies share the runtime, the place and one
 * computed lookup of the flow state.
 */
import { computed, type IComputedValue } from 'mobx';
import type { DataContext } from '../../flow/common/data-context.ts';
import { SYSTEM_VARIABLE_TYPES } from '../../flow/common/expression/value-type-pass.ts';
import type { Component } from '../../pages/common/components/component.ts';
import type { FlowContext, ViewStateLike } from '../../pages/common/components/flow-context.ts';
import { Transform } from '../../pages/common/drawing/transform.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import type { FlowState } from './flow-state.ts';
import type { RuntimeBase } from './runtime-base.ts';

/**
 * Shared by all contexts whose place has no view state: nothing is selected in it.
 */
const standingView: ViewStateLike = { transform: new Transform(), isObjectIdSelected: () => false };

interface Place {
    containerId: string;
    flow: Flow;
    frontFace: boolean;
    viewState?: ViewStateLike;
}

/** What the views of a running flow work with. */
export class RunningFlowContext implements FlowContext {
    readonly isRuntimeActive = true;
    readonly editorOptions = {};
    enclosingPages: readonly QelObject[] = [];
    private ownDataContext: DataContext | undefined;
    private ownFlowState: FlowState | undefined;

    /**
     * The default lookup is computed, so while views observe it, the walk through all flow states
     * is done once per change and not for each value. Only copies pass the third argument.
     */
    constructor(
        readonly runtime: RuntimeBase,
        private readonly place: Place,
        /** Every view asks for it, for each of its values. */
        private readonly ofPlace: IComputedValue<FlowState | undefined> = computed(() => runtime.getFlowState(place.flow))
    ) {}

    get projectStore(): ProjectStore {
        return this.runtime.projectStore;
    }

    get containerId(): string {
        return this.place.containerId;
    }

    get flow(): Flow {
        return this.place.flow;
    }

    get frontFace(): boolean {
        return this.place.frontFace;
    }

    get viewState(): ViewStateLike {
        return this.place.viewState ?? standingView;
    }

    get isRTL(): boolean {
        return this.runtime.isRTL;
    }

    get isDebuggerPaused(): boolean {
        return this.runtime.isDebuggerActive && this.runtime.isPaused;
    }

    /**
     * An override wins. Otherwise the runtime chooses among the states of this flow: the selected
     * one, else one that is unfinished, else the last.
     */
    get flowState(): FlowState | undefined {
        return this.ownFlowState ?? this.ofPlace.get();
    }

    /**
     * Falls back to the global variables when the flow has no state, so expressions can still be
     * evaluated before it has started.
     */
    get dataContext(): DataContext {
        return this.ownDataContext ?? this.flowState?.dataContext ?? this.runtime.dataContext;
    }

    overrideDataContext(overrides: Record<string, unknown> | undefined): FlowContext {
        return overrides ? this.copy({ ownDataContext: this.dataContext.createWithDefaultValueOverrides(overrides) }) : this;
    }

    overrideFlowState(component: Component): FlowContext {
        const flowState = this.flowState?.getFlowStateByComponent(component);
        if (!flowState) return this;
        // `$index` and `$indexes` tell in which items it lies. The rest of what stands around belongs to the outer flow.
        const items = Object.fromEntries(Array.from(SYSTEM_VARIABLE_TYPES.keys(), name => [name, this.dataContext.get(name)]));
        // The data must be replaced together with the state: copy would otherwise carry over the
        // outer override, which the dataContext getter prefers to that of the new state.
        return this.copy({ ownFlowState: flowState, ownDataContext: flowState.dataContext.createWithDefaultValueOverrides(items) });
    }

    enterPage(page: QelObject): FlowContext {
        return this.copy({ enclosingPages: [...this.enclosingPages, page] });
    }

    private copy(changes: { ownDataContext?: DataContext | undefined; ownFlowState?: FlowState; enclosingPages?: readonly QelObject[] }): FlowContext {
        const { ownDataContext, ownFlowState, enclosingPages } = this;
        // The changes come last and so win over the values carried along. Handing on ofPlace keeps
        // the one shared lookup.
        return Object.assign(new RunningFlowContext(this.runtime, this.place, this.ofPlace), { ownDataContext, ownFlowState, enclosingPages }, changes);
    }
}
