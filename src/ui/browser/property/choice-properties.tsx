/*
 * Rows of a property list in which the user chooses or triggers something instead of typing. The
 * select and the check box split their props: what concerns the row goes to `LabelledRow`, the
 * rest to the bare field, and one id ties the two together. The button and the list have no label
 * and fill both columns of a `PropertyEnclosure`. None of them keeps a value: it comes in through
 * props, and a choice is reported through `onChange`.
 */
import { useId, type CSSProperties, type ReactNode } from 'react';
import { Button } from '../action/button.tsx';
import { List, type ListNode } from '../list/list.tsx';
import { CheckField } from './check-controls.tsx';
import { SelectField } from './fields.tsx';
import { LabelledRow, PropertyEnclosure, type PropertyProps } from './property-list.tsx';

export interface SelectPropertyProps extends PropertyProps<string> {
    /**
     * Stands right after the select, in a group with it.
     */
    inputGroupButton?: ReactNode;
    selectStyle?: CSSProperties | undefined;
    /** `option` elements. */
    children?: ReactNode;
}

export function SelectProperty({ name = '', errors, formText, onFocus, onBlur, inputGroupButton, selectStyle, ...props }: SelectPropertyProps) {
    // Called even when the owner gives an id, because hooks must run in the same order at each
    // render.
    const ownId = useId();
    const id = props.id ?? ownId;
    // What follows the spread wins over the same names in the props. A missing or empty list of
    // errors leaves the field valid; a single error marks it.
    const field = <SelectField {...props} id={id} style={selectStyle} invalid={(errors?.length ?? 0) > 0} />;
    return (
        <LabelledRow name={name} editorId={id} errors={errors} title={props.title} formText={formText} onFocus={onFocus} onBlur={onBlur}>
            {inputGroupButton ? (
                <div className="input-group">
                    {field}
                    {inputGroupButton}
                </div>
            ) : (
                field
            )}
        </LabelledRow>
    );
}

export interface BooleanPropertyProps extends PropertyProps<boolean> {
    /** Draws a switch instead of a check box. */
    checkboxStyleSwitch?: boolean | undefined;
}

export function BooleanProperty({ name, errors, formText, onFocus, onBlur, checkboxStyleSwitch, ...props }: BooleanPropertyProps) {
    const ownId = useId();
    const id = props.id ?? ownId;
    // With an empty name the row has no text to name the box, so the title is read out instead.
    // Otherwise `aria-label` stays unset, as it would take precedence over the visible label.
    return (
        <LabelledRow name={name} editorId={id} errors={errors} title={props.title} formText={formText} onFocus={onFocus} onBlur={onBlur}>
            <CheckField {...props} id={id} isSwitch={checkboxStyleSwitch} label={name ? undefined : props.title} />
        </LabelledRow>
    );
}

export interface ButtonPropertyProps {
    name: string;
    className?: string | undefined;
    disabled?: boolean | undefined;
    errors?: readonly string[] | undefined;
    title?: string | undefined;
    /**
     * Called at a click, without the event or a value. Left out, the click does nothing.
     */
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

/**
 * Generic so that `renderNode` and `onChange` get the owner's own type of node back, with whatever
 * it holds beyond a `ListNode`. Here `Node` is that type parameter, not the DOM's.
 */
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
