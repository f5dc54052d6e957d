import { Action } from '../../../pages/common/pages/action.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { registerEditorKind } from '../editors/editor-registry.ts';
import { FlowTab } from './flow-tab.tsx';
import { FlowTabState } from './flow-tab-state.ts';
import './palette/components-palette.tsx';
import './resizing-editor.tsx';
import './structure/page-structure.tsx';

registerEditorKind({
    find: object => (object instanceof Page || (object instanceof Action && hasFlowSupport(object)) ? { object } : undefined),
    View: FlowTab,
    createState: object => new FlowTabState(object as Page | Action)
});
