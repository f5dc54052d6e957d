import { findEditorSession } from '../session/editor-session.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { FlowTabState } from './flow-tab-state.ts';
import { getCenter, recallView, rememberView } from './view/remembered-view.ts';

/** Brings all pages into the middle, open or not. Each keeps its zoom. */
export function centerAllPages({ tabState, projectStore }: EditorFlowContext): void {
    tabState.centerView();
    for (const page of projectStore.project!.pages) {
        const state = findEditorSession(projectStore)?.editorsStore.getEditorByObject(page)?.state;
        if (state instanceof FlowTabState) {
            state.centerView();
            continue;
        }
        const { scale = tabState.transform.scale } = recallView(page) ?? {};
        rememberView(page, { translate: getCenter(page, scale), scale });
    }
}

/** Pages that are open keep their view until they are opened again. */
export function zoomAllPages({ flow, tabState: { transform }, projectStore }: EditorFlowContext): void {
    const { translate, scale } = transform;
    for (const page of projectStore.project!.pages) if (page !== flow) rememberView(page, { translate, scale });
}
