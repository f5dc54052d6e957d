/*
 * Opens the documentation browser on a window command, unless the active tab's id marks a running
 * project. The browser's module is imported only then, after the project editor is initialized,
 * and `tellFailure` wraps both steps.
 */
import { onWindowCommand } from '../../platform/browser/windows/window-commands.ts';
import { initProjectEditor } from '../../project/common/project-editor.ts';
import { RUN_PREFIX } from '../../editor/browser/project-tab/project-editor-tab.tsx';
import { getTabs } from '../../ui/browser/tabs/window-tabs.ts';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';

/** Keys of a running project are its own. */
onWindowCommand('show-documentation-browser', () => {
    if (getTabs().activeTab?.id.startsWith(RUN_PREFIX)) return;
    void tellFailure(async () => {
        await initProjectEditor();
        const { showDocumentationBrowser } = await import('./documentation-browser.tsx');
        showDocumentationBrowser();
    });
});
