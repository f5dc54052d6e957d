import { useEffect, useRef } from 'react';
import './completions.css';

interface CompletionsProps {
    /** The options have it too, each with its number. */
    id?: string;
    label: string;
    /** The detail stands at the end of the row. */
    completions: readonly { label: string; detail?: string | undefined }[];
    /** -1 for none. */
    chosen: number;
    onChoose: (index: number) => void;
    /** Says more about the chosen one. */
    help?: string | undefined;
}

/** What can stand where one is typing. The field keeps the focus, and goes through the list with its own keys. */
export function Completions({ id, label, completions, chosen, onChoose, help }: CompletionsProps) {
    const list = useRef<HTMLDivElement>(null);
    useEffect(() => void list.current!.children[Math.max(0, chosen)]?.scrollIntoView({ block: 'nearest' }), [chosen]);
    return (
        <div className="completions">
            <div ref={list} id={id} role="listbox" aria-label={label} className="completions-list">
                {completions.map(({ label, detail }, index) => (
                    <div
                        key={index}
                        id={id && `${id}-${index}`}
                        role="option"
                        aria-selected={index === chosen}
                        className="completion"
                        onMouseDown={event => event.preventDefault()}
                        onClick={() => onChoose(index)}
                    >
                        <span>{label}</span>
                        {detail && <small className="completion-detail">{detail}</small>}
                    </div>
                ))}
            </div>
            {help && <p className="completions-help">{help}</p>}
        </div>
    );
}
