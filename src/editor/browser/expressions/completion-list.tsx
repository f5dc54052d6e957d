import { Completions } from '../../../ui/browser/list/completions.tsx';
import { Floating } from '../../../ui/browser/popover/floating.tsx';
import type { Completion } from './complete-expression.ts';

interface Props {
    completions: readonly Completion[];
    chosen: number;
    /** The element that shows the text, letter for letter. */
    text: HTMLElement;
    onChoose: (completion: Completion) => void;
}

/** What can stand where one is typing, below the beginning of the word. */
export const CompletionList = ({ completions, chosen, text, onChoose }: Props) => (
    <Floating anchor={() => findPlace(text, completions[0]!.start)} placement="below-start" gap={2}>
        <div className="expression-completions">
            <Completions
                label="Names"
                completions={completions}
                chosen={chosen}
                help={completions[chosen]?.help}
                onChoose={index => onChoose(completions[index]!)}
            />
        </div>
    </Floating>
);

/** Where a letter of the text stands in the window. */
function findPlace(element: HTMLElement, offset: number): DOMRect {
    const range = document.createRange();
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
    let rest = offset;
    for (let node = walker.nextNode(); node; node = walker.nextNode()) {
        const { length } = node as Text;
        if (rest < length) {
            range.setStart(node, rest);
            range.setEnd(node, rest + 1);
            return range.getBoundingClientRect();
        }
        rest -= length;
    }
    return element.getBoundingClientRect();
}
