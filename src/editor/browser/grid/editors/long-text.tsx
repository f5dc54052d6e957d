import { observer } from 'mobx-react-lite';
import { type FunctionComponent, useRef } from 'react';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { CodeEditor } from '../../../../ui/browser/code-editor/code-editor.tsx';
import { keyOfSelection } from '../common-value.ts';
import type { PropertyEditorProps } from '../property-editors.ts';
import { textOf } from './field-props.ts';

/** The browser lays out all of the text in a field, which takes half a second for a million letters. */
const LONGEST_IN_FIELD = 50_000;

/** The editor of a text in a field, and for a very long one another that draws only the lines in view. It has the letters of the field. */
export function forAnyLength(fieldEditor: FunctionComponent<PropertyEditorProps>, isCode = false) {
    const FieldEditor = observer(fieldEditor);
    return observer(function TextOfAnyLength(props: PropertyEditorProps) {
        const text = textOf(props.value);
        const selection = keyOfSelection(props.objects);
        // It stays the same while one types, or the focus would be lost.
        const chosen = useRef<{ selection: string; isLong: boolean }>(undefined);
        if (chosen.current?.selection !== selection) chosen.current = { selection, isLong: text.length > LONGEST_IN_FIELD };
        if (!chosen.current.isLong) return <FieldEditor {...props} />;
        const { id, label, readOnly, onChange, propertyInfo } = props;
        const isProse = !isCode && !propertyInfo.monospaceFont;
        return <CodeEditor key={selection} {...{ id, label, readOnly, onChange }} mode="text" value={text} minLines={2} maxLines={20} isField className={classNames('code-editor-field', isProse && 'code-editor-prose')} />;
    });
}
