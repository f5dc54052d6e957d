/*
 * Registers the editors for the plain types of properties when the module is loaded, so importing
 * it is enough to make them available. Each editor turns the stored value into what a control of
 * the kit shows and turns the control's answer back into a value for onChange. What they share,
 * such as placeholder and font, goes through rowOf.
 */
import { humanize } from '../../../base/common/text.ts';
import { PropertyType } from '../../../project/common/model/property-type.ts';
import { isPropertyOptional } from '../../../project/common/model/property-flags.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { BooleanProperty, SelectProperty } from '../../../ui/browser/property/choice-properties.tsx';
import { InputProperty, type InputPropertyProps } from '../../../ui/browser/property/input-property.tsx';
import { getEnumItems } from './common-value.ts';
import { type PropertyEditorProps, registerPropertyEditor } from './property-editors.ts';

/** What rows of the kit take of an editor's props. */
function rowOf({ propertyInfo, objects, updateObject: _updateObject, onChange: _onChange, ...row }: PropertyEditorProps) {
    const { monospaceFont, inputPlaceholder } = propertyInfo;
    // A placeholder can depend on the object; for several objects the first one decides.
    const placeholder = typeof inputPlaceholder === 'function' ? inputPlaceholder(objects[0]!, propertyInfo) : inputPlaceholder;
    // updateObject and onChange are taken out above and are not in the result, so every editor has
    // to pass an onChange of its own beside the spread.
    return { ...row, code: monospaceFont, placeholder };
}

/**
 * Makes an editor for one kind of input. The texts are handed to onChange unchanged, so an emptied
 * field writes '' and not undefined.
 */
const textEditor = (type: InputPropertyProps['type']) => (props: PropertyEditorProps) => {
    const { value, onChange } = props;
    // Undefined and null become an empty field, where String alone would show the words
    // "undefined" or "null". A selection with differing values arrives here as undefined too.
    return <InputProperty {...rowOf(props)} type={type} value={value === undefined || value === null ? '' : String(value)} onChange={onChange} />;
};

for (const type of [PropertyType.String, PropertyType.RelativeFile, PropertyType.RelativeFolder, PropertyType.GUID, PropertyType.NumberArrayAsString, PropertyType.ThemedColor])
    registerPropertyEditor(type, textEditor('text'));
for (const type of [PropertyType.MultilineText, PropertyType.JSON, PropertyType.JavaScript, PropertyType.CSS, PropertyType.Python, PropertyType.CPP])
    registerPropertyEditor(type, textEditor('lines'));
registerPropertyEditor(PropertyType.Color, textEditor('color'));

/** A text that is no number is marked and stays in the field; it is never written. */
registerPropertyEditor(PropertyType.Number, props => {
    const { value, onChange, objects, propertyInfo } = props;
    // The field gives text and the property wants a number: "12.5" is written as 12.5. An emptied
    // field writes undefined if the property is optional; otherwise nothing is written and the old
    // value stays, because Number('') would be 0.
    const write = (text: string) => {
        if (text !== '') onChange(Number(text));
        else if (isPropertyOptional(objects[0]!, propertyInfo)) onChange(undefined);
    };
    return <InputProperty {...rowOf(props)} type="number" value={value === undefined || value === null ? '' : String(value)} onChange={write} />;
});

// A missing value shows as unchecked, and nothing is written until the user changes it.
registerPropertyEditor(PropertyType.Boolean, props => (
    <BooleanProperty {...rowOf(props)} value={Boolean(props.value)} checkboxStyleSwitch={props.propertyInfo.checkboxStyleSwitch} onChange={props.onChange} />
));

registerPropertyEditor(PropertyType.Enum, props => {
    const { value, onChange, objects, propertyInfo } = props;
    const items = getEnumItems(objects, propertyInfo);
    // The control works with texts while ids may be of another type. The chosen text is therefore
    // looked up among the items and the id itself is written, so an id of 2 is stored as the
    // number 2 and not as "2". The empty option matches no item with a visible id and so writes
    // undefined.
    return (
        <SelectProperty {...rowOf(props)} value={String(value ?? '')} onChange={text => onChange(items.find(({ id }) => String(id) === text)?.id)}>
            {!propertyInfo.enumDisallowUndefined && <option value="" />}
            {items.map(({ id, label }) => (
                <option key={id} value={id}>
                    {label ?? humanize(String(id))}
                </option>
            ))}
        </SelectProperty>
    );
});

registerPropertyEditor(PropertyType.ObjectReference, props => {
    const { value, onChange, objects, propertyInfo } = props;
    const { maps } = getProject(objects[0]!)._assets;
    // The property must state its collection path. The names only serve as suggestions: nothing
    // here checks that the typed text is one of them, so a name whose object doesn't exist yet can
    // be written.
    const names = maps.name.getAllObjectsOfType(propertyInfo.referencedObjectCollectionPath!).map(({ name }) => name);
    // Unlike in the plain text editor, an emptied field removes the reference by writing
    // undefined.
    return <InputProperty {...rowOf(props)} type="text" value={String(value ?? '')} suggestions={names} onChange={text => onChange(text || undefined)} />;
});
