import { useEffect, useRef } from 'react';
import type { Completion } from './complete-command.ts';

interface CommandCompletionsProps {
    id: string;
    completions: readonly Completion[];
    /** The one that stands in the line; -1 before the first press of Tab. */
    chosen: number;
    onChoose: (index: number) => void;
}

/** The list above the command line. */
export function CommandCompletions({ id, completions, chosen, onChoose }: CommandCompletionsProps) {
    const list = useRef<HTMLDivElement>(null);
    useEffect(() => void list.current!.children[Math.max(0, chosen)]?.scrollIntoView({ block: 'nearest' }), [chosen]);
    return (
        <div ref={list} id={id} role="listbox" aria-label="Commands" className="command-completions">
            {completions.map(({ text }, index) => (
                <div
                    key={text}
                    id={`${id}-${index}`}
                    role="option"
                    aria-selected={index === chosen}
                    className="command-completion"
                    // The command line keeps the focus.
                    onMouseDown={event => event.preventDefault()}
                    onClick={() => onChoose(index)}
                >
                    {text}
                    {index === (chosen + 1) % completions.length && <kbd>Tab</kbd>}
                </div>
            ))}
        </div>
    );
}
