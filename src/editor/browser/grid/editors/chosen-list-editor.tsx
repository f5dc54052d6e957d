/*
 * Shows a property that holds a list as one line of text, the labels of its elements joined by
 * commas, beside the button with which the list is chosen. The field is read-only and its
 * `onChange` does nothing, so no change comes from the text.
 */
import { observer } from 'mobx-react-lite';
import { getLabel } from '../../../../project/common/model/labels.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { InputField } from '../../../../ui/browser/property/fields.tsx';
import { type PropertyEditorProps, registerNamedPropertyEditor } from '../property-editors.ts';
import { fieldOf } from './field-props.ts';
import { SelectButton } from './select-button.tsx';

/** A list that is put together as a whole, in the dialog of its property. */
const ChosenListEditor = observer(function ChosenListEditor(props: PropertyEditorProps) {
    // An absent value counts as an empty list. Its text is then empty, and the placeholder shows.
    const elements = (props.value ?? []) as readonly QelObject[];
    const text = elements.map(getLabel).join(', ');
    return (
        <span className="input-group">
            <InputField {...fieldOf(props)} value={text} title={props.title ?? text} placeholder="Not chosen yet" readOnly onChange={() => {}} />
            <SelectButton {...props} />
        </span>
    );
});
registerNamedPropertyEditor('chosen-list', ChosenListEditor);
