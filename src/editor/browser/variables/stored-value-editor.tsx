/*
 * Shows the stored value of a persistent variable in the property grid and lets the user clear it.
 * Object variables get a status display through which their constructor parameters can be edited;
 * other values appear as read-only JSON. Changes are written to the runtime settings of the editor
 * session.
 */
import { observer } from 'mobx-react-lite';
import { useReducer } from 'react';
import { constructorParamsOf } from '../../../flow/common/types/object-variable-types.ts';
import { getObjectVariableTypeFromType } from '../../../flow/common/types/project-value-types.ts';
import type { Variable } from '../../../flow/common/variables/variable.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { CodeEditor } from '../../../ui/browser/code-editor/code-editor.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import { findEditorSession } from '../session/editor-session.ts';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../grid/property-editors.ts';
import { type ObjectValue, VariableStatus } from '../../../runtime/browser/variables/variable-status.tsx';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** What a persistent variable begins with at the next run of the project. */
const StoredValueEditor = observer(function StoredValueEditor({ objects }: PropertyEditorProps) {
    // Counting up makes React render again, so the stored value is read anew after a change. The
    // hook must stay above the early returns.
    const [, readAgain] = useReducer((count: number) => count + 1, 0);
    const variable = objects[0] as Variable;
    const store = getProjectStore(variable);
    const settings = findEditorSession(store)?.store.runtimeSettings;
    if (!settings) return null;
    const value = settings.getVariableValue(variable);
    const change = (newValue: unknown) => {
        settings.setVariableValue(variable, newValue);
        readAgain();
    };
    const type = getObjectVariableTypeFromType(store, variable.type);
    if (type) {
        // Without parameters, as when the type offers no editing, the stored value stays as it
        // was.
        const edit = async () => {
            const params = await type.editConstructorParams?.(variable, constructorParamsOf(type, value), false);
            if (params) change(params);
        };
        // Shown even when nothing is stored, so that a first value can be given.
        return <VariableStatus variable={variable} value={value as ObjectValue | undefined} onClick={() => void tellFailure(edit)} onClear={() => change(undefined)} />;
    }
    // Only undefined means nothing is stored; null, 0 and false are displayed.
    if (value === undefined) return null;
    return (
        <>
            Stored value:
            <CodeEditor mode="json" label="Stored value" value={JSON.stringify(value, undefined, 2)} onChange={() => {}} readOnly minLines={2} maxLines={20} />
            <Button onClick={() => change(undefined)}>Clear Stored Value</Button>
        </>
    );
});
registerNamedPropertyEditor('persisted-value', StoredValueEditor);
