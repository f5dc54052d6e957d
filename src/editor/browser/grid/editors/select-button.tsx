import { observer } from 'mobx-react-lite';
import { type MouseEvent, useRef } from 'react';
import { isObjectExists } from '../../../../project/common/model/children.ts';
import type { SelectParams } from '../../../../project/common/model/class-info.ts';
import { Button } from '../../../../ui/browser/action/button.tsx';
import type { PropertyEditorProps } from '../property-editors.ts';

/** Lets the user choose the value in a dialog. The answer goes to the objects for which the dialog was opened. */
export const SelectButton = observer(function SelectButton({ objects, propertyInfo, updateObject, readOnly }: PropertyEditorProps) {
    const { onSelect, isOnSelectAvailable } = propertyInfo;
    const focusBefore = useRef<EventTarget | null>(null);
    if (!onSelect || isOnSelectAvailable?.(objects[0]!) === false) return null;
    const select = async (event: MouseEvent<HTMLElement>) => {
        const selected = selectionBeside(event.currentTarget, focusBefore.current);
        try {
            const values = await onSelect(objects[0]!, propertyInfo, selected && { textInputSelection: selected });
            if (objects.every(isObjectExists)) updateObject(values);
        } catch (error) {
            // A dialog that was cancelled gives no reason.
            if (error) console.error(error);
        }
    };
    return (
        <Button
            title="Select"
            className="property-select"
            disabled={readOnly}
            onFocus={event => (focusBefore.current = event.relatedTarget)}
            onClick={event => void select(event)}
        >
            …
        </Button>
    );
});

/** What is selected in the field that the button belongs to; nothing unless the user comes from there. */
function selectionBeside(button: HTMLElement, focusBefore: EventTarget | null): SelectParams['textInputSelection'] {
    const field = button.parentElement!.querySelector<HTMLInputElement | HTMLTextAreaElement>('input, textarea');
    return field && field === focusBefore ? { start: field.selectionStart ?? 0, end: field.selectionEnd ?? 0 } : undefined;
}
