/*
 * Turns key presses into a text such as "ctrl+shift+a" and shows it in a readable form. The caller
 * holds the text: each key press reports a new one, which comes back as `value` and decides how
 * the next press is treated. Modifiers pressed alone are reported too, so the field follows the
 * user's hand, and a ref keeps the earlier value in case they only led out of the field.
 */
import { type KeyboardEvent, type MouseEvent, useId, useRef } from 'react';
import { isUnfinishedKeybinding, MODIFIERS } from '../../../base/common/keybindings.ts';
import { capitalize } from '../../../base/common/text.ts';
import { Button } from '../action/button.tsx';
import { showKeys } from '../keys-and-buttons.ts';
import { LabelledRow, MIXED, type PropertyProps } from './property-list.tsx';

/**
 * These keep their usual effect in the page and so can't be recorded.
 */
const KEPT = ['Escape', 'Enter', 'Tab'];

/** The text of a key combination, such as "ctrl+shift+a". Of modifiers alone, the part after the last "+" is empty. */
export function keybindingOf(event: Pick<KeyboardEvent, 'key' | 'ctrlKey' | 'shiftKey' | 'altKey' | 'metaKey'>): string {
    // The order is fixed, whichever modifier went down first, so one combination has one text.
    const held = [event.ctrlKey && 'ctrl', event.shiftKey && 'shift', event.altKey && 'alt', event.metaKey && 'meta'].filter(Boolean);
    // Shift makes the key "A"; lower case gives "shift+a".
    const key = MODIFIERS.includes(event.key) ? '' : event.key === ' ' ? 'space' : event.key.toLowerCase();
    return [...held, key].join('+');
}

export function formatKeybinding(keybinding: string): string {
    // In "ctrl++" the last plus is the key itself: "ctrl" is split off and "+" added again. A
    // plain split would give "ctrl" and two empty parts.
    const keys = keybinding.endsWith('++') ? [...keybinding.slice(0, -2).split('+'), '+'] : keybinding.split('+');
    return keys.map(capitalize).map(key => (key.length > 1 ? showKeys(key) : key)).join(' + ');
}

/** A field that takes the keys pressed in it, those of the menu too, and nothing that is pasted. */
export function KeybindingProperty({ value = '', onChange, id: givenId, readOnly, disabled, mixed, ...row }: PropertyProps<string>) {
    const ownId = useId();
    const id = givenId ?? ownId;
    const isFixed = readOnly || disabled;
    const field = useRef<HTMLInputElement>(null);
    const beforeModifiers = useRef('');
    const clear = (event: MouseEvent) => {
        event.preventDefault();
        event.stopPropagation();
        onChange?.('');
        // The button goes with the text.
        field.current?.focus();
    };
    const onKeyDown = (event: KeyboardEvent) => {
        if (isFixed) return;
        const keybinding = keybindingOf(event);
        if (KEPT.includes(event.key)) {
            // Shift may have been pressed only to leave the field backwards.
            if (keybinding.includes('+') && isUnfinishedKeybinding(value)) onChange?.(beforeModifiers.current);
            return;
        }
        // Remembered only while the value is finished. Otherwise a second modifier, or the repeat
        // of a held one, would overwrite "f9" with "shift+".
        if (MODIFIERS.includes(event.key) && !isUnfinishedKeybinding(value)) beforeModifiers.current = value;
        // Keeps the browser from typing the key or acting on it, and the handlers further out from
        // seeing it.
        event.preventDefault();
        event.stopPropagation();
        onChange?.(keybinding);
    };
    // The empty `onChange` tells React that the input is controlled on purpose; text changes only
    // by way of `onKeyDown`.
    return (
        <LabelledRow {...row} editorId={id}>
            <div className="input-group">
                <input
                    ref={field}
                    id={id}
                    type="text"
                    data-all-keys
                    value={mixed ? '' : formatKeybinding(value)}
                    placeholder={mixed ? MIXED : undefined}
                    readOnly={readOnly}
                    disabled={disabled}
                    aria-invalid={row.errors && row.errors.length > 0}
                    onKeyDown={onKeyDown}
                    onChange={() => {}}
                />
                {value && !isFixed && (
                    <Button title="Clear" onClick={clear}>
                        ×
                    </Button>
                )}
            </div>
        </LabelledRow>
    );
}
