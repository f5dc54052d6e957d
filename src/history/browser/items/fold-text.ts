const MOST_LINES = 16;
const MOST_CHARACTERS = 1000;

/** What is shown around a place in the middle. */
const LINES_AROUND = 2;
const CHARACTERS_AROUND = 200;

export interface Piece {
    text: string;
    isHidden: boolean;
}

/**
 * Cuts a text that is too long to be shown at once: both ends stay, and what is around a place if one is given. Answers
 * nothing for a text that can be shown whole.
 */
export function foldText(text: string, place?: { start: number; end: number }): Piece[] | undefined {
    const lineCount = text.split('\n', MOST_LINES + 1).length;
    if (lineCount <= MOST_LINES && text.length <= MOST_CHARACTERS) return undefined;
    const lines = text.split('\n');
    const start = shorten(lines.slice(0, 8), 480, 'start').join('\n').length;
    const end = text.length - shorten(lines.slice(-4), 200, 'end').join('\n').length;
    const pieces: Piece[] = [];
    const add = (from: number, to: number, isHidden: boolean) => void (from < to && pieces.push({ text: text.slice(from, to), isHidden }));
    const around = place && place.end > start && place.start < end ? lookAround(text, place) : { from: end, to: end };
    const [from, to] = [around.from, around.to].map(at => Math.max(start, Math.min(end, at))) as [number, number];
    add(0, start, false);
    add(start, from, true);
    add(from, to, false);
    add(to, end, true);
    add(end, text.length, false);
    return pieces;
}

/** Some lines before and after, or parts of them when they are long. */
function lookAround(text: string, { start, end }: { start: number; end: number }): { from: number; to: number } {
    const before = text.slice(Math.max(0, start - CHARACTERS_AROUND), start).split('\n').slice(-LINES_AROUND - 1).join('\n');
    const after = text.slice(end, end + CHARACTERS_AROUND).split('\n').slice(0, LINES_AROUND + 1).join('\n');
    return { from: start - before.length, to: end + after.length };
}

/** Leaves lines out until the rest fits; a single line is cut. */
function shorten(lines: string[], length: number, kept: 'start' | 'end'): string[] {
    const rest = [...lines];
    while (rest.length > 1 && rest.join('\n').length > length) kept === 'start' ? rest.pop() : rest.shift();
    const line = rest[0]!;
    return rest.length > 1 || line.length <= length ? rest : [kept === 'start' ? line.slice(0, length) : line.slice(-length)];
}
