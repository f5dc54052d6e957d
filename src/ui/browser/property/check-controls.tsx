import type { ReactNode } from 'react';
import './property.css';

export interface CheckboxProps {
    checked: boolean;
    onChange: (checked: boolean) => void;
    disabled?: boolean | undefined;
    /** The label. */
    children?: ReactNode;
}

/** A check box outside of property lists. */
export function Checkbox({ checked, onChange, disabled, children }: CheckboxProps) {
    return (
        <label className="check">
            <input type="checkbox" checked={checked} disabled={disabled} onChange={event => onChange(event.target.checked)} />
            {children}
        </label>
    );
}

export interface RadioProps {
    checked: boolean;
    /** The button was chosen. */
    onChange: () => void;
    /** Buttons of one name form a group for the arrow keys. */
    name?: string | undefined;
    disabled?: boolean | undefined;
    children?: ReactNode;
}

/** A radio button outside of property lists; its owner decides which one of a group is checked. */
export function Radio({ checked, onChange, name, disabled, children }: RadioProps) {
    return (
        <label className="check">
            <input type="radio" name={name} checked={checked} disabled={disabled} onChange={() => onChange()} />
            {children}
        </label>
    );
}
