const MOST_LINES = 16;
const MOST_CHARACTERS = 1000;

/** The two ends of a text that is too long to be shown at once, and what lies between them. */
export interface FoldedText {
    start: string;
    hidden: string;
    end: string;
}

/** Nothing for a text that can be shown whole. */
export function foldText(text: string): FoldedText | undefined {
    const lineCount = text.split('\n', MOST_LINES + 1).length;
    if (lineCount <= MOST_LINES && text.length <= MOST_CHARACTERS) return undefined;
    const lines = text.split('\n');
    const start = shorten(lines.slice(0, 8), 480, 'start').join('\n');
    const end = shorten(lines.slice(-4), 200, 'end').join('\n');
    return { start, hidden: text.slice(start.length, text.length - end.length), end };
}

/** Leaves lines out until the rest fits; a single line is cut. */
function shorten(lines: string[], length: number, kept: 'start' | 'end'): string[] {
    const rest = [...lines];
    while (rest.length > 1 && rest.join('\n').length > length) kept === 'start' ? rest.pop() : rest.shift();
    const line = rest[0]!;
    return rest.length > 1 || line.length <= length ? rest : [kept === 'start' ? line.slice(0, length) : line.slice(-length)];
}
