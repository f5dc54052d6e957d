/*
 * Chooses what a project tab displays from the kind of its shown state. The tab replaces that
 * state as a whole while it loads, fails or runs, and the observer draws again each time. The
 * buttons only call back into the tab, which then sets the next state: trying again, for example,
 * leads through loading to whatever comes of it.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { ProjectEditorTab } from './project-editor-tab.tsx';
import './project-editor-tab.css';

/** The project, or why it isn't shown. */
export const TabContent = observer(function TabContent({ tab }: { tab: ProjectEditorTab }) {
    const { parts, shown } = tab;
    switch (shown.kind) {
        case 'edited':
            // The views come with the parts that are loaded on demand, so nothing is drawn until
            // these are there. The tab sets them before it shows a project.
            return parts && <parts.ProjectEditorView session={shown.session} />;
        case 'running':
            return parts && <parts.RunningProjectView running={shown.running} />;
        case 'unknown dashboard':
            // Looking inside shows the same session as edited without calling runUnknown, so the
            // dashboard is neither started nor allowed to run unasked.
            return (
                <UnknownProject tab={tab} what="This dashboard, or something it uses, comes from elsewhere and has not run here as it is now." button="Run Dashboard">
                    <Button onClick={() => tab.show({ kind: 'edited', session: shown.session })}>Look Inside</Button>
                </UnknownProject>
            );
        case 'unknown project':
            return <UnknownProject tab={tab} what="This project, or what it uses, has changed since it ran here." button="Run Project" />;
        case 'failed':
            return (
                <div className="project-tab-notice">
                    <p role="alert">{shown.reason}</p>
                    <Button onClick={() => tab.tryAgain()}>Try Again</Button>
                </div>
            );
        // Trying again claims the file anew, which can succeed once the other window has let go of
        // it.
        case 'elsewhere':
            return (
                <div className="project-tab-notice">
                    <p>This project is open in another tab or window.</p>
                    <Button color="primary" onClick={() => tab.showWhereOpen()}>
                        Show It There
                    </Button>
                    <Button onClick={() => tab.tryAgain()}>Try Again</Button>
                </div>
            );
        case 'loading':
            return (
                <div className="project-tab-notice">
                    <Loader size={60} />
                </div>
            );
    }
});

/**
 * The warning and the button to run are common to both unknown kinds; children adds further
 * choices after it.
 */
const UnknownProject = ({ tab, what, button, children }: { tab: ProjectEditorTab; what: string; button: string; children?: ReactNode }) => (
    <div className="project-tab-notice">
        <p>{what} As soon as it runs, its flows can start programs, change files and control your instruments.</p>
        <Button color="primary" onClick={() => void tellFailure(() => tab.runUnknown())}>
            {button}
        </Button>
        {children}
    </div>
);
