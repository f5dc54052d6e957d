/** The commands and questions of a line, or the answers. Texts in quotes are left out: they may hold anything. */
export const splitLine = (line: string): string[] => line.replace(/"[^"]*"|'[^']*'/g, '""').split(/;|\r?\n/);

/** A line up to its first blank: what it asks or orders, without its parameters. */
export const readHeader = (line: string): string => line.trimStart().split(/\s/, 1)[0]!;

/** "VOLT?" asks, "DISP:TEXT what?" and "v=VOLT?" don't: these are no questions of SCPI. */
const asks = (part: string): boolean => /^\s*[^\s?=]+\?/.test(part);

/** How many answers the line wants. */
export const countQuestions = (line: string): number => (line.includes('?') ? splitLine(line).filter(asks).length : 0);

/** Whether the line asks the instrument something. */
export const isQuestion = (line: string): boolean => countQuestions(line) > 0;

/** Whether the line asks nothing but questions: it may be sent at any time and changes nothing. */
export const onlyAsks = (line: string): boolean => splitLine(line).every(part => asks(part) || part.trim() === '');

/** A text as a parameter. */
export const quoteText = (text: string): string => `"${text.replaceAll('"', '""')}"`;

/** Each character is sent as one byte. Those that have none would arrive as others, among them quotation marks and line ends. */
export function whyUnsendable(text: string): string | undefined {
    const character = /[^\0-\xff]/u.exec(text)?.[0];
    return character && `Not sent: instruments don't understand the character "${character}"`;
}
