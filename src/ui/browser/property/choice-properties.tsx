import { useId, type CSSProperties, type ReactNode } from 'react';
import { Button } from '../action/button.tsx';
import { List, type ListNode } from '../list/list.tsx';
import { LabelledRow, PropertyEnclosure, type PropertyProps } from './property-list.tsx';

export interface SelectPropertyProps extends PropertyProps<string> {
    inputGroupButton?: ReactNode;
    selectStyle?: CSSProperties | undefined;
    /** `option` elements. */
    children?: ReactNode;
}

export function SelectProperty({ name, value, onChange, errors, title, inputGroupButton, selectStyle, children, ...props }: SelectPropertyProps) {
    const ownId = useId();
    const id = props.id ?? ownId;
    const field = (
        <select id={id} className="property-field" style={selectStyle} value={value ?? ''} title={title} aria-invalid={errors && errors.length > 0} onChange={event => onChange?.(event.target.value)}>
            {children}
        </select>
    );
    return (
        <PropertyEnclosure errors={errors} title={title}>
            <td>
                <label htmlFor={id}>{name}</label>
            </td>
            <td>
                {inputGroupButton ? (
                    <div className="input-group">
                        {field}
                        {inputGroupButton}
                    </div>
                ) : (
                    field
                )}
            </td>
        </PropertyEnclosure>
    );
}

export interface BooleanPropertyProps extends PropertyProps<boolean> {
    /** Draws a switch instead of a check box. */
    checkboxStyleSwitch?: boolean | undefined;
}

export function BooleanProperty({ name, value, onChange, errors, title, checkboxStyleSwitch, ...props }: BooleanPropertyProps) {
    const ownId = useId();
    const id = props.id ?? ownId;
    return (
        <LabelledRow name={name} editorId={id} errors={errors} title={title}>
            <input
                id={id}
                type="checkbox"
                role={checkboxStyleSwitch ? 'switch' : undefined}
                className={checkboxStyleSwitch ? 'switch' : undefined}
                checked={value ?? false}
                aria-label={name ? undefined : title}
                onChange={event => onChange?.(event.target.checked)}
            />
        </LabelledRow>
    );
}

export interface ButtonPropertyProps {
    name: string;
    className?: string | undefined;
    disabled?: boolean | undefined;
    errors?: readonly string[] | undefined;
    title?: string | undefined;
    onChange?: (() => void) | undefined;
}

export function ButtonProperty({ name, className, disabled, errors, title, onChange }: ButtonPropertyProps) {
    return (
        <PropertyEnclosure errors={errors} title={title}>
            <td colSpan={2}>
                <Button className={className} disabled={disabled} onClick={() => onChange?.()}>
                    {name}
                </Button>
            </td>
        </PropertyEnclosure>
    );
}

export interface SelectFromListPropertyProps<Node extends ListNode> {
    nodes: readonly Node[];
    renderNode: (node: Node) => ReactNode;
    /** A node was chosen; the owner marks it as selected. */
    onChange: (node: Node) => void;
}

export function SelectFromListProperty<Node extends ListNode>({ nodes, renderNode, onChange }: SelectFromListPropertyProps<Node>) {
    return (
        <PropertyEnclosure>
            <td colSpan={2}>
                <div className="property-nodes">
                    <List nodes={nodes} renderNode={renderNode} selectNode={onChange} />
                </div>
            </td>
        </PropertyEnclosure>
    );
}
