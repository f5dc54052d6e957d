import { useEffect, useRef, useState } from 'react';

/**
 * What the user types stays in the field until the flow gives another value than before: the flow's answer to the typing itself
 * comes some frames later and must not undo what was typed meanwhile.
 */
export function useTypedText(value: string): [text: string, type: (text: string) => void] {
    const [typed, setTyped] = useState<string>();
    const sent = useRef(new Set<string>());
    useEffect(() => {
        // The flow has only taken up what was typed.
        if (sent.current.delete(value)) return;
        sent.current.clear();
        setTyped(undefined);
    }, [value]);
    const type = (text: string) => {
        sent.current.add(text);
        setTyped(text);
    };
    return [typed ?? value, type];
}
