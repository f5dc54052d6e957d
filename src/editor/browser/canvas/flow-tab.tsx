import { observer } from 'mobx-react-lite';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { FlowViewer } from '../debugger/flow-viewer.tsx';
import { useEditorSession } from '../editor-session.ts';
import type { Editor } from '../editors/editor.ts';
import { FlowEditor } from './flow-editor.tsx';
import type { FlowTabState } from './flow-tab-state.ts';
import { PageTimelineEditor } from './timeline/page-timeline-editor.tsx';

/** A page or an action: edited, or watched while it runs. */
export const FlowTab = observer(function FlowTab({ editor }: { editor: Editor }) {
    const { runtime } = useEditorSession().runModes;
    if (runtime) return <FlowViewer editor={editor} runtime={runtime} />;
    const { timeline } = editor.state as FlowTabState;
    if (!timeline?.isEditorActive) return <FlowEditor editor={editor} />;
    return (
        <Splitter type="vertical" sizes="65%|35%" persistId="project-editor/page/page-timeline-splitter" splitterSize={5} className="Brivon_PageTimelineSplitter">
            <FlowEditor editor={editor} />
            <PageTimelineEditor timeline={timeline} />
        </Splitter>
    );
});
