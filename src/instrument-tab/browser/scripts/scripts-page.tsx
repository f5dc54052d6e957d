/*
 * Draws the scripts page: the list of shortcuts, the code of the selected one, and the toolbar.
 * The components share the scriptsModel of their appStore: a click in the list changes
 * navigationStore, the model derives selectedScript from that, and list and editor draw again.
 * What is typed goes to setCode and stays in the model, apart from what is stored, until it is
 * saved or dropped. A failure comes back through the model too, as a message above the code and a
 * line for the cursor.
 */
import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { stringCompare } from '../../../base/common/text.ts';
import { showShortcutDialog } from '../../../shortcuts/browser/shortcut-dialog.tsx';
import { type ActionType, getActionTypeLabel, getShortcutChanges, type IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { ButtonAction, IconAction } from '../../../ui/browser/action/actions.tsx';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { CodeEditor, type CodeEditorMode } from '../../../ui/browser/code-editor/code-editor.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { Body, Toolbar, ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { Splitter } from '../../../ui/browser/splitter/splitter.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { Terminal } from '../terminal/terminal.tsx';
import { getRunningShortcut, stopActiveShortcut } from './execute-shortcut.ts';
import { offerUnsavedScript } from './unsaved-script.ts';
import './scripts-page.css';

interface PageProps {
    appStore: InstrumentAppStore;
}

/**
 * The Record makes the compiler ask for a mode as soon as ActionType gets another member.
 */
const MODES: Record<ActionType, CodeEditorMode> = { 'scpi-commands': 'scpi', commands: 'scpi', javascript: 'javascript', micropython: 'python' };

/**
 * The work is handed over uncalled, so that tellFailure can also catch what it throws at once.
 */
const run = (work: () => unknown) => () => void tellFailure(work);

/** The scripts of an instrument beside the code of the selected one and, if wanted, the terminal. */
export const ScriptsEditor = observer(function ScriptsEditor({ appStore }: PageProps) {
    const { terminalVisible, selectedScript } = appStore.scriptsModel;
    // The key mounts a new DetailsView for each script selected: its effects run anew, and no undo
    // steps carry over from one script to the next.
    const scripts = (
        <Splitter type="horizontal" sizes="240px|100%" persistId="instrument/lists/splitter" childrenOverflow="hidden|hidden">
            <MasterView appStore={appStore} />
            {selectedScript ? <DetailsView key={selectedScript.id} appStore={appStore} script={selectedScript} /> : <EmptyState text="Scripts are the code of shortcuts. Drop one here, or add one." />}
        </Splitter>
    );
    // The scripts keep their place, and so their views, when the terminal comes and goes.
    return (
        <Splitter
            type="horizontal"
            sizes={terminalVisible ? '50%|50%' : '100%'}
            persistId={terminalVisible ? 'instrument/window/scripts/splitter' : undefined}
            childrenOverflow="hidden|hidden"
        >
            {scripts}
            {terminalVisible && <Terminal appStore={appStore} showShortcuts showHelp showSideBar="on-demand" />}
        </Splitter>
    );
});

const MasterView = observer(function MasterView({ appStore }: PageProps) {
    const { scriptsModel, shortcutsStore, navigationStore } = appStore;
    const { selectedScript } = scriptsModel;
    // The spread makes a new array, so sorting leaves the store's own order alone.
    const scripts = [...shortcutsStore.shortcuts.values()].sort((a, b) => stringCompare(a.name, b.name));
    // With nothing selected the comparison is with undefined, and no row is marked.
    const nodes = scripts.map(script => ({ id: script.id, text: script.name, script, selected: script.id === selectedScript?.id }));
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader>
                <IconAction icon="material:add" title="Add script" onClick={run(() => scriptsModel.addScript())} />
                <IconAction icon="material:delete" title="Delete script" enabled={selectedScript !== undefined} onClick={run(() => scriptsModel.deleteScript())} />
            </ToolbarHeader>
            <Body>
                <List
                    nodes={nodes}
                    label="Scripts"
                    selectNode={({ id }) => void navigationStore.changeSelectedScriptId(id)}
                    renderNode={({ script }) => (
                        <>
                            <span className="row-text">{script.name}</span>
                            <span className="script-type">{getActionTypeLabel(script.action.type)}</span>
                        </>
                    )}
                />
            </Body>
        </VerticalHeaderWithBody>
    );
});

