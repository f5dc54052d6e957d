/*
 * Builds the project toolbar: editing tools on one side, the switch of run modes in the middle,
 * variable statuses on the other side while a runtime exists. The run mode and the runtime decide
 * which groups appear, and each group reads the session itself, so a change redraws the groups
 * that depend on it. Commands that may fail go through tellFailure, and changes of UI state run in
 * actions.
 */
import { runInAction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useReducer } from 'react';
import { Flow } from '../../../../pages/common/flows/flow.ts';
import { Page } from '../../../../pages/common/pages/page.ts';
import { RunModeSwitch } from '../../../../runtime/browser/run-mode-switch.tsx';
import { IconAction, type IconActionProps } from '../../../../ui/browser/action/actions.tsx';
import { draw } from '../../../../ui/browser/icon/named-icons.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { build, canBuild, check } from '../../build/build-commands.ts';
import { runMicroPythonScript } from '../../build/run-micropython-script.ts';
import { useEditorSession } from '../../session/editor-session.ts';
import { isSeen, type SelectionPanel } from '../../session/navigation/navigation-store.ts';
import { VariableStatuses } from '../../../../runtime/browser/variables/variable-statuses.tsx';
import { FeatureButtons } from './feature-buttons.tsx';
import { ScrapbookButton } from './scrapbook-button.tsx';
import { SelectLanguage } from './select-language.tsx';
import { ZoomButton } from './zoom-button.tsx';
import './toolbar.css';

const TIMELINE_ICON = draw(<path d="M4 7h9M17 7h3M4 12h3M11 12h9M4 17h11M19 17h1M15 5v4M9 10v4M17 15v4" />);

/** What is done with the whole project, how it is looked at, and whether it runs. */
export const Toolbar = observer(function Toolbar() {
    // Needs an open project, as the assertion below takes it for granted.
    const { runModes, store } = useEditorSession();
    // A dashboard that was given away is there to be used.
    const isDashboardBuild = store.project!._isDashboardBuild && runModes.runtime;
    return (
        <div className="project-toolbar" role="toolbar" aria-label="Project">
            <div className="project-toolbar-side">{runModes.mode !== 'runtime' && <EditorButtons />}</div>
            {!isDashboardBuild && <RunModeSwitch modes={runModes} />}
            <div className="project-toolbar-side">{runModes.runtime && <VariableStatuses store={store} runtime={runModes.runtime} />}</div>
        </div>
    );
});

/**
 * The size stands before the spread, so a caller that passes its own iconSize overrides it.
 */
const Tool = (props: IconActionProps) => <IconAction iconSize={18} {...props} />;

const Group = ({ children }: { children: ReactNode }) => <div className="project-toolbar-group">{children}</div>;

/**
 * The runtime and the mode are tested apart. With a runtime outside the full simulator, only the
 * flow and zoom tools remain; in the full simulator without a runtime, those two are missing and
 * the rest is shown.
 */
const EditorButtons = observer(function EditorButtons() {
    const { runModes } = useEditorSession();
    const { runtime, mode } = runModes;
    return (
        <>
            {!runtime && (
                <>
                    <DocumentButtons />
                    <ClipboardButtons />
                    <BuildButtons />
                </>
            )}
            {mode !== 'full-simulator' && <FlowButtons />}
            {!runtime && (
                <>
                    <SelectLanguage />
                    <FeatureButtons />
                </>
            )}
            {mode !== 'full-simulator' && <ZoomButton />}
        </>
    );
});

/**
 * With the description "Move" this gives: Undo "Move". Without one, the bare command is left, with
 * no empty quotes.
 */
const quoted = (command: string, description: string | undefined) => (description ? `${command} "${description}"` : command);

const DocumentButtons = observer(function DocumentButtons() {
    const { store } = useEditorSession();
    const { undoManager } = store;
    return (
        <Group>
            <Tool icon="material:save" title="Save" keys="CmdOrCtrl+S" enabled={store.isModified} onClick={() => void tellFailure(() => store.save())} />
            <Tool icon="material:undo" title={quoted('Undo', undoManager.undoDescription)} enabled={undoManager.canUndo} onClick={() => undoManager.undo()} />
            <Tool icon="material:redo" title={quoted('Redo', undoManager.redoDescription)} enabled={undoManager.canRedo} onClick={() => undoManager.redo()} />
        </Group>
    );
});

