/*
 * Draws the table row of one dialog field and, below it, its help. `FieldRow` picks either the
 * view that the field brings along or a built-in control. Both read texts and messages from the
 * model and hand edits to `onChange`; what they show next comes from the model again, so a row
 * keeps no value of its own. The parts that read the model are observers and follow its changes
 * without a render of the whole dialog.
 */
import { observer } from 'mobx-react-lite';
import { useContext, useId } from 'react';
import { SubmitDialog } from '../dialog/dialog.tsx';
import { Radio } from '../property/check-controls.tsx';
import { BooleanProperty, ButtonProperty, SelectProperty } from '../property/choice-properties.tsx';
import { PasswordInputProperty, RangeProperty, TextInputProperty } from '../property/input-property.tsx';
import { PropertyEnclosure, type PropertyProps } from '../property/property-list.tsx';
import { enumItemsOf, fieldLabel, findItem, itemId, itemLabel, type DialogField, type EnumItem } from './dialog-fields.ts';
import type { GenericDialogModel } from './generic-dialog-model.ts';

export interface RadioGroupPropertyProps extends PropertyProps<string> {
    items: readonly EnumItem[];
}

/** One radio button per item, with the picture of the chosen one beside them. */
export function RadioGroupProperty({ name, value, onChange, errors, title, items }: RadioGroupPropertyProps) {
    // Ties the label to the group and is also the `name` of the buttons. Being unique on the page,
    // it keeps two groups with the same label from sharing one selection.
    const group = useId();
    // Ids are compared as text, so "2" finds the item 2. The buttons below compare by identity,
    // which works because `chosen` comes out of this same list; an unknown value leaves them all
    // unchecked.
    const chosen = findItem(items, value);
    const image = typeof chosen === 'object' ? chosen.image : undefined;
    return (
        <PropertyEnclosure errors={errors} title={title}>
            <td>
                <label id={group}>{name}</label>
            </td>
            <td>
                <div className="generic-dialog-radio">
                    <div role="radiogroup" aria-labelledby={group}>
                        {items.map(item => (
                            <Radio key={itemId(item)} name={group} checked={item === chosen} onChange={() => onChange?.(String(itemId(item)))}>
                                {itemLabel(item)}
                            </Radio>
                        ))}
                    </div>
                    {image && <img src={image} alt="" />}
                </div>
            </td>
        </PropertyEnclosure>
    );
}

export interface FieldRowProps {
    model: GenericDialogModel;
    field: DialogField;
    dialogContext: unknown;
    onChange: (value: unknown) => void;
}

export function FieldRow(props: FieldRowProps) {
    const { field } = props;
    // Components wrapped by `memo` or `observer` are objects, not functions. Strings and a missing
    // type go to the built-in controls.
    const hasOwnView = typeof field.type === 'function' || typeof field.type === 'object';
    return (
        <>
            {hasOwnView ? <OwnField {...props} /> : <BuiltInField {...props} />}
            <FieldHelp {...props} />
        </>
    );
}

/**
 * A function gets the raw texts, not the converted values. It runs inside this observer, so the
 * help is written anew when a text that it read changes.
 */
const FieldHelp = observer(({ model, field: { formText } }: FieldRowProps) => {
    const text = typeof formText === 'function' ? formText(model.texts) : formText;
    if (!text) return null;
    return (
        <tr className="property-help">
            <td />
            <td>{text}</td>
        </tr>
    );
});

/**
 * The copy of the texts reads every field, so a view is rendered again after an edit anywhere in
 * the dialog, even if it is no observer itself. Assigning to a member of that copy does not reach
 * the model; `onChange` does. `fieldContext`, in contrast, is the model's own object, and what a
 * view puts there goes out with the result.
 */
const OwnField = observer(({ model, field, dialogContext, onChange }: FieldRowProps) => {
    const submit = useContext(SubmitDialog);
    const View = field.type as Exclude<DialogField['type'], string | undefined>;
    return (
        <PropertyEnclosure errors={model.errors?.[field.name]} className={field.enclosureClassName}>
            {!field.fullLine && (
                <td>
                    <label>{fieldLabel(field)}</label>
                </td>
            )}
            <td colSpan={field.fullLine ? 2 : 1}>
                <View dialogContext={dialogContext} fieldProperties={field} values={{ ...model.texts }} fieldContext={model.context} onChange={onChange} onOk={submit} />
            </td>
        </PropertyEnclosure>
    );
});

const BuiltInField = observer(({ model, field, onChange }: FieldRowProps) => {
    // Only null and undefined become an empty text; 0 and false stay.
    const value = model.texts[field.name] ?? '';
    const row = { name: fieldLabel(field), value, onChange, errors: model.errors?.[field.name] };
    const { inputGroupButton } = field;
    // The unit goes before the type, as in `toFieldText` and `fromFieldText`: a number field with
    // the unit `frequency` holds a text such as "2KHz".
    if (field.unit) return <TextInputProperty {...row} inputGroupButton={inputGroupButton} />;
    switch (field.type) {
        case 'password':
            return <PasswordInputProperty {...row} inputGroupButton={inputGroupButton} />;
        case 'radio':
            return <RadioGroupProperty {...row} items={enumItemsOf(field, model.texts)} />;
        // With COM1 and COM2 to choose from, the value COM9 gets a hidden option, or the browser
        // would show COM1 although the converted value is undefined. An empty value needs none:
        // the first item is shown, and `fromFieldText` gives that one too.
        case 'enum': {
            const items = enumItemsOf(field, model.texts);
            return (
                <SelectProperty {...row} value={String(value)} inputGroupButton={inputGroupButton}>
                    {/* Nothing is shown as chosen while the field has no value. */}
                    {value && !findItem(items, value) && <option value={String(value)} hidden />}
                    {items.map(item => (
                        <option key={itemId(item)} value={String(itemId(item))}>
                            {itemLabel(item)}
                        </option>
                    ))}
                </SelectProperty>
            );
        }
        case 'boolean':
            return <BooleanProperty {...row} value={Boolean(value)} checkboxStyleSwitch={field.checkboxStyleSwitch} />;
        case 'range':
            return <RangeProperty {...row} value={String(value)} onChange={text => onChange(Number(text))} min={field.minValue ?? 0} max={field.maxValue ?? 100} />;
        case 'button':
            // A button has no value to give. The press still passes through the model as a change
            // to undefined, which is how an embedding view hears of it.
            return <ButtonProperty {...row} onChange={() => onChange(undefined)} />;
        default:
            return <TextInputProperty {...row} inputGroupButton={inputGroupButton} />;
    }
});
