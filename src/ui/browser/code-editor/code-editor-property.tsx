/*
 * Fits the code editor into a property list as a table row, with its label in the first cell if
 * there is a name. Focus and blur are given to the row's enclosure and not to the editor.
 */
import { useId } from 'react';
import { PropertyEnclosure } from '../property/property-list.tsx';
import { CodeEditor, type CodeEditorProps } from './code-editor.tsx';

export interface CodeEditorPropertyProps
    extends Pick<CodeEditorProps, 'mode' | 'value' | 'onChange' | 'onFocus' | 'onBlur' | 'readOnly' | 'lineNumber' | 'columnNumber'> {
    /** Without one the editor takes both cells of the row. */
    name?: string | undefined;
    id?: string | undefined;
    /** Pixels. */
    height?: number | undefined;
    errors?: readonly string[] | undefined;
}

/** A code editor as a row of a property list. */
export function CodeEditorProperty({ name, id: givenId, height = 200, errors, onFocus, onBlur, ...editor }: CodeEditorPropertyProps) {
    // Made even when an id is given, since hooks have to run in the same order at every drawing.
    const ownId = useId();
    // Label and editor must share this id, as a click on the label looks the editor up by it.
    const id = givenId ?? ownId;
    return (
        <PropertyEnclosure errors={errors} onFocus={onFocus} onBlur={onBlur}>
            {name && (
                <td className="code-editor-label">
                    <label htmlFor={id} onClick={() => document.getElementById(id)?.focus()}>
                        {name}
                    </label>
                </td>
            )}
            <td colSpan={name ? 1 : 2}>
                <CodeEditor {...editor} isField id={id} label={name} className="code-editor-field" style={{ height }} />
            </td>
        </PropertyEnclosure>
    );
}
