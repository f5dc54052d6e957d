/*
 * Ties the model of the script editor to the stored unsaved copies, in both directions. One
 * function describes the selected script through getters that read the model anew at each access;
 * the other offers a stored copy and puts it back into the model. Both derive the copy's name from
 * the script's id alone, so a renamed script still finds its copy.
 */
import { type IShortcut, unsavedCopiesOf } from '../../../shortcuts/common/shortcut.ts';
import { offerUnsavedCopy, toCopy } from '../../../ui/browser/unsaved-copy/offer-unsaved-copy.ts';
import { UnsavedCopy } from '../../../ui/browser/unsaved-copy/unsaved-copy.ts';
import { keyOfRecords } from '../../../ui/browser/view-state.ts';
import type { ScriptsModel } from './scripts-model.ts';

interface Change {
    /** What was stored when it began. */
    before: string;
    code: string;
}

const nameOf = ({ id }: IShortcut): string => keyOfRecords(unsavedCopiesOf(id).script);

export function keepUnsavedScript(model: ScriptsModel): UnsavedCopy {
    return new UnsavedCopy({
        get name() {
            return model.selectedScript && nameOf(model.selectedScript);
        },
        get title() {
            return model.selectedScript?.name ?? '';
        },
        get unsaved() {
            // False while nothing is modified; otherwise a text that differs after a rename as
            // well as after an edit.
            return model.modified && `${model.selectedScript?.name}\n${model.code}`;
        },
        async getContent() {
            return toCopy<Change>(this.title, { before: model.codeBefore, code: model.code });
        },
        makeFile: async () => new File([model.code], `${model.selectedScript?.name}.js`)
    });
}

/** Offers what was not saved of a script when a window ended unexpectedly. */
export async function offerUnsavedScript(model: ScriptsModel, script: IShortcut): Promise<void> {
    // Restoring would overwrite the edits that the model already holds.
    if (model.modified) return;
    const { name: title } = script;
    await offerUnsavedCopy<Change>({ name: nameOf(script), title, message: `"${title}" has changes that were not saved.` }, ({ before, code }) => {
        // By the time of the answer another script may be selected, whose code must not be
        // replaced.
        if (model.selectedScript?.id === script.id) model.restore(code, before);
    });
}
