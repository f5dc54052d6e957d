/*
 * Turns the props of a property editor into those of a text field. Null and undefined become empty
 * text, while 0 and false stay readable as '0' and 'false'. Callers spread the result first and
 * put their own props after it to override it.
 */
import type { PropertyEditorProps } from '../property-editors.ts';

export const textOf = (value: unknown): string => (value === undefined || value === null ? '' : String(value));

/** What a field of the kit takes of an editor's props. */
export function fieldOf({ propertyInfo, objects, value, label: _label, updateObject: _updateObject, step: _step, ...field }: PropertyEditorProps) {
    const { monospaceFont, inputPlaceholder } = propertyInfo;
    // A placeholder given as a function is worked out for the first of the selected objects.
    const placeholder = typeof inputPlaceholder === 'function' ? inputPlaceholder(objects[0]!, propertyInfo) : inputPlaceholder;
    return { ...field, value: textOf(value), code: monospaceFont, placeholder };
}
