import { useId, type ReactNode } from 'react';
import { DropdownItem, MenuToggle } from '../action/dropdown-actions.tsx';
import { Icon } from '../icon/icon.tsx';
import { LabelledRow, type PropertyProps } from './property-list.tsx';

export interface InputPropertyProps extends PropertyProps<string> {
    type: 'text' | 'password' | 'number' | 'range' | 'color';
    min?: number | undefined;
    max?: number | undefined;
    /** Texts that the user can choose instead of typing. */
    suggestions?: readonly string[] | undefined;
    /** One or several buttons joined to the field. */
    inputGroupButton?: ReactNode;
    formText?: ReactNode;
    /** The field is left. */
    onBlur?: (() => void) | undefined;
}

const FIELD_CLASS: Partial<Record<InputPropertyProps['type'], string>> = { range: '', color: 'property-color' };

/** A row with an input of any kind. Every edit reports the field's text. */
export function InputProperty(props: InputPropertyProps) {
    const { name, value, onChange, errors, title, type, min, max, suggestions = [], inputGroupButton, formText, onBlur } = props;
    const ownId = useId();
    const id = props.id ?? ownId;
    const field = (
        <input
            id={id}
            type={type}
            className={FIELD_CLASS[type] ?? 'property-field'}
            value={value ?? ''}
            min={min}
            max={max}
            title={title}
            aria-label={name ? undefined : title}
            aria-invalid={errors && errors.length > 0}
            onChange={event => onChange?.(event.target.value)}
            onBlur={onBlur}
        />
    );
    const isGroup = suggestions.length > 0 || inputGroupButton;
    return (
        <LabelledRow name={name} editorId={id} errors={errors} title={title}>
            {isGroup ? (
                <div className="input-group">
                    {field}
                    {suggestions.length > 0 && (
                        <MenuToggle title="Suggestions" placement="below-end" content={<Icon icon="material:expand_more" size={18} />} className="action">
                            {suggestions.map(text => (
                                <DropdownItem key={text} text={text} onClick={() => onChange?.(text)} />
                            ))}
                        </MenuToggle>
                    )}
                    {inputGroupButton}
                </div>
            ) : type === 'range' ? (
                <div className="property-range">
                    {field}
                    <output htmlFor={id}>{value}</output>
                </div>
            ) : (
                field
            )}
            {formText && <div className="property-form-text">{formText}</div>}
        </LabelledRow>
    );
}

type KindProps = Omit<InputPropertyProps, 'type'>;

export const TextInputProperty = (props: KindProps) => <InputProperty {...props} type="text" />;
export const PasswordInputProperty = (props: KindProps) => <InputProperty {...props} type="password" />;
export const NumberInputProperty = (props: KindProps) => <InputProperty {...props} type="number" />;
export const RangeProperty = (props: KindProps) => <InputProperty {...props} type="range" />;
export const ColorInputProperty = (props: KindProps) => <InputProperty {...props} type="color" />;
