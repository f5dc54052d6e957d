/*
 * Edits a name as a held text: typing changes only the field, and Enter, the check button or
 * leaving the group commits it. A commit runs the checks in `findError` and then renames the
 * object through `tryToRename`. An empty name skips the renaming and is written as undefined. If
 * either step gives a message, the typed text stays in the field with the message beneath it.
 */
import { observer } from 'mobx-react-lite';
import { validators } from '../../../../base/common/validators.ts';
import '../../../../flow/common/variables/unique-names.ts';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import { getParent } from '../../../../project/common/model/object-tree.ts';
import { isPropertyOptional } from '../../../../project/common/model/property-flags.ts';
import type { QelObject } from '../../../../project/common/model/qel-object.ts';
import { uniqueValue } from '../../../../project/common/project/unique-value.ts';
import { tryToRename } from '../../../../project/common/search/rename.ts';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { InputField } from '../../../../ui/browser/property/fields.tsx';
import type { PropertyEditorProps } from '../property-editors.ts';
import { fieldOf } from './field-props.ts';
import { useHeldText } from './held-text.ts';

/** The name of an object, which others of its kind may not have. Everything that names the object follows it. */
export const NameEditor = observer(function NameEditor(props: PropertyEditorProps) {
    const { objects, propertyInfo } = props;
    const object = objects[0]!;
    // The callback gets the trimmed text, and only if it differs from the present value. What it
    // returns decides what follows: undefined lets go of the held text, a message keeps it.
    const { text, error, isPending, change, commit, discard, onKeyDown } = useHeldText(String(props.value ?? ''), text => {
        // A held text can be committed after its object was deleted. There is nothing left to
        // rename then, and undefined drops the text without a message.
        if (!isObjectExists(object)) return undefined;
        // The first message wins, so nothing is renamed unless the checks pass. Empty text gets
        // through them only where the property is optional.
        const problem = findError(object, props, text) ?? (text ? tryToRename(object, text, propertyInfo.name) : undefined);
        if (!problem && !text) props.onChange(undefined);
        return problem;
    });
    // Moving the focus from the field to one of the buttons stays inside the span and commits
    // nothing; otherwise a click on Discard would commit first. When the focus goes nowhere,
    // `relatedTarget` is null, `contains` gives false and the text is committed. With several
    // objects selected the field is read-only, as one name can't serve them all.
    return (
        <>
            <span className="input-group" onKeyDown={onKeyDown} onBlur={event => event.currentTarget.contains(event.relatedTarget) || commit()}>
                <InputField
                    {...fieldOf(props)}
                    readOnly={props.readOnly || objects.length > 1}
                    value={text}
                    invalid={props.invalid || error !== undefined}
                    onChange={change}
                />
                {isPending && (
                    <>
                        <IconAction icon="material:check" iconSize={14} title="Commit Change (ENTER)" onClick={commit} />
                        <IconAction icon="material:close" iconSize={14} title="Discard Change (ESC)" onClick={discard} />
                    </>
                )}
            </span>
            {error && (
                <div role="alert" className="property-grid-message">
                    {error}
                </div>
            )}
        </>
    );
});

/** Why the object can't have this name. */
function findError(object: QelObject, { propertyInfo }: PropertyEditorProps, text: string): string | undefined {
    const { name, uniqueIdentifier, uniqueValidator = uniqueValue } = propertyInfo;
    // Uniqueness is checked for every name, against the list that holds the object. A property can
    // bring its own validator, and `uniqueValue` serves the rest.
    const checks = [uniqueValidator(object, getParent(object) as QelObject[], propertyInfo)];
    if (!isPropertyOptional(object, propertyInfo)) checks.push(validators.required);
    if (uniqueIdentifier) checks.push(validators.identifierValidator);
    // Validators look up the value under the property's name, so the typed text is wrapped: 'Foo'
    // for the property `name` is checked as { name: 'Foo' }, and the object itself is untouched.
    // The order of the list decides which message is shown when several would apply.
    for (const check of checks) {
        const message = check({ [name]: text }, name);
        if (message) return message;
    }
    return undefined;
}
