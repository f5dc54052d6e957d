import { useEffect, useRef, useState } from 'react';

export interface TypedText {
    text: string;
    /** Whether the flow couldn't take what is typed. */
    isRefused: boolean;
    /** `told`: how the flow will answer. */
    type(text: string, isTaken: boolean, told: string): void;
    /** From here on the flow says what stands there. */
    settle(): void;
}

/**
 * What the user types stays in the field until the flow gives another value than before: the flow's answer to the typing itself
 * may come some frames later, and must not undo what was typed meanwhile.
 */
export function useTypedText(value: string): TypedText {
    const [typed, setTyped] = useState<{ text: string; isTaken: boolean }>();
    /** What the flow was told and hasn't given back yet. */
    const sent = useRef<string[]>([]);
    useEffect(() => {
        const answered = sent.current.indexOf(value);
        sent.current = answered < 0 ? [] : sent.current.slice(answered + 1);
        if (answered < 0) setTyped(undefined);
    }, [value]);
    return {
        text: typed?.text ?? value,
        isRefused: typed?.isTaken === false,
        type: (text, isTaken, told) => {
            sent.current.push(told);
            setTyped({ text, isTaken });
        },
        settle: () => setTyped(undefined)
    };
}
