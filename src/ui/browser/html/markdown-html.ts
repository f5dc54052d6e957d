import { Marked, type MarkedExtension, Tokenizer } from 'marked';
import { escapeMarkup } from '../../../base/common/text.ts';
import { sanitizeHtml } from './sanitize-html.ts';

/**
 * For each sign of emphasis the parser may look for its end: in a paragraph of thousands of signs that would take minutes. So it looks at this many
 * characters in all. Usual texts have so few signs that it sees the whole paragraph.
 */
const MOST_LOOKED_AT = 20_000_000;
/** How far it looks from each sign of the text that is being read. */
let reach = 0;

/** Each list and quotation is read once more for every one that is around it. What is deeper stays as it was written. */
const DEEPEST = 50;
let depth = 0;

function inside<Token>(read: () => Token): Token | undefined {
    if (depth === DEEPEST) return undefined;
    depth++;
    try {
        return read();
    } finally {
        depth--;
    }
}

const blocks = {
    list(this: Tokenizer, source: string) {
        return inside(() => Tokenizer.prototype.list.call(this, source));
    },
    blockquote(this: Tokenizer, source: string) {
        return inside(() => Tokenizer.prototype.blockquote.call(this, source));
    }
};

const withoutFarEnds = {
    ...blocks,
    emStrong(this: Tokenizer, source: string, masked: string, previous?: string) {
        const start = masked.length - source.length;
        return Tokenizer.prototype.emStrong.call(this, source.slice(0, reach), masked.slice(start, start + reach), previous);
    }
};

const countSigns = (text: string): number => text.match(/[*_]/g)?.length ?? 0;

function toHtml(text: string, options?: MarkedExtension): string {
    const isIntricate = text.split('\n\n').some(paragraph => countSigns(paragraph) * paragraph.length > MOST_LOOKED_AT);
    if (isIntricate) reach = Math.ceil(MOST_LOOKED_AT / countSigns(text));
    const parser = new Marked({ tokenizer: isIntricate ? withoutFarEnds : blocks, ...options });
    return sanitizeHtml(parser.parse(text, { async: false }), text);
}

/** A text in Markdown as safe markup. */
export const markdownToHtml = (text: string): string => toHtml(text);

/** The same for a text whose markup is shown as it was written. */
export const plainMarkdownToHtml = (text: string): string => toHtml(text, { renderer: { html: ({ text }) => escapeMarkup(text) } });
