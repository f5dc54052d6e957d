/*
 * Shows the simulator according to the build state of the current project: progress, a failure,
 * the running page, or an invitation to start. The state object is shared with the log panels and
 * the build manager, so a click on the start button comes back here as a change of state. While
 * the page runs, it sits in a foreign page whose console messages are put into the preview log,
 * where the console panel finds them.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useState } from 'react';
import { useEditorSession } from '../../editor/browser/session/editor-session.ts';
import type { ProjectStore } from '../../project/common/store/project-store.ts';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { Button } from '../../ui/browser/action/button.tsx';
import { type ForeignMessage, ForeignPage } from '../../ui/browser/foreign-page/foreign-page.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { canBuildSimulator, startFullSimulator } from './build-manager.ts';
import { type DockerBuildProjectState, getProjectState } from './build-state.ts';
import './preview-panel.css';

/** Characters of what the page writes to its console. */
const LONGEST_MESSAGE = 10_000;

/** The page that the project's code has become. */
export const DockerSimulatorPreviewPanel = observer(function DockerSimulatorPreviewPanel() {
    const { store } = useEditorSession();
    const state = getProjectState(store);
    // The repository matters only in the default case, so a build that is running or has failed
    // remains visible whether or not another one could be started.
    switch (state.state) {
        case 'building':
            return (
                <Notice title="Building..." text={state.buildPhase}>
                    <Loader size={40} />
                </Notice>
            );
        case 'error':
            return (
                <Notice title="Build Failed" text={state.errorMessage} isError>
                    <Icon icon="material:error_outline" size={64} />
                </Notice>
            );
        case 'running':
            // The address is the key, so a build that ends at another address gets a fresh preview
            // with its load counter back at 1.
            return <Preview key={state.previewUrl} state={state} store={store} />;
        default:
            return canBuildSimulator() ? <Start store={store} isEnabled={!state.isCleaning} /> : <NoRepository />;
    }
});

interface NoticeProps {
    title?: string;
    text: ReactNode;
    isError?: boolean;
    /** What stands above. */
    children: ReactNode;
}

/**
 * Only an error gets the alert role, which makes screen readers announce it; progress and
 * invitations stay quiet.
 */
const Notice = ({ title, text, isError, children }: NoticeProps) => (
    <div className="simulator-notice" {...(isError && { role: 'alert' })}>
        {children}
        {title && <strong>{title}</strong>}
        <span>{text}</span>
    </div>
);

/**
 * The button is disabled while a clean is under way, so that no build is started from here in the
 * middle of it.
 */
const Start = ({ store, isEnabled }: { store: ProjectStore; isEnabled: boolean }) => (
    <Notice text={'Click "Run in Full Simulator" to start'}>
        <Icon icon="material:play_circle_outline" size={64} />
        <Button disabled={!isEnabled} onClick={() => void tellFailure(() => startFullSimulator(store))}>Run in Full Simulator</Button>
    </Notice>
);

const NoRepository = () => (
    <Notice
        title="The simulator's sources are missing"
        text={'They come from a git repository. Its address is set in the settings, under "Full Simulator".'}
    >
        <Icon icon="material:link_off" size={64} />
        <Button onClick={() => getTabs().openTabById('settings', true)}>Open Settings</Button>
    </Notice>
);

const Preview = observer(function Preview({ state, store }: { state: DockerBuildProjectState; store: ProjectStore }) {
    // Serves only as the key of the foreign page: raising it makes React discard the old page and
    // mount a new one, which is how the refresh button reloads.
    const [loads, setLoads] = useState(1);
    // Messages of types other than "console" are ignored. The page may send anything, so message
    // and level are made strings, and a missing level becomes "log". A text of 12,000 characters
    // loses its last 2,000 before it is stored.
    const converse = () => ({
        hear({ type, message, level }: ForeignMessage) {
            if (type === 'console') state.previewLogs.add(String(message).slice(0, LONGEST_MESSAGE), String(level ?? 'log'));
        }
    });
    // The defaults stand in only for sizes that are undefined; a stored 0 would be used as it is.
    const { displayWidth = 800, displayHeight = 480 } = store.project!.settings.general;
    return (
        <div className="simulator-preview">
            <header>
                {state.hasProjectChangedSinceBuild(store.lastRevisionStable) && (
                    <span className="simulator-outdated">
                        <Icon icon="material:warning" size={18} />
                        <span>Preview may be out of date. Rebuild to see latest changes.</span>
                    </span>
                )}
                <IconAction icon="material:refresh" iconSize={16} title="Refresh preview" onClick={() => setLoads(loads + 1)} />
            </header>
            <div className="simulator-ground">
                <ForeignPage
                    key={loads}
                    title="LVGL Full Simulator"
                    address={state.previewUrl!}
                    converse={converse}
                    style={{ width: displayWidth, height: displayHeight }}
                />
            </div>
        </div>
    );
});
