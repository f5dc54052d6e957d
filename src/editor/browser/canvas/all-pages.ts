import type { Flow } from '../../../pages/common/flows/flow.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { findEditorSession } from '../session/editor-session.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { FlowTabState } from './flow-tab-state.ts';
import { getCenter, recallView, rememberView } from './view/remembered-view.ts';

/** Brings all pages into the middle, open or not. Each keeps its zoom. */
export function centerAllPages({ tabState, projectStore }: EditorFlowContext): void {
    tabState.centerView();
    for (const page of projectStore.project!.pages) {
        const state = findOpen(page, projectStore);
        if (state) {
            state.centerView();
            continue;
        }
        const { scale = tabState.transform.scale } = recallView(page) ?? {};
        rememberView(page, { translate: getCenter(page, scale), scale });
    }
}

/** The zoom that all pages have shared becomes each one's own. An open page that was not in front meanwhile still has another. */
export function keepSharedZoom(store: ProjectStore, scale: number): void {
    for (const page of store.project!.pages) {
        findOpen(page, store)?.zoomTo(scale);
        rememberView(page, { ...recallView(page), scale });
    }
}

function findOpen(page: Flow, store: ProjectStore): FlowTabState | undefined {
    const state = findEditorSession(store)?.editorsStore.getEditorByObject(page)?.state;
    return state instanceof FlowTabState ? state : undefined;
}

/** Pages that are open keep their view until they are opened again. */
export function zoomAllPages({ flow, tabState: { transform }, projectStore }: EditorFlowContext): void {
    const { translate, scale } = transform;
    for (const page of projectStore.project!.pages) if (page !== flow) rememberView(page, { translate, scale });
}
