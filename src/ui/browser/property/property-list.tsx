import { Children, type ReactNode } from 'react';
import { classNames } from '../class-names.ts';
import { useFocusNotice } from './focus-notice.ts';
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
    /** The value can be seen, and copied from a field, but not changed. */
    readOnly?: boolean | undefined;
    /** The value has no meaning at present. */
    disabled?: boolean | undefined;
    /** The row stands for several objects whose values differ: none of them is shown. */
    mixed?: boolean | undefined;
    /** Help, shown under the editor. */
    formText?: ReactNode;
    /** The editor got the focus. Once, also when it goes on to a button or menu of the row. */
    onFocus?: (() => void) | undefined;
    /** The focus has left the row, or the row has gone with it. */
    onBlur?: (() => void) | undefined;
}

/** Stands where a mixed value would. */
export const MIXED = '—';

/** A form: names at the left, editors at the right. */
export function PropertyList({ children }: { children?: ReactNode }) {
    return (
        <table role="presentation" className="property-list">
            <colgroup>
                <col className="property-names" />
                <col />
            </colgroup>
            <tbody>{children}</tbody>
        </table>
    );
}

export interface PropertyEnclosureProps extends Pick<PropertyProps, 'errors' | 'title' | 'onFocus' | 'onBlur'> {
    className?: string | undefined;
    /** The cells (`td`) of the row. */
    children?: ReactNode;
}

/** One row of a property list, followed by its messages. */
export function PropertyEnclosure({ errors, title, onFocus, onBlur, className, children }: PropertyEnclosureProps) {
    const focusNotice = useFocusNotice(onFocus, onBlur);
    const hasLabel = Children.toArray(children).length > 1;
    return (
        <>
            <tr title={title} className={className} {...focusNotice}>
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

interface LabelledRowProps extends PropertyEnclosureProps, Pick<PropertyProps, 'name' | 'formText'> {
    /** The editor that the label belongs to. */
    editorId?: string | undefined;
}

/** The row of an editor: with a name, be it empty, it has a label cell; without one the editor takes the whole width. */
export function LabelledRow({ name, editorId, formText, children, ...row }: LabelledRowProps) {
    return (
        <PropertyEnclosure {...row}>
            {name !== undefined && (
                <td>
                    <label htmlFor={editorId} title={row.title ?? name}>
                        {name}
                    </label>
                </td>
            )}
            <td colSpan={name === undefined ? 2 : 1}>
                {children}
                {formText && <div className="property-form-text">{formText}</div>}
            </td>
        </PropertyEnclosure>
    );
}
