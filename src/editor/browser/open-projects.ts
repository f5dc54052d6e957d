import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { connectProjectDialogs } from '../../project/browser/connect-project-dialogs.tsx';
import { PROJECT_FILE_FILTERS } from '../../project/common/project/settings/file-checks.ts';
import { showOpenDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import './project-tab.tsx';

connectProjectDialogs();

const open = (filePath: string) => void getTabs().openTabById(`PROJECT_TAB_${filePath}`, true);

onWindowCommand('open-project', open);
onWindowCommand('open-recent', open);
onWindowCommand('choose-project', () =>
    void tellFailure(async () => {
        const { filePaths } = await showOpenDialog({ filters: PROJECT_FILE_FILTERS });
        if (filePaths[0]) open(filePaths[0]);
    })
);