const DetailsView = observer(function DetailsView({ appStore, script }: PageProps & { script: IShortcut }) {
    const { scriptsModel, shortcutsStore, groupsStore } = appStore;
    // The model gives only a failure of the selected script. If its code had unsaved changes when
    // it failed, the message comes without a line: the alert shows, but the cursor stays.
    const { failure } = scriptsModel;
    const { lineNumber, columnNumber } = failure ?? {};
    // An editor that is there already keeps what can be undone in it.
    useEffect(() => void (lineNumber !== undefined && scriptsModel.codeEditor?.goTo(lineNumber, columnNumber)), [failure]);
    // Runs on mounting only, thus when a script is opened and not at each keystroke.
    useEffect(() => void offerUnsavedScript(scriptsModel, script), []);
    const edit = () => {
        const save = (edited: IShortcut) => shortcutsStore.updateShortcut(getShortcutChanges(script, edited));
        showShortcutDialog(shortcutsStore, groupsStore, script, save, undefined, undefined, undefined, true);
    };
    // The editor shows the typed text, or the stored one while nothing is typed. Its ref puts the
    // handle into the model for undo, redo and insertText, and null on unmounting, when these do
    // nothing.
    return (
        <VerticalHeaderWithBody>
            <Toolbar className="script-tools">
                <ButtonAction text="Edit Shortcut" title="Edit shortcut" onClick={edit} />
                <IconAction icon="material:search" title="Search and replace" onClick={() => scriptsModel.codeEditor?.openSearchbox()} />
            </Toolbar>
            {failure && <AlertDanger onDismiss={() => scriptsModel.dismissError()}>{failure.message}</AlertDanger>}
            <Body className="script-code">
                <CodeEditor
                    ref={handle => void (scriptsModel.codeEditor = handle)}
                    mode={MODES[script.action.type]}
                    value={scriptsModel.code}
                    onChange={text => scriptsModel.setCode(text)}
                    lineNumber={lineNumber}
                    columnNumber={columnNumber}
                />
            </Body>
        </VerticalHeaderWithBody>
    );
});

export const ScriptsTools = observer(function ScriptsTools({ appStore }: PageProps) {
    // Save goes through undoManager, where setCode has put the model while it is modified.
    const { scriptsModel, undoManager } = appStore;
    // toggleTerminal can be taken off the model because it is an arrow function; upload and run
    // are methods and must be called on it.
    const { modified, canUpload, canRun, terminalVisible, toggleTerminal } = scriptsModel;
    // Doesn't depend on the selected script: Stop takes the place of Run whichever shortcut is
    // running, and even while canRun is false.
    const isRunning = getRunningShortcut() !== undefined;
    // With "a" stored and "b" typed, Save and Run Saved appear, and Run Saved executes "a". Once
    // the text is emptied modified is false, so Save goes and the button says Run.
    return (
        <>
            {modified && <ButtonAction text="Save" title="Save changes" icon="material:save" onClick={() => void undoManager.commit()} />}
            {canUpload && <ButtonAction text="Upload" title="Upload script to instrument" icon="material:file_upload" onClick={run(() => scriptsModel.upload())} />}
            {/* One button, so that it keeps the focus. */}
            {isRunning ? (
                <ButtonAction text="Stop" title="Stop" icon="material:stop" className="button-danger" onClick={stopActiveShortcut} />
            ) : (
                canRun && <ButtonAction text={modified ? 'Run Saved' : 'Run'} title={modified ? 'Run what was saved last, without your changes' : 'Run'} icon="material:play_arrow" onClick={run(() => scriptsModel.run())} />
            )}
            <ButtonAction text={terminalVisible ? 'Hide Terminal' : 'Show Terminal'} title={terminalVisible ? 'Hide terminal' : 'Show terminal'} onClick={toggleTerminal} />
        </>
    );
});
