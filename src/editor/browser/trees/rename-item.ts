/*
 * Renames an object of the project from a tree or list. Only objects qualify whose `name` property
 * isn't computed and is flagged unique or a unique identifier. The new name passes that property's
 * checks first, and only then does tryToRename carry it through the project.
 */
import { validators } from '../../../base/common/validators.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import { getParent } from '../../../project/common/model/object-tree.ts';
import { QelObject } from '../../../project/common/model/qel-object.ts';
import { findPropertyByNameInObject } from '../../../project/common/model/value-object.ts';
import { uniqueValue } from '../../../project/common/project/unique-value.ts';
import { tryToRename } from '../../../project/common/search/rename.ts';

const namePropertyOf = (object: QelObject) => {
    const property = findPropertyByNameInObject(object, 'name');
    return property && !property.computed && (property.unique || property.uniqueIdentifier) ? property : undefined;
};

export const canRename = (object: QelNode): object is QelObject => object instanceof QelObject && namePropertyOf(object) !== undefined;

export const nameOf = (object: QelNode): string => String((object as unknown as { name?: unknown }).name ?? '');

/** Gives an object its new name everywhere in the project. A text that comes back says why it can't be. */
export function renameItem(object: QelNode, name: string): string | void {
    if (!canRename(object)) return undefined;
    const property = namePropertyOf(object)!;
    const { uniqueIdentifier, uniqueValidator = uniqueValue } = property;
    // The property's own validator is preferred, with uniqueValue as the fallback.
    const checks = [
        validators.required,
        // A dot stands between an imported project and its names.
        uniqueIdentifier ? validators.identifierValidator : validators.invalidCharacters('.'),
        uniqueValidator(object, getParent(object) as QelObject[], property)
    ];
    // All checks run, and the first complaint in array order wins. A check that passes must answer
    // null: undefined would end the search here and let the rename go ahead.
    const problem = checks.map(check => check({ name }, 'name')).find(text => text !== null);
    return problem ?? tryToRename(object, name);
}
