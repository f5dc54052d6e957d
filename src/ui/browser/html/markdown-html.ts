import { Marked, Tokenizer } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** In characters. For each sign of emphasis the parser looks for its end: in a paragraph of thousands of signs that would take minutes. */
const LONGEST_EMPHASIS = 1000;

const tokenizer = {
    emStrong(this: Tokenizer, source: string, masked: string, previous?: string) {
        const start = masked.length - source.length;
        return Tokenizer.prototype.emStrong.call(this, source.slice(0, LONGEST_EMPHASIS), masked.slice(start, start + LONGEST_EMPHASIS), previous);
    }
};

const formatted = new Marked({ tokenizer });

/** A text in Markdown as safe markup. */
export const markdownToHtml = (text: string): string => sanitizeHtml(formatted.parse(text, { async: false }));

const plain = new Marked({ tokenizer, renderer: { html: ({ text }) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;') } });

/** The same for a text whose markup is shown as it was written. */
export const plainMarkdownToHtml = (text: string): string => sanitizeHtml(plain.parse(text, { async: false }));
