/*
 * Ties the window's menu and key commands to one project tab and hands back a function that undoes
 * it. Each command passes through small wrappers that decide at the moment of the call whether it
 * applies: whether a session is loaded, whether the project is running, whether the scrapbook has
 * the focus and which panel is selected. In the other direction, a reaction sends the tab's state
 * to the window, so that the menu follows it.
 */
import { reaction } from 'mobx';
import { windowSetState } from '../../../platform/browser/windows/current-window.ts';
import { onWindowCommand } from '../../../platform/browser/windows/window-commands.ts';
import { bindRunKeys } from '../../../runtime/browser/bind-run-keys.ts';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { build, buildAndInstallExtensions, buildExtensions, canBuild, check } from '../build/build-commands.ts';
import { findProjectComponent } from '../build/find-project-component.ts';
import { isScrapbookFocused } from '../frame/toolbar/scrapbook-button.tsx';
import type { EditorSession } from '../session/editor-session.ts';
import { finishPendingEdits } from '../session/pending-edits.ts';
import { isSeen, type SelectionPanel } from '../session/navigation/navigation-store.ts';
import { undoInFields } from './field-undo.ts';
import type { ProjectEditorTab } from './project-editor-tab.tsx';

/** Lets a project that is in front carry out what the menu and the keys ask for, until the answer is called. */
export function bindProjectCommands(tab: ProjectEditorTab): () => void {
    // The session is looked up when the command comes, not when it is bound, so a command during
    // loading or after a reload finds the present one or does nothing. Pending edits are finished
    // first, since otherwise "save" could find isModified still false and skip what was just
    // typed.
    const inSession = (run: (session: EditorSession) => unknown) => () => {
        finishPendingEdits();
        if (tab.session) void tellFailure(async () => void (await run(tab.session!)));
    };
    // A command wrapped in this does nothing while the store has a runtime.
    const whileEditing = (run: (session: EditorSession) => unknown) => inSession(session => !session.store.runtime && run(session));
    const inProject = (run: () => void) => () => isScrapbookFocused() || run();
    /** Whatever the user works in knows what is selected there. */
    const inPanel = (run: (panel: SelectionPanel) => unknown) =>
        inProject(inSession(({ navigationStore: { selectedPanel } }) => selectedPanel && run(selectedPanel)));
    // For commands that change the content: cut, paste and delete need the selected panel to be
    // seen as well. Copy and select-all go through inPanel alone.
    const inSeenPanel = (run: (panel: SelectionPanel) => unknown) => inPanel(panel => isSeen(panel) && run(panel));
    const buildBindings = canBuild()
        ? [
              onWindowCommand('check', whileEditing(check)),
              onWindowCommand('build', whileEditing(build)),
              onWindowCommand('build-extensions', whileEditing(buildExtensions)),
              onWindowCommand('build-and-install-extensions', whileEditing(buildAndInstallExtensions))
          ]
        : [];
    const editBindings = [
        onWindowCommand('save', inSession(({ store }) => store.isModified && store.save())),
        onWindowCommand('saveAs', inSession(({ store }) => store.saveAs())),
        onWindowCommand('undo', inProject(whileEditing(({ store }) => store.undoManager.undo()))),
        onWindowCommand('redo', inProject(whileEditing(({ store }) => store.undoManager.redo()))),
        onWindowCommand('cut', inSeenPanel(panel => panel.canCut?.() && panel.cutSelection?.())),
        onWindowCommand('copy', inPanel(panel => panel.canCopy?.() && panel.copySelection?.())),
        onWindowCommand('paste', inSeenPanel(panel => panel.canPaste?.() && panel.pasteSelection?.())),
        onWindowCommand('delete', inSeenPanel(panel => panel.canDelete?.() && panel.deleteSelection?.())),
        onWindowCommand('select-all', inPanel(panel => panel.selectAll?.())),
        onWindowCommand('toggleComponentsPalette', inSession(({ layoutModels }) => layoutModels.toggleComponentsPalette())),
        onWindowCommand('resetLayoutModels', inSession(session => session.resetLayout())),
        onWindowCommand('findProjectComponent', inSession(findProjectComponent)),
        onWindowCommand('save-debug-info', inSession(({ runModes }) => runModes.saveDebugInfo())),
        onWindowCommand('load-debug-info', path => void tellFailure(async () => tab.session?.runModes.loadDebugInfo(path)))
    ];
    // A tab that only runs its project gets no editing or build commands, but can still be
    // reloaded and obeys the run keys. The reaction fires at once, because the window must show
    // this tab's state as soon as the commands are bound.
    const bindings = [
        ...(tab.runMode ? [] : [...editBindings, ...buildBindings, undoInFields(() => tab.session?.store)]),
        onWindowCommand('reload-project', () => void tellFailure(() => tab.reloadProject())),
        bindRunKeys(() => tab.session?.runModes ?? tab.running?.runModes),
        reaction(() => getMenuState(tab), windowSetState, { fireImmediately: true })
    ];
    // The reaction is stopped before the state is emptied; the other way round, a change in
    // between could fill it again.
    return () => {
        for (const release of bindings) release();
        windowSetState({});
    };
}

/**
 * Undo and redo are each a description, true or false. With canUndo true and no description the
 * result is true; with canUndo false, or no session, it is false.
 */
function getMenuState(tab: ProjectEditorTab) {
    const { undoManager } = tab.session?.store ?? {};
    return {
        modified: tab.modified,
        isDebuggerActive: tab.session?.runModes.mode === 'debugger',
        hasExtensionDefinitions: tab.hasExtensionDefinitions,
        undo: undoManager?.canUndo ? (undoManager.undoDescription ?? true) : false,
        redo: undoManager?.canRedo ? (undoManager.redoDescription ?? true) : false
    };
}
