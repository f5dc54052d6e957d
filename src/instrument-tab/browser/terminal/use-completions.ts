import { useEffect, useState } from 'react';
import { type Completion, completeCommand } from './complete-command.ts';
import type { TerminalState } from './terminal-state.ts';

interface Offer {
    completions: readonly Completion[];
    /** The line when the offer was made. */
    line: string;
    caret: number;
    chosen: number;
}

const NOTHING: Offer = { completions: [], line: '', caret: 0, chosen: -1 };

/** What the catalog offers for the command that is being typed. Choosing another one replaces the one before. */
export function useCompletions(state: TerminalState) {
    const [offer, setOffer] = useState(NOTHING);
    const { completions, line, caret, chosen } = offer;
    // Reading the catalog takes a moment; it begins before the first key.
    useEffect(() => void state.commandsTree, [state]);
    return {
        completions,
        chosen,
        next: (chosen + 1) % completions.length,
        previous: chosen > 0 ? chosen - 1 : completions.length - 1,
        /** The line was edited, the caret stands here. */
        update: (newCaret: number) => {
            const found = completeCommand(state.commandsTree, state.command.slice(0, newCaret));
            setOffer(found.length ? { completions: found, line: state.command, caret: newCaret, chosen: -1 } : NOTHING);
        },
        /** Answers where the caret belongs now. */
        choose: (index: number): number => {
            const { text, start } = completions[index]!;
            state.command = line.slice(0, start) + text + line.slice(caret);
            setOffer(completions.length === 1 ? NOTHING : { ...offer, chosen: index });
            return start + text.length;
        },
        close: () => setOffer(NOTHING)
    };
}
