import { useState } from 'react';
import { Icon } from '../icon/icon.tsx';
import { DialogFrame, type DialogButton } from './dialog-frame.tsx';
import { showDialog } from './show-dialog.tsx';
import './message-box.css';

export interface MessageBoxOptions {
    type: 'info' | 'question' | 'warning' | 'error';
    message: string;
    detail?: string | undefined;
    title?: string | undefined;
    buttons?: readonly string[] | undefined;
    /** The button that has the focus, and so takes Enter. */
    defaultId?: number | undefined;
    /** The answer when the box is closed without a button. */
    cancelId?: number | undefined;
}

const ICONS = { info: 'info', question: 'help_outline', warning: 'warning', error: 'error' };

function MessageBox({ type, message, detail, title = 'Brivon', buttons = ['OK'], defaultId = 0, cancelId = 0, onAnswer }: MessageBoxOptions & { onAnswer: (index: number) => void }) {
    const [open, setOpen] = useState(true);
    const answer = (index: number) => {
        onAnswer(index);
        setOpen(false);
    };
    const row = buttons.map((text, index): DialogButton => ({
        id: String(index),
        type: index === defaultId ? 'primary' : 'secondary',
        text,
        style: index === 0 ? { marginLeft: 'auto' } : undefined,
        onClick: () => answer(index)
    }));
    return (
        <DialogFrame
            role="alertdialog"
            title={title}
            className="message-box"
            backdrop="static"
            open={open}
            buttons={row}
            onSubmit={() => answer(defaultId)}
            onCancel={() => answer(cancelId)}
        >
            <Icon icon={`material:${ICONS[type]}`} size={28} className={`message-box-${type}`} />
            <div className="message-box-text">
                <strong>{message}</strong>
                {detail && <p>{detail}</p>}
            </div>
        </DialogFrame>
    );
}

/** Asks in the window and answers the index of the chosen button. */
export const showMessageBox = (options: MessageBoxOptions): Promise<number> =>
    new Promise(resolve => showDialog(<MessageBox {...options} onAnswer={resolve} />));

export const info = async (message: string, detail?: string): Promise<void> => void (await showMessageBox({ type: 'info', message, detail }));

export const error = async (message: string, detail?: string): Promise<void> => void (await showMessageBox({ type: 'error', message, detail }));

/** Answers the index of the caption that was chosen; closing the box counts as the second. */
export const confirmWithButtons = (message: string, detail?: string, buttons: readonly string[] = ['Yes', 'No']): Promise<number> =>
    showMessageBox({ type: 'question', message, detail, buttons, cancelId: 1 });

export const confirmPromise = async (message: string, detail?: string): Promise<boolean> => (await confirmWithButtons(message, detail)) === 0;

/** Asks before something that others want, such as a file that can come from anybody, or that can't be undone. Enter chooses "No". */
export const confirmWithCare = async (message: string, detail: string, title?: string): Promise<boolean> =>
    (await showMessageBox({ type: 'warning', title, message, detail, buttons: ['Yes', 'No'], defaultId: 1, cancelId: 1 })) === 0;

/** The name tells what goes, such as "3 items". */
export const confirmForGood = (name: string, detail: string): Promise<boolean> => confirmWithCare('Are you sure?', `${name} will be gone for good. ${detail}`);

export async function confirm(message: string, detail: string | undefined, onYes: () => void, onNo?: () => void): Promise<void> {
    if (await confirmPromise(message, detail)) onYes();
    else onNo?.();
}

export interface SaveQuestion {
    /** What has unsaved changes; stands before the warning. */
    description: string;
    saveCallback: () => void;
    dontSaveCallback: () => void;
    cancelCallback: () => void;
}

type SaveAnswer = 'Save' | "Don't Save" | 'Cancel';

/** The order in which each system's users expect the buttons. */
function saveButtons(): SaveAnswer[] {
    const system = navigator.userAgent;
    if (system.includes('Windows')) return ['Save', "Don't Save", 'Cancel'];
    if (system.includes('Linux')) return ["Don't Save", 'Cancel', 'Save'];
    return ['Save', 'Cancel', "Don't Save"];
}

/** Asks whether to save changes and calls exactly one of the callbacks. */
export async function confirmSave({ description, saveCallback, dontSaveCallback, cancelCallback }: SaveQuestion): Promise<void> {
    const buttons = saveButtons();
    const answer = await showMessageBox({
        type: 'warning',
        message: 'Do you want to save changes?',
        detail: `${description}Your changes will be lost if you don't save them.`,
        buttons,
        defaultId: buttons.indexOf('Save'),
        cancelId: buttons.indexOf('Cancel')
    });
    ({ Save: saveCallback, "Don't Save": dontSaveCallback, Cancel: cancelCallback })[buttons[answer]!]();
}
