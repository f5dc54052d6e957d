import { Children, type ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import './property.css';

/** What every row with a name, a value and an editor takes. */
export interface PropertyProps<Value = string> {
    name?: string | undefined;
    value?: Value | undefined;
    onChange?: ((value: Value) => void) | undefined;
    /** What is wrong with the value, in words for the user. */
    errors?: readonly string[] | undefined;
    id?: string | undefined;
    title?: string | undefined;
}

/** A form: names at the left, editors at the right. */
export function PropertyList({ children }: { children?: ReactNode }) {
    return (
        <table role="presentation" className="property-list">
            <tbody>{children}</tbody>
        </table>
    );
}

export interface PropertyEnclosureProps {
    errors?: readonly string[] | undefined;
    title?: string | undefined;
    className?: string | undefined;
    /** The cells (`td`) of the row. */
    children?: ReactNode;
}

/** One row of a property list, followed by its messages. */
export function PropertyEnclosure({ errors, title, className, children }: PropertyEnclosureProps) {
    const hasLabel = Children.toArray(children).length > 1;
    return (
        <>
            <tr title={title} className={className}>
                {children}
            </tr>
            {errors && errors.length > 0 && (
                <tr className={classNames('property-errors', className)}>
                    {hasLabel && <td />}
                    <td colSpan={hasLabel ? 1 : 2} role="alert">
                        {errors.map(message => (
                            <div key={message}>{message}</div>
                        ))}
                    </td>
                </tr>
            )}
        </>
    );
}

interface LabelledRowProps extends PropertyEnclosureProps {
    name?: string | undefined;
    /** The editor that the label belongs to. */
    editorId?: string | undefined;
}

/** The row of an editor: with a name it has a label cell, without one the editor takes the whole width. */
export function LabelledRow({ name, editorId, children, ...row }: LabelledRowProps) {
    return (
        <PropertyEnclosure {...row}>
            {name && (
                <td>
                    <label htmlFor={editorId}>{name}</label>
                </td>
            )}
            <td colSpan={name ? 1 : 2}>{children}</td>
        </PropertyEnclosure>
    );
}
