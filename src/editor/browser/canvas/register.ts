/*
 * Connects the canvas to the editor when this module is loaded. It registers the tab in which
 * pages and actions open, and it tells the timeline code which timeline state applies to a widget.
 * The imports without names run for their side effects, such as registering a property editor or a
 * panel.
 */
import { Action } from '../../../pages/common/pages/action.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { provideTimelineEditorState } from '../../../pages/common/timeline/timeline-editor-state.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { findEditorSession } from '../session/editor-session.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';
import { FlowTab } from './flow-tab.tsx';
import { FlowTabState } from './flow-tab-state.ts';
import './palette/components-palette.tsx';
import './resizing/resizing-editor.tsx';
import './structure/page-structure.tsx';
import './timeline/keyframe-editor.tsx';
import { getFlow } from '../../../pages/common/flows/get-flow.ts';

registerEditorKind({
    // An action qualifies only if it has flow support, a page in any case; for other objects the
    // result is undefined.
    find: object => (object instanceof Page || (object instanceof Action && hasFlowSupport(object)) ? { object } : undefined),
    View: FlowTab,
    createState: object => new FlowTabState(object as Page | Action)
});

provideTimelineEditorState(widget => {
    const page = getFlow(widget);
    // Each step may come to nothing: no flow, no session, no active editor.
    const state = page && findEditorSession(getProjectStore(widget))?.editorsStore.activeEditor?.state;
    return state instanceof FlowTabState && state.flow === page && state.timeline?.isEditorActive ? state.timeline : undefined;
});
