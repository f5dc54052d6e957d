import { findEditorSession } from '../session/editor-session.ts';
import type { EditorFlowContext } from './editor-flow-context.ts';
import { FlowTabState } from './flow-tab-state.ts';
import { rememberView } from './view/remembered-view.ts';

/** Shows the other pages, open or not, at the same place as this one. */
export function centerAllPages({ tabState, projectStore }: EditorFlowContext): void {
    tabState.centerView();
    const { translate, scale } = tabState.transform;
    for (const page of projectStore.project!.userPages) {
        const state = findEditorSession(projectStore)?.editorsStore.getEditorByObject(page)?.state;
        if (state instanceof FlowTabState) state.centerView();
        else rememberView(page, { translate, scale });
    }
}

/** Pages that are open keep their view until they are opened again. */
export function zoomAllPages({ flow, tabState: { transform }, projectStore }: EditorFlowContext): void {
    const { translate, scale } = transform;
    for (const page of projectStore.project!.userPages) if (page !== flow) rememberView(page, { translate, scale });
}
