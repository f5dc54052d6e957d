/*
 * Chooses a field component by `type` and sets it into a labelled row, alone or in a group with a
 * suggestion menu and the caller's buttons. No value is stored here: the text comes in through the
 * props, and typing and choosing a suggestion both go out through the same `onChange`. The small
 * components at the end only fix the `type`, so a change to the shared row reaches all of them.
 */
import { observer } from 'mobx-react-lite';
import { useId, type ReactNode } from 'react';
import { DropdownItem, MenuToggle } from '../action/dropdown-actions.tsx';
import { Icon } from '../icon/icon.tsx';
import { InputField, MultilineField, NumberField, RangeField } from './fields.tsx';
import { LabelledRow, type PropertyProps } from './property-list.tsx';

export interface InputPropertyProps extends PropertyProps<string> {
    type: 'text' | 'password' | 'number' | 'range' | 'color' | 'lines';
    min?: number | undefined;
    max?: number | undefined;
    step?: number | undefined;
    /** Shown while the field is empty. */
    placeholder?: string | undefined;
    /** The text is code: letters of equal width, and no spelling check. */
    code?: boolean | undefined;
    /** Texts that the user can choose instead of typing. */
    suggestions?: readonly string[] | undefined;
    /** One or several buttons joined to the field. */
    inputGroupButton?: ReactNode;
}

/** A row with an input of any kind. Every edit reports the field's text. */
export const InputProperty = observer(function InputProperty(props: InputPropertyProps) {
    // The focus handlers are taken out of `editor` because they belong to the row: there, moving
    // from the field to its menu or button doesn't count as leaving. Whatever stays in `editor`,
    // such as `value`, `min` or `readOnly`, goes on to the field.
    const { name, onChange, errors, title, type, suggestions = [], inputGroupButton, formText, onFocus, onBlur, ...editor } = props;
    // Called even when an id is given, since React needs the same hooks in every render.
    const ownId = useId();
    const id = props.id ?? ownId;
    // `id` has to come after the spread, because `editor` may carry an undefined one that would
    // hide the generated id and part the label from its field. Where the name is missing or empty,
    // the title serves as the field's label. An empty `errors` list counts as valid.
    const shared = { ...editor, id, title, onChange, label: name ? undefined : title, invalid: (errors?.length ?? 0) > 0 };
    // Text, password and colour share the last branch, the only one that passes `type` on.
    const field =
        type === 'number' ? (
            <NumberField {...shared} />
        ) : type === 'range' ? (
            <RangeField {...shared} />
        ) : type === 'lines' ? (
            <MultilineField {...shared} />
        ) : (
            <InputField {...shared} type={type} />
        );
    const canChoose = suggestions.length > 0;
    return (
        <LabelledRow name={name} editorId={id} errors={errors} title={title} formText={formText} onFocus={onFocus} onBlur={onBlur}>
            {canChoose || inputGroupButton ? (
                <div className="input-group">
                    {field}
                    {canChoose && (
                        <MenuToggle
                            title="Suggestions"
                            enabled={!props.readOnly && !props.disabled}
                            placement="below-end"
                            content={<Icon icon="material:expand_more" size={16} />}
                            className="action"
                        >
                            {suggestions.map(text => (
                                <DropdownItem key={text} text={text} onClick={() => onChange?.(text)} />
                            ))}
                        </MenuToggle>
                    )}
                    {inputGroupButton}
                </div>
            ) : (
                field
            )}
        </LabelledRow>
    );
});

type KindProps = Omit<InputPropertyProps, 'type'>;

/**
 * `type` stands after the spread, so nothing in the props can replace it.
 */
export const TextInputProperty = (props: KindProps) => <InputProperty {...props} type="text" />;
export const MultilineTextProperty = (props: KindProps) => <InputProperty {...props} type="lines" />;
export const PasswordInputProperty = (props: KindProps) => <InputProperty {...props} type="password" />;
export const NumberInputProperty = (props: KindProps) => <InputProperty {...props} type="number" />;
export const RangeProperty = (props: KindProps) => <InputProperty {...props} type="range" />;
export const ColorInputProperty = (props: KindProps) => <InputProperty {...props} type="color" />;
