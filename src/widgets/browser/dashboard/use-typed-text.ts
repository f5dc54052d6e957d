import { useEffect, useRef, useState } from 'react';

/**
 * What the user types stays in the field until the flow gives another value than before: the flow's answer to the typing itself
 * may come some frames later, and must not undo what was typed meanwhile.
 */
export function useTypedText(value: string): [text: string, type: (text: string, sent?: string) => void] {
    const [typed, setTyped] = useState<string>();
    /** What the flow was told and hasn't given back yet. */
    const sent = useRef<string[]>([]);
    useEffect(() => {
        const answered = sent.current.indexOf(value);
        sent.current = answered < 0 ? [] : sent.current.slice(answered + 1);
        if (answered < 0) setTyped(undefined);
    }, [value]);
    const type = (text: string, told = text) => {
        sent.current.push(told);
        setTyped(text);
    };
    return [typed ?? value, type];
}
