import { Completions } from '../../../ui/browser/list/completions.tsx';
import type { Completion } from './complete-command.ts';

interface CommandCompletionsProps {
    id: string;
    completions: readonly Completion[];
    /** The one that stands in the line; -1 before the first press of Tab. */
    chosen: number;
    onChoose: (index: number) => void;
}

/** The list above the command line. */
export const CommandCompletions = ({ id, completions, chosen, onChoose }: CommandCompletionsProps) => (
    <div className="command-completions">
        <Completions
            id={id}
            label="Commands"
            completions={completions.map(({ text }, index) => ({ label: text, detail: index === (chosen + 1) % completions.length ? 'Tab' : undefined }))}
            chosen={chosen}
            onChoose={onChoose}
        />
    </div>
);
