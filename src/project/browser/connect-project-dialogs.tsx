/*
 * Connects the dialog functions of the common project code to the message boxes, toasts, file
 * dialog and generic dialog of the browser. Project code calls what is provided here and gets
 * plain answers back, such as a boolean, a label or a path. Generic dialogs are also prepared on
 * the way: registered views replace the types of their fields, and the fields are wrapped in the
 * context of the asking project.
 */
import type { ComponentType, ReactNode } from 'react';
import { confirmWithCare, showMessageBox } from '../../ui/browser/dialog/message-box.tsx';
import { showSaveDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import type { DialogField } from '../../ui/browser/generic-dialog/dialog-fields.ts';
import type { FieldComponentProps } from '../../ui/browser/generic-dialog/field-component.tsx';
import { showGenericDialog } from '../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { error, info, settle, update } from '../../ui/browser/toast/toast.tsx';
import { ERROR, ERROR_TIME, SUCCESS } from '../../ui/browser/toast/toasts.ts';
import { type GenericDialogOptions, provideProjectDialogs } from '../common/dialogs/project-dialogs.ts';
import type { ProjectStore } from '../common/store/project-store.ts';
import { ProjectContext } from './project-context.ts';

const TITLE = 'Project Editor - Brivon';

/**
 * Shared by all projects in the page and read when a dialog is shown, so a view must be registered
 * before that. Registering a type again replaces its view.
 */
const fieldViews = new Map<string, ComponentType<FieldComponentProps>>();

/** Gives a view to a type of field that the kit doesn't have. */
export function registerDialogField(type: string, view: ComponentType<FieldComponentProps>): void {
    fieldViews.set(type, view);
}

/**
 * Copies the definition and its fields, so the caller's own objects keep their type names.
 */
const withViews = ({ fields, ...definition }: GenericDialogOptions['dialogDefinition']) => ({
    ...definition,
    fields: fields.map(field => ({ ...field, type: fieldViews.get(field.type ?? '') ?? (field.type as DialogField['type']) }))
});

/** Lets projects ask and tell the user in this page. To be called before the first project opens. */
export function connectProjectDialogs(): void {
    provideProjectDialogs({
        confirm: async (message, detail) =>
            (await showMessageBox({ type: 'question', title: TITLE, message, detail, buttons: ['Yes', 'No'], cancelId: 1 })) === 0,
        agree: (message, detail) => confirmWithCare(message, detail, TITLE),
        info: async (message, detail) => void (await showMessageBox({ type: 'info', title: TITLE, message, detail })),
        choose: async (message, detail, buttons) => {
            // The last button is both the default and the answer on cancelling: with three buttons
            // that is index 2. Callers therefore put the choice that does least harm last.
            const last = buttons.length - 1;
            return buttons[await showMessageBox({ type: 'warning', title: TITLE, message, detail, buttons, defaultId: last, cancelId: last })]!;
        },
        notify: text => void info(text),
        error: (text, matter) => void error(text, { matter }),
        settle,
        showProgress: text => {
            // This toast doesn't close by itself, so the caller has to end it with `succeed` or
            // `fail`.
            const toast = info(text, { autoClose: false, isLoading: true });
            return {
                succeed: note => update(toast, { type: SUCCESS, render: note, autoClose: 1000, isLoading: false }),
                fail: (note, { stays } = { stays: false }) => update(toast, { type: ERROR, render: note, autoClose: stays ? false : ERROR_TIME, isLoading: false })
            };
        },
        chooseFileToSave: async options => (await showSaveDialog(options)).filePath,
        // Tests show dialogs without a window.
        openLink: async address => (await import('../../platform/browser/windows/current-window.ts')).openLink(address),
        // The fields can reach the project.
        showGenericDialog: (store: ProjectStore, options) => {
            const fieldsEnclosureDiv = ({ children }: { children?: ReactNode }) => (
                <ProjectContext.Provider value={store}>{children}</ProjectContext.Provider>
            );
            // The enclosure comes after the spread, so it replaces one that the caller passes.
            const opts = { ...options.opts, fieldsEnclosureDiv };
            // What is new is made by the press.
            const okButtonText = options.okButtonText ?? (options.dialogDefinition.title.startsWith('New ') ? 'Create' : undefined);
            // A title such as 'New page' gives 'Create'; 'New' alone lacks the space and leaves
            // the text undefined. A text from the caller wins over both.
            return showGenericDialog({ ...options, okButtonText, dialogDefinition: withViews(options.dialogDefinition), opts });
        }
    });
}
