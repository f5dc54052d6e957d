/*
 * Defines dialog fields for lists and uses them to edit a list's properties. The values from
 * before fill the dialog and are later compared with the answer, so that confirming without a
 * change makes no edit.
 */
import { objectEqual } from '../../../base/common/objects.ts';
import { validators } from '../../../base/common/validators.ts';
import type { DialogField, FieldValues } from '../../../ui/browser/generic-dialog/dialog-fields.ts';
import { showGenericDialog } from '../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { editList, type ListOwner } from '../model/edit-list.ts';
import { type BaseList, EnvelopeList } from '../model/instrument-list.ts';

/** Names tell the lists of an instrument apart. For a new list, leave `list` out. */
export const nameFields = ({ instrumentLists }: Pick<ListOwner, 'instrumentLists'>, list: object = {}): DialogField[] => [
    { name: 'name', type: 'string', validators: [validators.required, validators.unique(list, instrumentLists)] },
    { name: 'description', type: 'string' }
];

/** Fields that only envelopes have. */
export const envelopeFields = (maxPoints: number, visible?: DialogField['visible']): DialogField[] => [
    { name: 'duration', unit: 'time', validators: [validators.rangeExclusive(0)], visible },
    { name: 'numSamples', displayName: 'No. of samples', type: 'integer', validators: [validators.rangeInclusive(1, maxPoints)], visible }
];

/** Asks for another name and description, and for an envelope how long it lasts and in how many steps. */
export async function editListProperties(owner: ListOwner, list: BaseList): Promise<void> {
    const { name, description } = list;
    const isEnvelope = list instanceof EnvelopeList;
    // Empty for a table, so that the values have the same keys as the fields shown.
    const size = isEnvelope ? { duration: list.data.duration, numSamples: list.data.numSamples } : {};
    const fields = [...nameFields(owner, list), ...(isEnvelope ? envelopeFields(owner.instrument.listsMaxPointsProperty) : [])];
    const before: FieldValues = { name, description, ...size };
    // A rejected dialog becomes undefined and ends the function without an edit, so the caller
    // sees no error from it.
    const answer = await showGenericDialog({ dialogDefinition: { title: 'Edit Properties', fields }, values: before }).catch(() => undefined);
    if (!answer) return;
    // What remains after name and description is the duration and number of samples of an
    // envelope, or nothing for a table.
    const { name: newName, description: newDescription, ...newSize } = answer.values as typeof before;
    if (objectEqual(answer.values, before)) return;
    // Spreading false adds no key, so the edit of a table carries no data. For an envelope, data
    // holds the two sizes and leaves the curves unmentioned.
    editList(owner, list, { name: newName, description: newDescription, ...(isEnvelope && { data: newSize }) });
}