/** Follows the tabs: what is behind another one isn't seen. */
function useIsSeen(panel: SelectionPanel | undefined): boolean {
    // The count itself isn't used. It differs after each call, which makes React render again and
    // ask isSeen anew.
    const [, lookAgain] = useReducer(count => count + 1, 0);
    const area = panel?.area;
    // Observes the area of the selected panel and starts over when another area takes its place.
    // The cleanup disconnects the old observer, so a panel that is no longer selected causes no
    // more renders.
    useEffect(() => {
        if (!area) return;
        const observer = new IntersectionObserver(lookAgain);
        observer.observe(area);
        return () => observer.disconnect();
    }, [area]);
    // The answer is worked out during the render and not kept, so it can't lag behind the panel
    // that was passed in.
    return panel !== undefined && isSeen(panel);
}

const ClipboardButtons = observer(function ClipboardButtons() {
    const { selectedPanel } = useEditorSession().navigationStore;
    // The hook has to stay on the left of the &&: on the right it would be skipped in some
    // renders, and React needs the same hooks in each. Copying isn't tied to the panel being seen.
    // A panel that lacks canPaste counts as unable to paste.
    const canPaste = useIsSeen(selectedPanel) && (selectedPanel?.canPaste?.() ?? false);
    return (
        <Group>
            <Tool icon="material:content_copy" title="Copy" enabled={selectedPanel?.canCopy?.() ?? false} onClick={() => selectedPanel?.copySelection?.()} />
            <Tool icon="material:content_paste" title="Paste" enabled={canPaste} onClick={() => selectedPanel?.pasteSelection?.()} />
            <ScrapbookButton />
        </Group>
    );
});

/**
 * Each button has its own condition: dashboards have no check, a scrapbook has no build, and the
 * script button needs a resource project with a MicroPython part.
 */
const BuildButtons = observer(function BuildButtons() {
    const session = useEditorSession();
    // Comes after the session hook, so the number of hooks stays the same whatever canBuild
    // answers.
    if (!canBuild()) return null;
    return (
        <Group>
            {!session.store.projectTypeTraits.isDashboard && <Tool icon="material:check" title="Check" keys="CmdOrCtrl+K" onClick={() => void tellFailure(() => check(session))} />}
            {!session.store.isInScrapbook && <Tool icon="material:build" title="Build" keys="CmdOrCtrl+B" onClick={() => void tellFailure(() => build(session))} />}
            {session.store.projectTypeTraits.isResource && session.store.project!.micropython && (
                <Tool icon="material:play_arrow" title="Run MicroPython Script" onClick={() => void tellFailure(() => runMicroPythonScript(session))} />
            )}
        </Group>
    );
});

/**
 * A flow that isn't a page gets just the button for component descriptions; the faces and the
 * timeline belong to pages.
 */
const FlowButtons = observer(function FlowButtons() {
    const { store, editorsStore, uiState, runModes } = useEditorSession();
    // The empty object allows destructuring when no editor is active; the instanceof test below
    // then ends the render.
    const { object, state } = editorsStore.activeEditor ?? {};
    if (!(object instanceof Flow) || !store.projectTypeTraits.hasFlowSupport) return null;
    const isPage = object instanceof Page;
    // The face is remembered separately for running and editing, so turning a page over in one
    // leaves the other as it was.
    const face = runModes.runtime ? 'pageRuntimeFrontFace' : 'pageEditorFrontFace';
    const showFace = (isFront: boolean) => runInAction(() => (uiState[face] = isFront));
    // Missing when the editor has no state or its state has no timeline; then the button is left
    // out.
    const timeline = state?.timeline;
    return (
        <Group>
            {isPage && (
                <>
                    <Tool icon="material:flip_to_front" title="Show front face" selected={uiState[face]} onClick={() => showFace(true)} />
                    <Tool icon="material:flip_to_back" title="Show back face" selected={!uiState[face]} onClick={() => showFace(false)} />
                    {timeline && !runModes.runtime && (
                        <Tool icon={TIMELINE_ICON} title="Show timeline" selected={timeline.isEditorActive} onClick={() => runInAction(() => (timeline.isEditorActive = !timeline.isEditorActive))} />
                    )}
                </>
            )}
            <Tool
                icon="material:comment"
                title="Show component descriptions"
                selected={uiState.showComponentDescriptions}
                onClick={() => runInAction(() => (uiState.showComponentDescriptions = !uiState.showComponentDescriptions))}
            />
        </Group>
    );
});
