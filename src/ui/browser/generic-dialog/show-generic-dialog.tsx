import type { FloatingPanel } from '../dialog/floating-panel.ts';
import { showDialog } from '../dialog/show-dialog.tsx';
import type { GenericDialogResult } from './generic-dialog-model.ts';
import { GenericDialog, type GenericDialogProps } from './generic-dialog.tsx';

export interface ShowGenericDialogParameters
    extends Pick<GenericDialogProps, 'dialogDefinition' | 'values' | 'dialogContext' | 'opts' | 'okButtonText' | 'okEnabled' | 'setOnChangeCallback' | 'modal' | 'backdrop'> {
    /** True accepts the values, false keeps the dialog open. */
    onOk?: ((result: GenericDialogResult) => Promise<boolean>) | undefined;
    /** False, without `onOk`: the dialog can only be cancelled. */
    showOkButton?: boolean | undefined;
}

/** Asks for values. Resolves when they are accepted and rejects when the user cancels: then without a reason. */
export function showGenericDialog({ onOk, showOkButton = true, ...dialog }: ShowGenericDialogParameters): Promise<GenericDialogResult> {
    return new Promise((resolve, reject) => {
        let panel: FloatingPanel | undefined;
        const accept = (result: GenericDialogResult) => {
            // Settled first: hiding the dialog cancels once more.
            resolve(result);
            panel?.close();
            return true;
        };
        const ok = onOk ? async (result: GenericDialogResult) => (await onOk(result)) && accept(result) : showOkButton ? accept : undefined;
        const cancel = () => {
            reject();
            panel?.close();
        };
        [panel] = showDialog(<GenericDialog {...dialog} onOk={ok} onCancel={cancel} />, { ...dialog.opts, onFailure: reject });
    });
}
