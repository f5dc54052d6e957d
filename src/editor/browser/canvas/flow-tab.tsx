/*
 * Chooses what a tab shows: the viewer while there is a runtime, otherwise the editor, with a
 * timeline below it where the tab state has one. The session's runtime decides first, so starting
 * or ending a run swaps the whole content.
 */
import { observer } from 'mobx-react-lite';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { FlowViewer } from './flow-viewer.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { FlowEditor } from './flow-editor.tsx';
import type { FlowTabState } from './flow-tab-state.ts';
import { PageTimelineEditor } from './timeline/page-timeline-editor.tsx';

/** A page or an action: edited, or watched while it runs. */
export const FlowTab = observer(function FlowTab({ editor }: { editor: Editor }) {
    const { runtime } = useEditorSession().runModes;
    if (runtime) return <FlowViewer editor={editor} runtime={runtime} />;
    const { timeline } = editor.state as FlowTabState;
    // `timeline` is set once, when the tab state is made, so an open tab doesn't change between
    // this branch and the splitter, which would mount the editor anew.
    if (!timeline) return <FlowEditor editor={editor} />;
    // The canvas stays as it is when the timeline comes or goes.
    const { isEditorActive } = timeline;
    return (
        <Splitter
            type="vertical"
            sizes={isEditorActive ? '65%|35%' : '100%'}
            persistId={isEditorActive ? 'project-editor/page/page-timeline-splitter' : undefined}
            splitterSize={5}
            childrenOverflow="hidden|hidden"
            className="Brivon_PageTimelineSplitter"
        >
            <FlowEditor editor={editor} />
            {isEditorActive && <PageTimelineEditor timeline={timeline} />}
        </Splitter>
    );
});
