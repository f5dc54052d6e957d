import { escapeMarkup } from '../../../base/common/text.ts';

/** Elements that end by themselves. */
const ENDLESS = new Set('area br col dd dt embed hr img input li link meta option p rp rt source tbody td tfoot th thead tr track wbr'.split(' '));

/**
 * What is inside more elements than these costs something for each that is around it: where the ends of many are missing, the browser makes them
 * anew in every paragraph that follows.
 */
const USUAL_DEPTH = 10;
const MOST_NESTED = 500_000;

/** Markup that holds up its page for no more than a moment: in the place of other markup stands the text that it comes from. */
export const drawableMarkup = (html: string, text = html): string =>
    isTooDeep(html) ? `<p><strong>This text is shown as it was written: too many of its parts stand inside each other.</strong></p><pre>${escapeMarkup(text)}</pre>` : html;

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
