import { parseIdentifier } from '../../../base/common/identifier.ts';

// Templates such as `Math.pow(/*x*/, /*y*/)` have a mark with a name wherever the user has to write something.

export const EXPR_MARK_START = '/*';
export const EXPR_MARK_END = '*/';

export const placeholder = (name: string): string => EXPR_MARK_START + name + EXPR_MARK_END;

/** The whole mark around a selection, ready to be typed over; nothing when the selection lies in none. A caret beside a mark is there to stay. */
export function findPlaceholder(text: string, start: number, end: number): { start: number; end: number } | undefined {
    const from = text.lastIndexOf(EXPR_MARK_START, start);
    const to = text.indexOf(EXPR_MARK_END, Math.max(end - EXPR_MARK_END.length, 0));
    if (start === end && (start === from || end === to + EXPR_MARK_END.length)) return undefined;
    if (from < 0 || to < from || !parseIdentifier(text.slice(from + EXPR_MARK_START.length, to))) return undefined;
    return { start: from, end: to + EXPR_MARK_END.length };
}

/** Selects the whole mark into which the caret has come. */
export function selectPlaceholder(field: HTMLTextAreaElement): void {
    const { value, selectionStart, selectionEnd, selectionDirection } = field;
    const found = findPlaceholder(value, selectionStart, selectionEnd);
    if (found && (found.start !== selectionStart || found.end !== selectionEnd)) field.setSelectionRange(found.start, found.end, selectionDirection);
}

/** Puts a text in place of the selection, as if it were typed, and selects the first mark in it. Who doesn't type goes on to the next mark behind it. */
export function insertText(field: HTMLTextAreaElement, text: string, isTyped = true): void {
    field.focus();
    const { selectionStart } = field;
    document.execCommand('insertText', false, text);
    const mark = (isTyped ? text : field.value.slice(selectionStart)).indexOf(EXPR_MARK_START);
    if (mark < 0) return;
    const start = selectionStart + mark;
    field.setSelectionRange(start, field.value.indexOf(EXPR_MARK_END, start) + EXPR_MARK_END.length);
}
