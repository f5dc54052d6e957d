import { Marked, type MarkedExtension, Tokenizer } from 'marked';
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

/** Elements that end by themselves. */
const ENDLESS = new Set('area br col dd dt embed hr img input li link meta option p rp rt source tbody td tfoot th thead tr track wbr'.split(' '));

/**
 * What is inside more elements than these costs something for each that is around it: where the ends of many are missing, the browser makes them
 * anew in every paragraph that follows.
 */
const USUAL_DEPTH = 10;
const MOST_NESTED = 500_000;

/** Whether markup would hold up its page for long, or for good. */
function isTooDeep(html: string): boolean {
    const open = new Map<string, number>();
    let depth = 0;
    let nested = 0;
    for (const [, end, word] of html.matchAll(/<(\/?)([a-z][a-z\d]*)/gi)) {
        const name = word!.toLowerCase();
        if (!end) nested += Math.max(0, depth - USUAL_DEPTH);
        if (ENDLESS.has(name)) continue;
        const count = open.get(name) ?? 0;
        if (end && !count) continue;
        open.set(name, count + (end ? -1 : 1));
        depth += end ? -1 : 1;
    }
    return nested > MOST_NESTED;
}

const escapeMarkup = (text: string): string => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;');

const countSigns = (text: string): number => text.match(/[*_]/g)?.length ?? 0;

function toHtml(text: string, options?: MarkedExtension): string {
    const isIntricate = text.split('\n\n').some(paragraph => countSigns(paragraph) * paragraph.length > MOST_LOOKED_AT);
    if (isIntricate) reach = Math.ceil(MOST_LOOKED_AT / countSigns(text));
    const parser = new Marked({ tokenizer: isIntricate ? withoutFarEnds : blocks, ...options });
    const html = parser.parse(text, { async: false });
    return isTooDeep(html) ? `<p><strong>This text is shown as it was written: too many of its parts stand inside each other.</strong></p><pre>${escapeMarkup(text)}</pre>` : sanitizeHtml(html);
}

/** A text in Markdown as safe markup. */
export const markdownToHtml = (text: string): string => toHtml(text);

/** The same for a text whose markup is shown as it was written. */
export const plainMarkdownToHtml = (text: string): string => toHtml(text, { renderer: { html: ({ text }) => escapeMarkup(text) } });
