/*
 * Supplies what the drawing of a compared flow asks for, with the store and data context taken
 * from the flow's own project. Overriding data or entering a page leaves a context as it is and
 * answers a derived copy, so what is drawn elsewhere with the first one isn't affected.
 */
import { DataContext } from '../../flow/common/data-context.ts';
import type { FlowContext, ViewStateLike } from '../../pages/common/components/flow-context.ts';
import type { Transform } from '../../pages/common/drawing/transform.ts';
import type { Flow } from '../../pages/common/flows/flow.ts';
import type { QelObject } from '../../project/common/model/qel-object.ts';
import { getProject } from '../../project/common/project/project-helpers.ts';
import { getProjectStore } from '../../project/common/store/get-project-store.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';

/** What draws a flow of a revision: with the styles, fonts and settings that its own project has. */
export class ComparedFlowContext implements FlowContext {
    readonly frontFace = false;
    readonly editorOptions = {};
    readonly enclosingPages: readonly QelObject[] = [];
    readonly projectStore: ProjectStore;
    readonly dataContext: DataContext;
    readonly viewState: ViewStateLike;

    constructor(
        readonly flow: Flow,
        transform: Transform,
        readonly containerId: string
    ) {
        this.projectStore = getProjectStore(flow);
        this.dataContext = new DataContext(getProject(flow));
        // Nothing counts as selected while drawing; the viewer emphasises the selected object with
        // marks over the canvas instead.
        this.viewState = { transform, isObjectIdSelected: () => false };
    }

    overrideDataContext(overrides: Record<string, unknown> | undefined): FlowContext {
        return overrides ? this.with({ dataContext: this.dataContext.createWithDefaultValueOverrides(overrides) }) : this;
    }

    overrideFlowState(): FlowContext {
        return this;
    }

    enterPage(page: QelObject): FlowContext {
        return this.with({ enclosingPages: [...this.enclosingPages, page] });
    }

    private with(changes: Partial<FlowContext>): FlowContext {
        // Object.create skips the constructor, which would build a fresh data context and lose
        // earlier overrides. The fields are copied first and the changes after them, so the
        // changes win. The copy is shallow: project store and view state are shared with the
        // context it came from.
        return Object.assign(Object.create(ComparedFlowContext.prototype), this, changes);
    }
}
