import { guid } from '../../../../base/common/guid.ts';
import { evalConstantExpression } from '../../../../flow/common/expression/expression.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import { isPropertyOptional } from '../../../../project/common/model/property-flags.ts';
import { PropertyType } from '../../../../project/common/model/property-type.ts';
import { getProject } from '../../../../project/common/project/project-helpers.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { CodeEditor, type CodeEditorMode } from '../../../../ui/browser/code-editor/code-editor.tsx';
import { InputField, MultilineField, NumberField } from '../../../../ui/browser/property/fields.tsx';
import { keyOfSelection } from '../common-value.ts';
import { type PropertyEditorProps, registerPropertyEditor } from '../property-editors.ts';
import { fieldOf, textOf } from './field-props.ts';
import { NameEditor } from './name-editor.tsx';
import { SelectButton } from './select-button.tsx';

const TextEditor = (props: PropertyEditorProps) => {
    const { unique, uniqueIdentifier, onSelect } = props.propertyInfo;
    if (unique || uniqueIdentifier) return <NameEditor key={keyOfSelection(props.objects)} {...props} />;
    if (!onSelect) return <InputField {...fieldOf(props)} />;
    return (
        <span className="input-group">
            <InputField {...fieldOf(props)} />
            <SelectButton {...props} />
        </span>
    );
};
registerPropertyEditor(PropertyType.String, TextEditor);
registerPropertyEditor(PropertyType.NumberArrayAsString, TextEditor);
registerPropertyEditor(PropertyType.MultilineText, props => <MultilineField {...fieldOf(props)} />);
registerPropertyEditor(PropertyType.Color, props => <InputField {...fieldOf(props)} type="color" />);

registerPropertyEditor(PropertyType.GUID, props => (
    <span className="input-group">
        <InputField {...fieldOf(props)} code />
        <IconAction icon="material:refresh" iconSize={14} title="New GUID" enabled={!props.readOnly} onClick={() => props.onChange(guid())} />
    </span>
));

/** The result of a text such as "2 * 8", with the constants of the project. */
function evaluate({ objects }: PropertyEditorProps, text: string): number | undefined {
    try {
        const { value } = evalConstantExpression(getProject(objects[0]!), text);
        return typeof value === 'number' && !Number.isNaN(value) ? value : undefined;
    } catch {
        return undefined;
    }
}

registerPropertyEditor(PropertyType.Number, props => {
    const { onChange, objects, propertyInfo } = props;
    const write = (text: string) => {
        if (!isObjectExists(objects[0]!)) return;
        if (text !== '') onChange(Number(text));
        else if (isPropertyOptional(objects[0]!, propertyInfo)) onChange(undefined);
    };
    return <NumberField key={keyOfSelection(objects)} {...fieldOf(props)} evaluate={text => evaluate(props, text)} onChange={write} />;
});

/** Every change is written at once, so that nothing is lost whatever happens next. */
const codeEditor = (mode: CodeEditorMode) => (props: PropertyEditorProps) => {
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
