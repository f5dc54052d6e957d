import { type KeyboardEvent, useEffect, useRef, useState } from 'react';
import { holdPendingEdit } from '../../session/pending-edits.ts';

/**
 * A text that counts only when it is complete: at Enter, or when the user goes on. `finish` writes it; a text that comes back says why it
 * can't be, and the field keeps what was typed. Give the editor a key of its objects: what is held belongs to them.
 */
export function useHeldText(value: string, finish: (text: string) => string | void) {
    const [typed, setTyped] = useState<{ text: string; valueBefore: string; error?: string }>();
    // What has changed elsewhere meanwhile, as by an undo, wins.
    const pending = typed?.valueBefore === value ? typed : undefined;
    const commit = () => {
        if (!pending) return;
        const text = pending.text.trim();
        const error = text === value ? undefined : finish(text);
        setTyped(error ? { ...pending, error } : undefined);
    };
    const latest = useRef(commit);
    latest.current = commit;
    const isPending = pending !== undefined;
    useEffect(() => (isPending ? holdPendingEdit(() => latest.current()) : undefined), [isPending]);

    const discard = () => setTyped(undefined);
    const onKeyDown = (event: KeyboardEvent) => {
        if (event.key === 'Enter') commit();
        else if (event.key === 'Escape' && pending) {
            event.preventDefault();
            event.stopPropagation();
            discard();
        }
    };
    const change = (text: string) => setTyped(text === value ? undefined : { text, valueBefore: value });
    return { text: pending?.text ?? value, error: pending?.error, isPending, change, commit, discard, onKeyDown };
}
