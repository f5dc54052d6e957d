import { observer } from 'mobx-react-lite';
import { useEffect, useMemo, useRef } from 'react';
import { MicroPython } from '../../../assets/common/micropython/micropython.ts';
import { getAncestorOfType } from '../../../project/common/model/object-tree.ts';
import { CodeEditor } from '../../../ui/browser/code-editor/code-editor.tsx';
import { EditStep } from '../grid/edit-step.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { Editor } from '../session/editors/editor.ts';
import { registerEditorKind } from '../session/editors/editor-registry.ts';

/** What is typed after such a pause is another step of the project's undo, in milliseconds. */
const PAUSE = 1000;

const MicroPythonEditor = observer(function MicroPythonEditor({ editor }: { editor: Editor }) {
    const { store, navigationStore } = useEditorSession();
    const micropython = editor.object as MicroPython;
    const step = useMemo(() => new EditStep(store), [store]);
    const panel = useMemo(() => ({ selectedObject: micropython, ...(editor.state && { editorState: editor.state }) }), [micropython, editor.state]);
    useEffect(() => navigationStore.mountPanel(panel), [panel, navigationStore]);
    useEffect(() => () => step.end(), [step]);
    const lastChange = useRef(0);
    const change = (code: string) => {
        if (performance.now() - lastChange.current > PAUSE) step.renew();
        store.updateObject(micropython, { code });
        lastChange.current = performance.now();
    };
    const enter = () => {
        navigationStore.setSelectedPanel(panel);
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

registerEditorKind({
    find: object => {
        const micropython = getAncestorOfType(object, MicroPython.classInfo);
        return micropython && { object: micropython, ...(object !== micropython && { subObject: object }) };
    },
    View: MicroPythonEditor,
    createState: object => ({ selectedObjects: [object] })
});
