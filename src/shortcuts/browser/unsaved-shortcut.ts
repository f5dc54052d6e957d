import { useEffect, useRef } from 'react';
import { offerUnsavedCopy, toCopy } from '../../ui/browser/unsaved-copy/offer-unsaved-copy.ts';
import { UnsavedCopy } from '../../ui/browser/unsaved-copy/unsaved-copy.ts';
import { keyOfRecords } from '../../ui/browser/view-state.ts';
import { type IShortcut, unsavedCopiesOf } from '../common/shortcut.ts';
import type { ShortcutDialogModel } from './shortcut-dialog-model.ts';

/** Keeps a copy of changed code while its dialog is open, and offers what a window has left that ended unexpectedly. Answers the way to give the changes up. */
export function useUnsavedCode(model: ShortcutDialogModel): () => Promise<void> {
    const kept = useRef<UnsavedCopy>(undefined);
    useEffect(() => {
        const { id, name: title } = model.shortcut;
        const name = keyOfRecords(unsavedCopiesOf(id).dialog);
        const copy = new UnsavedCopy({
            name,
            title,
            get unsaved() {
                return model.isCodeChanged && model.shortcut.action.data;
            },
            getContent: async () => toCopy(title, model.shortcut.action)
        });
        kept.current = copy;
        const message = `${title ? `"${title}"` : 'A new shortcut'} has changes that were not saved.`;
        void offerUnsavedCopy<IShortcut['action']>({ name, title, message }, action => model.change({ action }));
        return () => copy.end();
    }, [model]);
    return async () => {
        kept.current?.giveUp();
        await kept.current?.settle();
    };
}
