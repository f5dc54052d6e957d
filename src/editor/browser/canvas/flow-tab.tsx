import { observer } from 'mobx-react-lite';
import { FlowViewer } from '../debugger/flow-viewer.tsx';
import { useEditorSession } from '../editor-session.ts';
import type { Editor } from '../editors/editor.ts';
import { FlowEditor } from './flow-editor.tsx';

/** A page or an action: edited, or watched while it runs. */
export const FlowTab = observer(function FlowTab({ editor }: { editor: Editor }) {
    const { runtime } = useEditorSession().runModes;
    return runtime ? <FlowViewer editor={editor} runtime={runtime} /> : <FlowEditor editor={editor} />;
});
