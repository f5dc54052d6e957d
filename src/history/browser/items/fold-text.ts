const MOST_LINES = 16;
const MOST_CHARACTERS = 2000;

/** The two ends of a text that is too long to be shown at once, and how much lies between them. */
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
    const start = lines.slice(0, 8).join('\n').slice(0, 1000);
    const end = lines.slice(-4).join('\n').slice(-400);
    return { start, hidden: text.slice(start.length, text.length - end.length), end };
}
