import { Component } from 'react';
import type { DialogField, FieldValues } from './dialog-fields.ts';

/** What a view gets that edits a field of a dialog. */
export interface FieldComponentProps {
    dialogContext: any;
    fieldProperties: DialogField;
    /** What stands in all fields. */
    values: FieldValues;
    /** Shared by the fields of one dialog and handed out with its result. */
    fieldContext: Record<string, any>;
    onChange: (value: any) => void;
    /** Presses the dialog's OK. */
    onOk: () => void;
}

/** Base of views that edit a field. A plain function with the same properties serves as well. */
export abstract class FieldComponent extends Component<FieldComponentProps> {}

/** Shows a record or a list, one entry a row. */
export class TableField extends FieldComponent {
    override render() {
        const value = this.props.values[this.props.fieldProperties.name] ?? {};
        return (
            <table className="generic-dialog-table">
                <tbody>
                    {Object.entries(value).map(([key, entry]) => (
                        <tr key={key}>
                            <td>{key}</td>
                            <td>{String(entry)}</td>
                        </tr>
                    ))}
                </tbody>
            </table>
        );
    }
}
