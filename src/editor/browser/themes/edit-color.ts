/*
 * Asks for the new name of a colour, and in firmware projects also its id, then applies both as
 * one undo step. Nothing is touched until the dialog has been answered. The name goes through
 * renameObject rather than a plain update, so that references to the colour change with it.
 */
import { validators } from '../../../base/common/validators.ts';
import type { Color } from '../../../assets/common/colors/theme.ts';
import { showGenericDialog } from '../../../project/common/dialogs/project-dialogs.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { renameObject } from '../../../project/common/search/rename.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** The name of a colour and, for devices, its place in the table of colours. What names the colour follows it. */
export async function editColor(color: Color): Promise<void> {
    const store = getProjectStore(color);
    const siblings = getParent(color) as Color[];
    const unique = validators.unique(color, siblings);
    // The id may be left blank. If given, it must be a whole number from 0 to 1000 that no sibling
    // has.
    const id = { name: 'id', type: 'number', validators: [validators.optionalInteger, unique, validators.rangeInclusive(0, 1000)] };
    const name = { name: 'name', type: 'string', validators: [validators.required, validators.invalidCharacters('.'), unique] };
    const hasId = store.projectTypeTraits.isFirmware;
    const answer = await showGenericDialog(store, {
        dialogDefinition: { title: 'Edit Color', fields: hasId ? [id, name] : [name] },
        values: { id: color.id, name: color.name }
    }).catch(() => undefined);
    // A rejected dialog was turned into undefined above, so it ends here without a change.
    if (!answer) return;
    store.undoManager.inGroup(() => {
        // A blank id that arrives as null is stored as undefined, while ?? keeps an id of 0.
        if (hasId) store.updateObject(color, { id: answer.values.id ?? undefined });
        const newName = String(answer.values.name).trim();
        // Compared after trimming, so "Red " for a colour named "Red" starts no rename.
        if (newName !== color.name) renameObject(color, newName);
    });
}
