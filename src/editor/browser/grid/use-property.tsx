import { type FocusEvent, type KeyboardEvent, type ReactNode, useEffect, useId, useState } from 'react';
import { getObjectPropertyDisplayName } from '../../../project/common/model/property-flags.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { classNames } from '../../../ui/browser/class-names.ts';
import { isDeleteKey } from '../../../ui/browser/keys-and-buttons.ts';
import { getPropertyErrors } from './check-marks.ts';
import { getPropertyValue, keyOfSelection } from './common-value.ts';
import { EditStep } from './edit-step.ts';
import { type EditorPlace, findPropertyEditor, type PropertyEditorProps } from './property-editors.ts';
import { getSource, PropertyMenu } from './property-menu.tsx';

export interface PropertyProps extends Pick<PropertyEditorProps, 'objects' | 'propertyInfo' | 'updateObject'> {
    readOnly: boolean;
    /** Shows where the value comes from, with a way back to the inherited one. */
    hasMenu?: boolean;
}

interface Property {
    id: string;
    label: string;
    /** What the checks have found wrong with it. */
    errors: readonly string[];
    place: EditorPlace;
    /** The editor with its menu. */
    editor: ReactNode;
    /** To be told when the focus comes into the row and when it has left: what changes meanwhile is one undo step. */
    onFocus(): void;
    onBlur(): void;
}

/** One property of one object or several, for the view that gives it a place. */
export function useProperty({ objects, propertyInfo, readOnly, hasMenu, updateObject }: PropertyProps): Property {
    const first = objects[0]!;
    const id = useId();
    const [step] = useState(() => new EditStep(getProjectStore(first)));
    // The rows stay when others are selected. What is done to those is another step, also while the focus stays in its field.
    const selection = keyOfSelection(objects);
    useEffect(() => step.renew(), [step, selection]);
    const { Editor, place } = findPropertyEditor(first, propertyInfo)!;
    const common = getPropertyValue(objects, propertyInfo, step.isOpen);
    const errors = objects.length === 1 ? getPropertyErrors(first, propertyInfo) : [];
    const label = getObjectPropertyDisplayName(first, propertyInfo);
    const editor = (
        <Editor
            id={id}
            label={label}
            propertyInfo={propertyInfo}
            objects={objects}
            value={common?.value}
            mixed={!common}
            readOnly={readOnly}
            invalid={errors.length > 0}
            title={errors.join('\n') || undefined}
            updateObject={updateObject}
            onChange={value => updateObject({ [propertyInfo.name]: value })}
            step={step}
        />
    );
    const onKeyDown = (event: KeyboardEvent) => {
        // In a field that takes no text the key would delete the object.
        const isLost = isDeleteKey(event) && (event.target as HTMLInputElement).readOnly;
        if (!isLost && (event.key !== 'Escape' || event.defaultPrevented || !step.revert())) return;
        event.preventDefault();
        event.stopPropagation();
    };
    /** What was typed counts once the field is left, also for a button beside it: Escape doesn't take it back there. */
    const onBlur = ({ target }: FocusEvent) => {
        if (target.matches('input, textarea')) step.renew();
    };
    const valueSource = hasMenu && (propertyInfo.inheritable || propertyInfo.propertyMenu) ? getSource({ objects, propertyInfo }) : undefined;
    const isOwn = !valueSource || (valueSource.source !== 'inherited' && valueSource.source !== 'default');
    const withMenu = (
        <div className={classNames('property-grid-cell', !isOwn && 'property-grid-inherited')} onKeyDown={onKeyDown} onBlur={onBlur}>
            {editor}
            {valueSource && <PropertyMenu objects={objects} propertyInfo={propertyInfo} updateObject={updateObject} valueSource={valueSource} />}
        </div>
    );
    return {
        id,
        label,
        errors,
        place,
        editor: place === 'rows' ? editor : withMenu,
        onFocus: () => readOnly || place === 'section' || step.begin(),
        onBlur: () => step.end()
    };
}
