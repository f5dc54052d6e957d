import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { windows } from '../../platform/browser/windows/current-window.ts';
import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { connectProjectDialogs } from '../../project/browser/connect-project-dialogs.tsx';
import { normalizeFilePath } from '../../project/common/store/file-paths.ts';
import { projectFileWanted } from '../../project/common/store/project-files-service.ts';
import { registerTabKind } from '../../ui/browser/tabs/tab-registry.ts';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { showObjectOf } from './session/editor-session.ts';
import { showWhereOpen } from './project-tab/show-where-open.ts';
import { EDIT_PREFIX, ProjectEditorTab, RUN_PREFIX } from './project-tab/project-editor-tab.tsx';

connectProjectDialogs();

registerTabKind({
    create: id => {
        if (id.startsWith(EDIT_PREFIX)) return new ProjectEditorTab(id.slice(EDIT_PREFIX.length), false);
        return id.startsWith(RUN_PREFIX) ? new ProjectEditorTab(id.slice(RUN_PREFIX.length), true) : undefined;
    }
});

function show(filePath: string, runMode = false, objID: string | null = null, isInFront = true): void {
    const path = normalizeFilePath(filePath);
    const tab = getTabs().openTabById((runMode ? RUN_PREFIX : EDIT_PREFIX) + path, isInFront);
    if (tab instanceof ProjectEditorTab) tab.tryAgain();
    if (objID !== null) showObjectOf(path, objID);
}

let wanted = 0;

/**
 * A project that is being edited already is shown where that is, in this window or in another. The one that was asked for last is in front,
 * also when it takes longer to find out where another one is.
 */
onWindowCommand('open-project', (filePath, runMode, objID) =>
    void tellFailure(async () => {
        const number = ++wanted;
        if (runMode || !(await showWhereOpen(normalizeFilePath(filePath), objID))) show(filePath, runMode, objID, number === wanted);
    })
);

/** A closed tab of the browser may take long to end. Whatever is opened next can have its files at once. */
addEventListener('pagehide', () => {
    for (const tab of getTabs().tabs) if (tab instanceof ProjectEditorTab) tab.releaseFile();
});

mainProcess.on(projectFileWanted, ({ filePath, objID }) => {
    show(filePath, false, objID);
    void windows.comeToFront();
});
