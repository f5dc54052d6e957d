/*
 * Registers four types of dialog field that browse for files. `registerFileField` builds each from
 * what the dialog should ask for and a function that turns the paths into the field's value.
 * Browsing takes the project's store from the context, waits for `choosePaths`, and passes the
 * converted result to the dialog's `onChange`. The registering happens when the module is
 * imported.
 */
import { useContext } from 'react';
import { registerDialogField } from '../../../../project/browser/connect-project-dialogs.tsx';
import { ProjectContext } from '../../../../project/browser/project-context.ts';
import type { ProjectStore } from '../../../../project/common/store/project-store.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { Button } from '../../../../ui/browser/action/button.tsx';
import { fieldLabel } from '../../../../ui/browser/generic-dialog/dialog-fields.ts';
import type { FieldComponentProps } from '../../../../ui/browser/generic-dialog/field-component.tsx';
import { InputField } from '../../../../ui/browser/property/fields.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { choosePaths, type WantedKind, type WantedPath } from './choose-file.ts';

/* Fields of dialogs in which files are chosen. Their option `filters` says of which kinds. */

function registerFileField(type: string, wanted: WantedPath, toValue: (paths: string[], store: ProjectStore) => unknown): void {
    // Created once for each type, outside any render. A component made anew at each render would
    // be a different one to React and be mounted again every time.
    const FileField = ({ fieldProperties, values, onChange }: FieldComponentProps) => {
        const { name, options } = fieldProperties;
        const store = useContext(ProjectContext);
        const value: unknown = values[name];
        const browse = async () => {
            const paths = await choosePaths(store, wanted, options as WantedKind | undefined);
            // After a cancelled dialog the list is empty and the old value stays. This check is
            // also why the functions below may rely on a first path.
            if (paths.length) onChange(toValue(paths, store));
        };
        // The text itself can't be edited: a value comes from browsing and goes by Clear, which
        // sets it to undefined and is offered only while there is one.
        return (
            <span className="input-group">
                <InputField value={describe(value)} label={fieldLabel(fieldProperties)} readOnly />
                {value !== undefined && <IconAction icon="material:close" iconSize={17} title="Clear" onClick={() => onChange(undefined)} />}
                <Button title="Browse" onClick={() => void tellFailure(browse)}>
                    …
                </Button>
            </span>
        );
    };
    registerDialogField(type, FileField);
}

function describe(value: unknown): string {
    // Undefined gives empty text and a single path gives itself. A list of one shows that path,
    // and a list of three shows '3 images selected'.
    if (!Array.isArray(value)) return String(value ?? '');
    return value.length === 1 ? String(value[0]) : `${value.length} images selected`;
}

// Stores the path as seen from the project, while the other types keep it as the dialog gave it.
registerFileField('relative-file', 'file', ([path], store) => store.getFilePathRelativeToProjectPath(path!));
registerFileField('absolute-file', 'file', ([path]) => path);
// The value stays an array even if just one file was chosen, so the reader of the dialog's values
// gets one form.
registerFileField('absolute-files', 'files', paths => paths);
registerFileField('new-file', 'new-file', ([path]) => path);
