/*
 * Joins a `GenericDialogModel` to what is seen of it. The model is made once from the definition
 * and the initial values; the rows are drawn from its visible fields, and edits go back to it
 * through `change`. In a dialog, OK runs `model.submit`, which calls `onOk` only if the check
 * finds nothing wrong, and progress reported meanwhile appears below the fields. Embedded, there
 * are just the rows, and the parent hears of edits through `onValueChange`.
 */
import { observer } from 'mobx-react-lite';
import { useState, type ComponentType, type ReactNode } from 'react';
import { messageOf } from '../../../base/common/error-message.ts';
import { Button } from '../action/button.tsx';
import { Alert, AlertDanger } from '../alert/alert.tsx';
import { classNames } from '../class-names.ts';
import type { DialogFrameProps } from '../dialog/dialog-frame.tsx';
import { Dialog } from '../dialog/dialog.tsx';
import type { ShowDialogOptions } from '../dialog/show-dialog.tsx';
import { Loader } from '../loader/loader.tsx';
import { PropertyList } from '../property/property-list.tsx';
import type { DialogDefinition, DialogField, FieldValues } from './dialog-fields.ts';
import { FieldRow } from './field-rows.tsx';
import { GenericDialogModel, type GenericDialogResult } from './generic-dialog-model.ts';
import './generic-dialog.css';

export interface GenericDialogOptions extends ShowDialogOptions {
    /** Wraps the list of fields. */
    fieldsEnclosureDiv?: ComponentType<{ children?: ReactNode }> | undefined;
}

export interface GenericDialogProps {
    /**
     * Its fields and the initial values are read when the component is mounted. Later ones do not
     * reach the model; a new `key` starts afresh with them.
     */
    dialogDefinition: DialogDefinition;
    /** The initial values, by field. */
    values: FieldValues;
    /** Handed to views that edit fields. */
    dialogContext?: unknown;
    opts?: GenericDialogOptions | undefined;
    okButtonText?: string | undefined;
    cancelButtonText?: string | undefined;
    /**
     * Gets values that nobody has checked, so undefined and NaN can be among them. Its
     * `onProgress` shows nothing and gives true.
     */
    okEnabled?: ((result: GenericDialogResult) => boolean) | undefined;
    /** False (or a promise of it) keeps the dialog open. Without it there is no OK button. */
    onOk?: ((result: GenericDialogResult) => unknown) | undefined;
    onCancel?: (() => void) | undefined;
    /** Gets, once, the way to set a field as if the user had. */
    setOnChangeCallback?: ((change: (field: DialogField, value: unknown) => void) => void) | undefined;
    /**
     * Left out, the dialog is modal unless it has a floating panel.
     */
    modal?: boolean | undefined;
    backdrop?: DialogFrameProps['backdrop'];
    /** Draws the rows of the fields alone, for use inside another view. */
    embedded?: boolean | undefined;
    /**
     * For embedded use only. It gets what stands in the field, not the converted value, and hears
     * nothing of suggestions that the edit changed in other fields.
     */
    onValueChange?: ((name: string, value: any) => void) | undefined;
}

/** A dialog made from a list of fields. */
export const GenericDialog = observer((props: GenericDialogProps) => {
    const { dialogDefinition, opts, okEnabled, onOk } = props;
    const change = (model: GenericDialogModel, field: DialogField, value: unknown) => {
        model.change(field, value);
        // Read after the model took the edit, which also renews messages that were there; a value
        // is not passed on while some remain.
        if (props.embedded && !model.errors) props.onValueChange?.(field.name, value);
    };
    // State keeps the one model, and so the user's texts, through later renders. The callback is
    // handed out during the first render, before there are any rows; what it sets takes the same
    // path as an edit in a row.
    const [model] = useState(() => {
        const created = new GenericDialogModel(dialogDefinition, props.values);
        props.setOnChangeCallback?.((field, value) => change(created, field, value));
        return created;
    });
    // The key makes the names of the fields unique by rule. A field that gets hidden loses its row
    // but not its text, which is there again when it returns.
    const rows = (
        <PropertyList>
            {model.visibleFields.map(field => (
                <FieldRow key={field.name} model={model} field={field} dialogContext={props.dialogContext} onChange={value => change(model, field, value)} />
            ))}
        </PropertyList>
    );
    if (props.embedded) return rows;

    // This should be the same component at each render: React would mount the fields anew for
    // another one, and the focus would be lost.
    const Enclosure = opts?.fieldsEnclosureDiv;
    const fields = Enclosure ? <Enclosure>{rows}</Enclosure> : rows;
    return (
        <Dialog
            modal={props.modal ?? !opts?.floatingPanel}
            title={dialogDefinition.title}
            size={dialogDefinition.size}
            className={dialogDefinition.className}
            backdrop={props.backdrop}
            okButtonText={props.okButtonText}
            cancelButtonText={props.cancelButtonText}
            okEnabled={okEnabled && (() => okEnabled({ values: model.values, context: model.context, onProgress: () => true }))}
            onOk={onOk && (() => model.submit(onOk))}
            onCancel={props.onCancel}
        >
            {dialogDefinition.error != null && <AlertDanger>{messageOf(dialogDefinition.error)}</AlertDanger>}
            <div className={classNames('generic-dialog-fields', opts?.floatingPanel && 'generic-dialog-in-panel')}>
                {fields}
            </div>
            <ProgressLine model={model} />
        </Dialog>
    );
});

/**
 * Stands outside the component to stay the same function, so React calls it only when the element
 * comes or goes (then with null). The key below makes a new element for each type: an error after
 * "info" is scrolled into view, a further message of the same type is not.
 */
const reveal = (element: HTMLElement | null) => element?.scrollIntoView({ block: 'nearest' });

/**
 * Types other than "error" get the plain box, and only "info" has the loader and the button. An
 * error stays to be read until the next edit or the next report of progress. Abort does not end
 * the work itself: `onOk` has to heed the false that `onProgress` then gives.
 */
const ProgressLine = observer(({ model }: { model: GenericDialogModel }) => {
    const { type, message } = model.progress;
    if (type === 'none') return null;
    const Box = type === 'error' ? AlertDanger : Alert;
    return (
        <div key={type} ref={reveal} className="generic-dialog-progress">
            <Box>
                {type === 'info' && <Loader size={20} />}
                <span>{message}</span>
                {type === 'info' && (
                    <Button size="small" onClick={() => model.abort()}>
                        Abort
                    </Button>
                )}
            </Box>
        </div>
    );
});
