import { DataContext } from '../../../flow/common/data-context.ts';
import type { Component } from '../../../pages/common/components/component.ts';
import type { FlowContext, ViewStateLike } from '../../../pages/common/drawing/flow-context.ts';
import type { Flow } from '../../../pages/common/flows/flow.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import type { FlowTabState } from './flow-tab-state.ts';

/** What the views of an edited flow work with. */
export class EditorFlowContext implements FlowContext {
    readonly editorOptions = {};
    enclosingPages: readonly QelObject[] = [];
    dataContext: DataContext;
    readonly viewState: ViewStateLike;

    constructor(
        readonly projectStore: ProjectStore,
        readonly tabState: FlowTabState,
        readonly containerId: string
    ) {
        this.dataContext = new DataContext(getProject(tabState.flow));
        this.viewState = {
            get transform() {
                return tabState.transform;
            },
            isObjectIdSelected: id => tabState.selectedObjects.some(object => getId(object) === id),
            isConnectionLineHovered: () => false
        };
    }

    get flow(): Flow {
        return this.tabState.flow;
    }

    get frontFace(): boolean {
        return this.tabState.frontFace;
    }

    overrideDataContext(overrides: Record<string, unknown> | undefined): FlowContext {
        return overrides ? this.#copy({ dataContext: this.dataContext.createWithDefaultValueOverrides(overrides) }) : this;
    }

    overrideFlowState(_component: Component): FlowContext {
        return this;
    }

    enterPage(page: QelObject): FlowContext {
        return this.#copy({ enclosingPages: [...this.enclosingPages, page] });
    }

    #copy(changes: Partial<EditorFlowContext>): EditorFlowContext {
        return Object.assign(new EditorFlowContext(this.projectStore, this.tabState, this.containerId), { dataContext: this.dataContext, enclosingPages: this.enclosingPages }, changes);
    }
}
