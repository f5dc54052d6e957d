import { type FocusEvent, type KeyboardEvent, type SyntheticEvent, useRef, useState } from 'react';

export interface RenameFieldProps {
    text: string;
    /** Takes the new name. A text that comes back says why it can't be. */
    rename: (name: string) => string | void;
    /** The field is no longer needed. */
    onEnd: () => void;
}

const stop = (event: SyntheticEvent) => event.stopPropagation();

/** Stands in a row in place of its text. Enter and leaving the field rename, Escape doesn't. A refused name stays to be mended. */
export function RenameField({ text, rename, onEnd }: RenameFieldProps) {
    const [name, setName] = useState(text);
    const [problem, setProblem] = useState('');
    const hasEnded = useRef(false);
    const finish = (): string => (name === text || name.trim() === '' ? '' : (rename(name) ?? ''));
    const end = () => {
        hasEnded.current = true;
        onEnd();
    };
    const onKeyDown = (event: KeyboardEvent<HTMLInputElement>) => {
        event.stopPropagation();
        if ((event.key !== 'Enter' && event.key !== 'Escape') || event.nativeEvent.isComposing) return;
        event.preventDefault();
        const refused = event.key === 'Enter' ? finish() : '';
        setProblem(refused);
        if (refused) return;
        // The focus goes back to the rows.
        const area = event.currentTarget.closest<HTMLElement>('[data-row]')?.parentElement?.closest<HTMLElement>('[tabindex]');
        end();
        area?.focus({ preventScroll: true });
    };
    return (
        <span className="row-rename">
            <input
                ref={takeFocus}
                aria-label="Name"
                aria-invalid={problem !== '' || undefined}
                value={name}
                onChange={event => setName(event.target.value)}
                onKeyDown={onKeyDown}
                onBlur={(event: FocusEvent) => {
                    // While the window is in the background its field still is the active one.
                    if (hasEnded.current || document.activeElement === event.currentTarget) return;
                    const refused = finish();
                    setProblem(refused);
                    if (!refused) end();
                }}
                onClick={stop}
                onDoubleClick={stop}
                onContextMenu={stop}
            />
            {problem && <span role="alert">{problem}</span>}
        </span>
    );
}

function takeFocus(field: HTMLInputElement | null): void {
    field?.focus({ preventScroll: true });
    field?.select();
}
