import type { TabNode } from 'flexlayout-react';
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { ProjectContext } from '../../../project/browser/project-context.ts';
import type { RuntimeBase } from '../../../runtime/common/runtime-base.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { makeLazyComponent } from '../../../ui/browser/lazy/make-lazy-component.tsx';
import { type EditorSession, EditorSessionContext } from '../editor-session.ts';
import { getEditorComponent } from '../editors/editor-registry.ts';
import { findPanel } from '../panels/panel-registry.ts';
import { Toolbar } from './toolbar.tsx';
import './project-editor-view.css';

const RunningPage = makeLazyComponent(
    (_props: { runtime: RuntimeBase }) => import('../../../runtime/browser/running-page.tsx'),
    (module, props) => <module.RunningPage {...props} />
);

/** A project that is open for editing: the toolbar, and its panels and editors as the user has arranged them. */
export const ProjectEditorView = observer(function ProjectEditorView({ session }: { session: EditorSession }) {
    const { runtime } = session.runModes;
    return (
        <ProjectContext.Provider value={session.store}>
            <EditorSessionContext.Provider value={session}>
                <div className="project-editor">
                    <Toolbar />
                    {runtime && !runtime.isDebuggerActive ? (
                        <RunningPage runtime={runtime} />
                    ) : (
                        <DockingLayoutContainer
                            model={session.layoutModels.root}
                            factory={node => showTab(session, node)}
                            onModelChange={() => session.editorsStore.refresh()}
                        />
                    )}
                </div>
            </EditorSessionContext.Provider>
        </ProjectContext.Provider>
    );
});

function showTab({ editorsStore }: EditorSession, node: TabNode): ReactNode {
    if (node.getComponent() !== 'editor') {
        const Panel = findPanel(node.getComponent());
        return Panel && <Panel />;
    }
    const editor = editorsStore.getEditorByTabId(node.getId());
    const View = editor && getEditorComponent(editor.object, editor.params)?.kind.View;
    return View && <View key={editor.object.objID} editor={editor} />;
}
