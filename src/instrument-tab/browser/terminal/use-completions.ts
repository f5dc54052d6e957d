import { useMemo, useState } from 'react';
import { completeCommand } from './complete-command.ts';
import type { TerminalState } from './terminal-state.ts';

/** The line as it was typed, and which completion stands in it since. */
interface Typed {
    line: string;
    caret: number;
    chosen: number;
}

/** What the catalog offers for the command that is being typed. Choosing another one replaces the one before. For observers. */
export function useCompletions(state: TerminalState) {
    const [typed, setTyped] = useState<Typed>();
    const { line = '', caret = 0, chosen = -1 } = typed ?? {};
    // Reading the catalog takes a moment: it begins before the first key, and what was typed meanwhile is completed then.
    const { commandsTree } = state;
    const completions = useMemo(() => completeCommand(commandsTree, line.slice(0, caret)), [commandsTree, commandsTree.children, line, caret]);
    return {
        completions,
        chosen,
        next: (chosen + 1) % completions.length,
        previous: chosen > 0 ? chosen - 1 : completions.length - 1,
        /** The line was edited, the caret stands here. */
        update: (newCaret: number) => setTyped({ line: state.command, caret: newCaret, chosen: -1 }),
        /** Answers where the caret belongs now. */
        choose: (index: number): number => {
            const { text, start } = completions[index]!;
            state.command = line.slice(0, start) + text + line.slice(caret);
            setTyped(completions.length === 1 ? undefined : { line, caret, chosen: index });
            return start + text.length;
        },
        close: () => setTyped(undefined)
    };
}
