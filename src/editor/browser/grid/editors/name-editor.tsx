import { observer } from 'mobx-react-lite';
import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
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
import { holdPendingEdit } from '../../session/pending-edits.ts';
import type { PropertyEditorProps } from '../property-editors.ts';
import { fieldOf } from './field-props.ts';

/**
 * The name of an object, which others of its kind may not have. It counts when it is complete, at Enter or when the user goes
 * on; everything that names the object then follows.
 */
export const NameEditor = observer(function NameEditor(props: PropertyEditorProps) {
    const { objects, propertyInfo } = props;
    const object = objects[0]!;
    const value = String(props.value ?? '');
    const [typed, setTyped] = useState<{ text: string; valueBefore: string; error?: string }>();
    // What has changed elsewhere meanwhile, as by an undo, wins.
    const pending = typed?.valueBefore === value ? typed : undefined;

    const commit = () => {
        if (!pending || !isObjectExists(object)) return;
        const text = pending.text.trim();
        const isSame = text === value;
        const error = isSame ? undefined : (findError(object, props, text) ?? (text ? tryToRename(object, text, propertyInfo.name) : undefined));
        setTyped(error ? { ...pending, error } : undefined);
        if (!isSame && !text && !error) props.onChange(undefined);
    };
    const latest = useRef(commit);
    latest.current = commit;
    const isPending = pending !== undefined;
    useEffect(() => (isPending ? holdPendingEdit(() => latest.current()) : undefined), [isPending]);

    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key === 'Enter') commit();
        else if (event.key === 'Escape' && pending) {
            event.preventDefault();
            event.stopPropagation();
            setTyped(undefined);
        }
    };
    return (
        <>
            <span className="input-group" onKeyDown={onKeyDown} onBlur={event => event.currentTarget.contains(event.relatedTarget) || commit()}>
                <InputField
                    {...fieldOf(props)}
                    readOnly={props.readOnly || objects.length > 1}
                    value={pending?.text ?? value}
                    invalid={props.invalid || pending?.error !== undefined}
                    onChange={text => setTyped({ text, valueBefore: value })}
                />
                {pending && (
                    <>
                        <IconAction icon="material:check" iconSize={14} title="Commit Change (ENTER)" onClick={commit} />
                        <IconAction icon="material:close" iconSize={14} title="Discard Change (ESC)" onClick={() => setTyped(undefined)} />
                    </>
                )}
            </span>
            {pending?.error && (
                <div role="alert" className="property-grid-message">
                    {pending.error}
                </div>
            )}
        </>
    );
});

/** Why the object can't have this name. */
function findError(object: QelObject, { propertyInfo }: PropertyEditorProps, text: string): string | undefined {
    const { name, uniqueIdentifier, uniqueValidator = uniqueValue } = propertyInfo;
    const checks = [uniqueValidator(object, getParent(object) as QelObject[], propertyInfo)];
    if (!isPropertyOptional(object, propertyInfo)) checks.push(validators.required);
    if (uniqueIdentifier) checks.push(validators.identifierValidator);
    for (const check of checks) {
        const message = check({ [name]: text }, name);
        if (message) return message;
    }
    return undefined;
}
