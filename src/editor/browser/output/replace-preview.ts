/*
 * Splits a found value into unchanged, removed and added pieces, so that a replacement can be
 * shown before it is made. Nothing is written to the object.
 */
import { getHeldValue } from './held-value.ts';
import { humanizePropertyName } from '../../../project/common/model/labels.ts';
import type { Message } from '../../../project/common/model/message.ts';
import { findAllOccurrences, type PatternParameters } from '../../../project/common/search/pattern-search.ts';

export interface PreviewPiece {
    text: string;
    kind?: 'removed' | 'added';
}

/** What replacing would make of a value that was found. */
export function previewReplacement(message: Message, { pattern, matchCase, matchWholeWord, replace = '' }: PatternParameters): PreviewPiece[] {
    const held = getHeldValue(message.object);
    // Without a value there is nothing to replace in, and the message's own text is shown.
    if (!held) return [{ text: message.text }];
    const text = String(held.value);
    const pieces: PreviewPiece[] = [{ text: `${humanizePropertyName(held.owner, held.name)}: ` }];
    let at = 0;
    for (const { start, end } of findAllOccurrences(text, pattern, matchCase, matchWholeWord)) {
        pieces.push({ text: text.slice(at, start) }, { text: text.slice(start, end), kind: 'removed' }, { text: replace, kind: 'added' });
        at = end;
    }
    // In "abcab", replacing "ab" by "x" gives -ab, +x, c, -ab, +x after the name. Empty pieces
    // drop out, such as the addition when the replacement is empty.
    return [...pieces, { text: text.slice(at) }].filter(({ text }) => text);
}
