import { observer } from 'mobx-react-lite';
import { useState } from 'react';

interface ValueFieldProps {
    label: string;
    /** Writes the present value. */
    read: () => string;
    /** Takes what was typed; false when it can't be used, which the field then shows. */
    onChange: (text: string) => boolean;
    type?: 'text' | 'number';
    min?: number;
    max?: number;
}

/** A field that leaves what is typed as it is until the value is changed elsewhere. */
export const ValueField = observer(function ValueField({ label, read, onChange, ...input }: ValueFieldProps) {
    const [typed, setTyped] = useState<{ text: string; isRefused: boolean; value: string }>();
    const value = read();
    const shown = typed?.value === value ? typed : undefined;
    return (
        <input
            {...input}
            aria-label={label}
            aria-invalid={shown?.isRefused || undefined}
            value={shown?.text ?? value}
            onChange={({ target }) => setTyped({ text: target.value, isRefused: !onChange(target.value), value: read() })}
            onBlur={() => setTyped(last => (last?.isRefused ? last : undefined))}
        />
    );
});
