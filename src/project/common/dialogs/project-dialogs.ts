import type { ImmediateValidator, Values } from '../../../base/common/validators.ts';
import type { FileFilter, SaveDialogOptions } from '../../../ui/common/file-dialog.ts';
import type { ObjectStore } from '../model/object-store.ts';

export interface GenericDialogField {
    name: string;
    type?: string;
    displayName?: string;
    enumItems?: readonly { id: string; label: string }[] | ((values: Values) => readonly { id: string; label: string }[]);
    validators?: ImmediateValidator[];
    /** While it gives false the field is neither shown nor checked. */
    visible?: (values: Values) => boolean;
    /** What stands in the field until the user writes something there himself. It follows the other fields. */
    suggest?: (values: Values) => unknown;
    /** Stands below the field. */
    formText?: string | ((texts: Values) => string | undefined);
    checkboxStyleSwitch?: boolean;
    /** What the types of fields understand that a page adds: "relative-file", "absolute-file", "absolute-files", "new-file". */
    options?: { filters?: readonly FileFilter[]; extension?: SaveDialogOptions['extension'] };
}

export interface GenericDialogOptions {
    dialogDefinition: { title: string; size?: 'small' | 'medium' | 'large'; fields: GenericDialogField[] };
    values: Values;
    okButtonText?: string;
    okEnabled?: (result: GenericDialogResult) => boolean;
    /** Tries the values. The dialog stays open while the answer is false, and shows what `onProgress` was told. */
    onOk?: (result: GenericDialogResult & { onProgress(type: 'info' | 'error', message: string): boolean }) => Promise<boolean>;
    /** False leaves only "Cancel". */
    showOkButton?: boolean;
    modal?: boolean;
    /** A click on it cancels the dialog; "static" ignores clicks. */
    backdrop?: boolean | 'static';
    /** How the page shows the dialog, such as in a floating panel. */
    opts?: object;
}

export interface GenericDialogResult {
    values: Values;
}

/** A note about work that goes on; it stays until the work has ended. */
export interface ProgressNote {
    succeed(text: string): void;
    /** It goes by itself after a while, unless it has to stay until it is closed. */
    fail(text: string, options?: { stays: boolean }): void;
}

/** How the document asks and tells the user. A page shows boxes; without a page nobody can be asked. */
export interface ProjectDialogs {
    /** A Yes/No question; closing it means No. */
    confirm(message: string, detail: string): Promise<boolean>;
    /** The same for what others want, such as a project that can come from anybody: Enter chooses No. */
    agree(message: string, detail: string): Promise<boolean>;
    info(message: string, detail: string): Promise<void>;
    /** Answers the caption that was chosen. Closing the box counts as the last one, which changes nothing. */
    choose<Button extends string>(message: string, detail: string, buttons: readonly Button[]): Promise<Button>;
    /** A short note that needs no answer. */
    notify(text: string): void;
    /** A short note that something failed. With a matter, such as the path of a file, it goes when that is settled. */
    error(text: string, matter?: string): void;
    settle(matter: string): void;
    showProgress(text: string): ProgressNote;
    /** Resolves with the values; rejects without a reason when the user cancels. */
    showGenericDialog(store: ObjectStore, options: GenericDialogOptions): Promise<GenericDialogResult>;
    /** Answers a path with its final ending; whoever owns a file of that name has agreed to replace it. */
    chooseFileToSave(options: SaveDialogOptions): Promise<string | undefined>;
    /** Opens a page of the web in the user's browser. */
    openLink(address: string): void;
}

let dialogs: ProjectDialogs = {
    confirm: async () => false,
    agree: async () => false,
    info: async message => console.info(message),
    choose: async (_message, _detail, buttons) => buttons.at(-1)!,
    notify: text => console.info(text),
    error: text => console.error(text),
    settle: () => {},
    showProgress: text => {
        console.info(text);
        return { succeed: note => console.info(note), fail: note => console.error(note) };
    },
    showGenericDialog: () => Promise.reject(),
    chooseFileToSave: async () => undefined,
    openLink: address => console.info(address)
};

/** What isn't given stays as it is. */
export function provideProjectDialogs(provided: Partial<ProjectDialogs>): void {
    dialogs = { ...dialogs, ...provided };
}

/** Asks a Yes/No question and runs the callback on Yes, the other one on No. */
export function confirm(message: string, detail: string, callback: () => void, onNo?: () => void): void {
    void dialogs.confirm(message, detail).then(isYes => (isYes ? callback : onNo)?.());
}

export function agree(message: string, detail: string): Promise<boolean> {
    return dialogs.agree(message, detail);
}

export function info(message: string, detail: string): Promise<void> {
    return dialogs.info(message, detail);
}

export function choose<Button extends string>(message: string, detail: string, buttons: readonly Button[]): Promise<Button> {
    return dialogs.choose(message, detail, buttons);
}

export function notify(text: string): void {
    dialogs.notify(text);
}

export function reportError(text: string, matter?: string): void {
    dialogs.error(text, matter);
}

/** What was reported of the matter isn't true any more. */
export function settle(matter: string): void {
    dialogs.settle(matter);
}

export function showProgress(text: string): ProgressNote {
    return dialogs.showProgress(text);
}

export function showGenericDialog(store: ObjectStore, options: GenericDialogOptions): Promise<GenericDialogResult> {
    return dialogs.showGenericDialog(store, options);
}

export function chooseFileToSave(options: SaveDialogOptions): Promise<string | undefined> {
    return dialogs.chooseFileToSave(options);
}

export function openLink(address: string): void {
    dialogs.openLink(address);
}
