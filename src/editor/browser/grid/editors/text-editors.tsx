/*
 * Registers the editors for values that are edited as text: strings, numbers, colours, GUIDs and
 * code. Each one turns the props of the grid into those of a field and passes the new value to
 * `onChange`. Strings go to a name editor when they have to be unique and to a plain line
 * otherwise. Editors that are keyed by the selection start afresh when other objects are selected.
 */
import { guid } from '../../../../base/common/guid.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import { isPropertyOptional } from '../../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { CodeEditor, type CodeEditorMode } from '../../../../ui/browser/code-editor/code-editor.tsx';
import { InputField, MultilineField, NumberField } from '../../../../ui/browser/property/fields.tsx';
import { keyOfSelection } from '../common-value.ts';
import { evaluateNumber } from '../evaluate-number.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { fieldOf, textOf } from './field-props.ts';
import { forAnyLength } from './long-text.tsx';
import { NameEditor } from './name-editor.tsx';
import { SelectButton } from './select-button.tsx';

/**
 * The button has to stand in the same element as the field: SelectButton searches its parent for
 * the input to learn which text is selected.
 */
const LineEditor = forAnyLength(props => {
    const field = <InputField {...fieldOf(props)} />;
    if (!props.propertyInfo.onSelect) return field;
    return (
        <span className="input-group">
            {field}
            <SelectButton {...props} />
        </span>
    );
});
const TextEditor = (props: PropertyEditorProps) => {
    // Any one of the three flags is enough for the name editor.
    const { unique, uniqueIdentifier, uniqueInProject } = props.propertyInfo;
    return unique || uniqueIdentifier || uniqueInProject ? <NameEditor key={keyOfSelection(props.objects)} {...props} /> : <LineEditor {...props} />;
};
registerPropertyEditor(PropertyType.String, TextEditor);
// The array is edited as the text in which it is stored; nothing is parsed here.
registerPropertyEditor(PropertyType.NumberArrayAsString, TextEditor);
registerPropertyEditor(PropertyType.MultilineText, forAnyLength(props => <MultilineField {...fieldOf(props)} />));
registerPropertyEditor(PropertyType.Color, props => <InputField {...fieldOf(props)} type="color" />);

// A click on the icon replaces the value at once with a new GUID, without asking.
registerPropertyEditor(PropertyType.GUID, props => (
    <span className="input-group">
        <InputField {...fieldOf(props)} code />
        <IconAction icon="material:refresh" iconSize={14} title="New GUID" enabled={!props.readOnly} onClick={() => props.onChange(guid())} />
    </span>
));

registerPropertyEditor(PropertyType.Number, props => {
    const { onChange, objects, propertyInfo } = props;
    const write = (text: string) => {
        // The field may still hand over its text after the object was deleted; it is dropped then.
        if (!isObjectExists(objects[0]!)) return;
        // Empty text needs its own case because `Number('')` is 0. It unsets an optional property
        // and leaves a required one as it was, while "12" is written as the number 12.
        if (text !== '') onChange(Number(text));
        else if (isPropertyOptional(objects[0]!, propertyInfo)) onChange(undefined);
    };
    // An expression such as "2 * 8" is evaluated to 16 with the project of the first object. One
    // that fails or isn't finite gives undefined.
    return <NumberField key={keyOfSelection(objects)} {...fieldOf(props)} evaluate={text => evaluateNumber(objects[0]!, text)} onChange={write} />;
});

/** Every change is written at once, so that nothing is lost whatever happens next. */
const codeEditor = (mode: CodeEditorMode) => (props: PropertyEditorProps) => {
    // This editor draws its own label, tied to the code field by the id. The key keeps the inner
    // state of the code field from passing to other objects.
    const { id, label, value, readOnly, onChange, objects } = props;
    return (
        <div className="property-code-editor">
            <label htmlFor={id}>{label}</label>
            <CodeEditor
                key={keyOfSelection(objects)}
                id={id}
                label={label}
                mode={mode}
                value={textOf(value)}
                onChange={onChange}
                readOnly={readOnly}
                minLines={2}
                maxLines={50}
                isField
                className="code-editor-field"
            />
        </div>
    );
};
registerPropertyEditor(PropertyType.JSON, codeEditor('json'), 'row');
registerPropertyEditor(PropertyType.JavaScript, codeEditor('javascript'), 'row');
registerPropertyEditor(PropertyType.CSS, codeEditor('css'), 'row');
registerPropertyEditor(PropertyType.Python, codeEditor('python'), 'row');
registerPropertyEditor(PropertyType.CPP, codeEditor('c_cpp'), 'row');
