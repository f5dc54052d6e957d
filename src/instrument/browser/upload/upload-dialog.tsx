/*
 * Lets the user choose a file, its name and its folder on the instrument, and starts the upload
 * with the answer. The starting values come from the instrument; an `UploadForm` holds them while
 * the dialog is open, derives name and folder, and checks them. A second dialog, opened from the
 * footer of the first, changes the commands and the chunk size in that same form. Nothing reaches
 * the instrument until the form has passed its check.
 */
import { observer } from 'mobx-react-lite';
import { validators } from '../../../base/common/validators.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import { filesService } from '../../../platform/common/files/files-service.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import type { DialogField } from '../../../ui/browser/generic-dialog/dialog-fields.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { FileInputProperty } from '../../../ui/browser/file-dialog/file-property.tsx';
import { TextInputProperty } from '../../../ui/browser/property/input-property.tsx';
import { PropertyList } from '../../../ui/browser/property/property-list.tsx';
import { showFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { UploadInstructions } from '../../common/upload-instructions.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { UploadForm, type UploadSettings } from './upload-form.ts';

/**
 * Needed here only to look whether the chosen file exists.
 */
const files = mainProcess.client(filesService);

/**
 * The names are keys of `UploadSettings`, since the values of the dialog go into the form as they
 * are. Start and chunk commands must be filled in; the other commands may stay empty. A chunk size
 * of 1 or 4096 is still accepted, 0 or 4097 isn't.
 */
const SETTINGS: readonly DialogField[] = [
    { name: 'shortFileName', displayName: 'Use short (8.3) file names', type: 'boolean' },
    { name: 'startCommandTemplate', displayName: 'Start command', type: 'string', validators: [validators.required] },
    { name: 'fileSizeCommandTemplate', displayName: 'File size command', type: 'string' },
    { name: 'sendChunkCommandTemplate', displayName: 'Send one chunk command', type: 'string', validators: [validators.required] },
    { name: 'finishCommandTemplate', displayName: 'Finish command', type: 'string' },
    { name: 'abortCommandTemplate', displayName: 'Abort command', type: 'string' },
    { name: 'chunkSize', displayName: 'Chunk size', type: 'integer', validators: [validators.rangeInclusive(1, 4096)] }
];

/** Asks how the instrument takes files, and calls back with the answer. */
export function showAdvancedSettingsDialog(instructions: UploadInstructions, callback: (settings: UploadSettings) => void): void {
    // A rejected promise ends quietly: the callback isn't called, and the settings stay as they
    // were.
    showGenericDialog({ dialogDefinition: { title: 'File Upload Settings', size: 'medium', fields: SETTINGS }, values: instructions }).then(
        ({ values }) => callback(values as UploadSettings),
        () => {}
    );
}

/** Asks which file goes where on the instrument, and calls back with the answer. */
export function showFileUploadDialog(instructions: UploadInstructions, callback: (instructions: UploadInstructions) => void): void {
    // The form copies the instructions, so typing doesn't alter the object that the caller has
    // passed.
    const form = new UploadForm(instructions, path => files.exists(path));
    const accept = async () => {
        // The check is asynchronous because it looks for the file on the disk. When it fails, the
        // callback isn't called, and the form's errors show beside the fields.
        if (!(await form.check())) return false;
        // A copy, so that what the caller keeps doesn't change with the form.
        callback({ ...form.instructions });
        return true;
    };
    showDialog(<FileUploadDialog form={form} accept={accept} />);
}

/**
 * Being an observer, it renders again when the form's observable values change; the inputs keep no
 * state of their own here. Each change goes through an action of the form, which may change other
 * fields too: choosing a file can also set name and folder.
 */
const FileUploadDialog = observer(function FileUploadDialog({ form, accept }: { form: UploadForm; accept: () => Promise<boolean> }) {
    // `form.applySettings` gets the answer of the settings dialog, so changed settings count for
    // this upload at once and are part of what the callback receives.
    const { instructions, errors, suggestedFolders } = form;
    const { sourceFilePath, destinationFileName, destinationFolderPath } = instructions;
    return (
        <Dialog
            title="Send File"
            size="large"
            okButtonText="Send"
            onOk={accept}
            additionalFooterControl={
                <IconAction icon="material:settings" title="Show advanced settings" onClick={() => showAdvancedSettingsDialog(instructions, settings => form.applySettings(settings))} />
            }
        >
            <PropertyList>
                <FileInputProperty name="Source file path" value={sourceFilePath} errors={errors.sourceFilePath} onChange={path => form.chooseFile(path)} />
                <TextInputProperty name="Destination file name" value={destinationFileName} errors={errors.destinationFileName} onChange={text => form.type('destinationFileName', text)} />
                <TextInputProperty
                    name="Destination folder path"
                    value={destinationFolderPath}
                    suggestions={suggestedFolders}
                    errors={errors.destinationFolderPath}
                    onChange={text => form.type('destinationFolderPath', text)}
                />
            </PropertyList>
        </Dialog>
    );
});

/** Lets the user send a file to the instrument, as the last one was sent. The history shows how far it is. */
export function sendFileToInstrument(instrument: InstrumentObject): void {
    // The last upload takes precedence over the defaults of the instrument. Without either there
    // are no command templates to start from, and no dialog opens.
    const instructions = instrument.lastFileUploadInstructions ?? instrument.defaultFileUploadInstructions;
    if (!instructions) return;
    // May be undefined; the form then suggests no folders.
    const favoriteDestinationPaths = instrument.getFileDownloadProperty()?.favoriteDestinationPaths;
    // The folders come after the spread and so replace those that were kept with the last upload,
    // even when there are none now. A failure is reported to the user through the last argument.
    showFileUploadDialog({ ...instructions, favoriteDestinationPaths }, chosen =>
        instrument.connection.upload(chosen, undefined, error => showFailure(new Error(`The file was not sent: ${error}`)))
    );
}
