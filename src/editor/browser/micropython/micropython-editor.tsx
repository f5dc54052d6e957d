/*
 * Edits the code of a MicroPython object and groups the typing into undo steps. Focus selects the
 * object and begins a step, a pause in typing renews it, and blur or unmounting ends it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { MicroPython } from '../../../assets/common/micropython/micropython.ts';
import { CodeEditor } from '../../../ui/browser/code-editor/code-editor.tsx';
import { EditStep } from '../grid/edit-step.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerSingleObjectEditor, useSelection } from '../session/editors/single-object-editor.ts';

/** What is typed after such a pause is another step of the project's undo, in milliseconds. */
const PAUSE = 1000;

const MicroPythonEditor = observer(function MicroPythonEditor({ editor }: { editor: Editor }) {
    const { store } = useEditorSession();
    const micropython = editor.object as MicroPython;
    const step = useMemo(() => new EditStep(store), [store]);
    const select = useSelection(editor);
    // Unmounting may come without a blur, so the step is ended here too.
    useEffect(() => () => step.end(), [step]);
    const lastChange = useRef(0);
    const change = (code: string) => {
        // Renewed before the update, so that the change falls into the new step. With changes at
        // 5000, 5400 and 6600 ms, only the third follows a gap above 1000 and starts another one.
        if (performance.now() - lastChange.current > PAUSE) step.renew();
        store.updateObject(micropython, { code });
        lastChange.current = performance.now();
    };
    const enter = () => {
        select();
        step.begin();
    };
    return (
        <CodeEditor
            mode="python"
            label="MicroPython"
            value={micropython.code}
            onChange={change}
            onFocus={enter}
            onBlur={() => step.end()}
            readOnly={!store.canEdit}
        />
    );
});

registerSingleObjectEditor(MicroPython.classInfo, MicroPythonEditor);
