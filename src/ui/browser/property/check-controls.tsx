import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { classNames } from '../class-names.ts';
import type { FieldProps } from './fields.tsx';
import './property.css';

export interface CheckFieldProps extends FieldProps<boolean> {
    /** Draws a switch instead of a check box. */
    isSwitch?: boolean | undefined;
}

/** The box alone. With a mixed value it is neither on nor off, and a click turns it on. */
export function CheckField({ id, value, onChange, title, label, invalid, readOnly, disabled, mixed = false, isSwitch, className, style }: CheckFieldProps) {
    const box = useRef<HTMLInputElement>(null);
    useLayoutEffect(() => {
        box.current!.indeterminate = mixed;
    });
    return (
        <input
            ref={box}
            id={id}
            type="checkbox"
            role={isSwitch ? 'switch' : undefined}
            className={classNames(isSwitch && 'switch', readOnly && 'property-read-only', className)}
            style={style}
            checked={!mixed && value === true}
            title={title}
            aria-label={label}
            aria-invalid={invalid || undefined}
            disabled={disabled || readOnly}
            onChange={event => onChange?.(event.target.checked)}
        />
    );
}

export interface CheckboxProps extends Pick<CheckFieldProps, 'onChange' | 'readOnly' | 'disabled' | 'mixed' | 'title'> {
    checked: boolean;
    /** The label. */
    children?: ReactNode;
}

/** A check box with its label beside it. */
export function Checkbox({ checked, title, children, ...box }: CheckboxProps) {
    return (
        <label className="check" title={title}>
            <CheckField {...box} value={checked} />
            {typeof children === 'string' ? <span className="check-text">{children}</span> : children}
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
