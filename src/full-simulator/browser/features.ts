/*
 * Makes the full simulator available in the editor as a side effect of being loaded. The panels
 * become known under their ids, and the run mode receives functions that tell whether it fits a
 * project and whether it is busy, and that start, leave and close it. The work is done by the
 * build manager, and progress is read from the state kept for the project.
 */
import { registerPanel } from '../../editor/browser/session/layout/panel-registry.ts';
import { findEditorSession } from '../../editor/browser/session/editor-session.ts';
import { isLVGLProject } from '../../project/common/project/project-types.ts';
import { provideFullSimulator } from '../../runtime/common/run-modes.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { leaveFullSimulatorUI, startFullSimulator, stopFullSimulator } from './build-manager.ts';
import { getProjectState } from './build-state.ts';
import { DockerSimulatorLogsPanel, PreviewLogsPanel } from './logs-panels.tsx';
import { DockerSimulatorPreviewPanel } from './preview-panel.tsx';

registerPanel('dockerSimulatorPreview', DockerSimulatorPreviewPanel, { id: 'DOCKER_SIMULATOR_PREVIEW', name: 'Preview' });
registerPanel('dockerSimulatorLogs', DockerSimulatorLogsPanel, { id: 'DOCKER_SIMULATOR_LOGS', name: 'Build Log' });
registerPanel('dockerSimulatorPreviewLogs', PreviewLogsPanel, { id: 'DOCKER_SIMULATOR_PREVIEW_LOGS', name: 'Console' });

provideFullSimulator({
    // An LVGL project with Docker Desktop turned on is still refused in the scrapbook or without
    // an editor session.
    isFor: store => isLVGLProject(store.project!) && store.project!.settings.build.useDockerDesktop && !store.isInScrapbook && findEditorSession(store) !== undefined,
    isBuilding: store => getProjectState(store).isLoading,
    start: store => void tellFailure(() => startFullSimulator(store)),
    leave: leaveFullSimulatorUI,
    close: stopFullSimulator
});
