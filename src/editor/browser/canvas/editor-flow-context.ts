/*
 * Bundles the store, tab state, view state, document and data of one edited flow, so that views
 * and gestures can be handed a single object. Flow, container and face are read from the tab state
 * each time and not stored. Nested drawing gets derived contexts, which replace the data or the
 * enclosing pages and share the rest.
 */
import { DataContext } from '../../../flow/common/data-context.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { FlowContext } from '../../../pages/common/components/flow-context.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { FlowDocument } from './flow-document.ts';
import type { FlowTabState } from './flow-tab-state.ts';
import { ViewState } from './view/view-state.ts';

/** What the views and gestures of an edited flow work with. */
export class EditorFlowContext implements FlowContext {
    readonly editorOptions = {};
    readonly enclosingPages: readonly QelObject[] = [];
    readonly dataContext: DataContext;
    readonly viewState: ViewState;
    readonly document: FlowDocument;
    /** The canvas, while it is shown. */
    element: HTMLElement | undefined;

    constructor(
        readonly projectStore: ProjectStore,
        readonly tabState: FlowTabState
    ) {
        this.dataContext = new DataContext(getProject(tabState.flow));
        this.viewState = new ViewState(tabState);
        // The document keeps this context and reads flow and store through it when asked. Derived
        // contexts share this document, which goes on using the original context.
        this.document = new FlowDocument(this);
    }

    get containerId(): string {
        return this.tabState.containerId;
    }

    get flow(): Flow {
        return this.tabState.flow;
    }

    get frontFace(): boolean {
        return this.tabState.frontFace;
    }

    /**
     * Undefined while the timeline editor is inactive, even if the timeline has a position.
     */
    get timelinePosition(): number | undefined {
        const { timeline } = this.tabState;
        return timeline?.isEditorActive ? timeline.position : undefined;
    }

    /**
     * Without overrides the same context is returned, and no needless copy is made.
     */
    overrideDataContext(overrides: Record<string, unknown> | undefined): FlowContext {
        return overrides ? this.with({ dataContext: this.dataContext.createWithDefaultValueOverrides(overrides) }) : this;
    }

    /**
     * While editing, components have no flow state of their own, so the context stays the same.
     */
    overrideFlowState(_component: Component): FlowContext {
        return this;
    }

    enterPage(page: QelObject): FlowContext {
        // A new array, so the outer context and its siblings don't see the entered page.
        return this.with({ enclosingPages: [...this.enclosingPages, page] });
    }

    /** The same view, document and selection. */
    private with(changes: Partial<FlowContext>): FlowContext {
        // The constructor is not run, as it would make a new view state and document. Own fields
        // are copied from this context, including the element as it is at that moment, while the
        // getters come from the prototype. Changes may name fields only: assigning to a getter
        // without a setter would throw.
        return Object.assign(Object.create(EditorFlowContext.prototype), this, changes);
    }
}
