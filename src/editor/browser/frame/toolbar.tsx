/*
 * Draws a bar with save, undo, redo and the switch of run modes. As an observer it follows the
 * store and its undo manager, which decide what is enabled. Saving is asynchronous, so its promise
 * goes through tellFailure.
 */
import { observer } from 'mobx-react-lite';
import { RunModeSwitch } from '../../../runtime/browser/run-mode-switch.tsx';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { useEditorSession } from '../editor-session.ts';
import './toolbar.css';

export const Toolbar = observer(function Toolbar() {
    const { store, runModes } = useEditorSession();
    // The same manager supplies the descriptions, the enabled states and the commands.
    const { undoManager } = store;
    return (
        <div className="project-toolbar" role="toolbar" aria-label="Project">
            <IconAction icon="material:save" title="Save" enabled={store.isModified} onClick={() => void tellFailure(() => store.save())} />
            <IconAction icon="material:undo" title={`Undo ${undoManager.undoDescription ?? ''}`} enabled={undoManager.canUndo} onClick={() => undoManager.undo()} />
            <IconAction icon="material:redo" title={`Redo ${undoManager.redoDescription ?? ''}`} enabled={undoManager.canRedo} onClick={() => undoManager.redo()} />
            <RunModeSwitch modes={runModes} />
        </div>
    );
});
