import { type RefObject, useLayoutEffect } from 'react';
import { type FoundText, findText } from '../../common/search-text.ts';

/** What the user reads beside an item isn't searched. */
const NOT_SEARCHED = '.item-head, .search-result-date, button, .icon';

/** The name by which the style sheet knows the marks. */
const NAME = 'history-found';

let marks: Highlight | undefined;

function getMarks(): Highlight {
    if (!marks) CSS.highlights.set(NAME, (marks = new Highlight()));
    return marks;
}

/** Marks a searched text wherever an element shows it, whatever the element is made of. With `isBrought` the first place is scrolled into view. */
export function useFoundMarks(element: RefObject<HTMLElement | null>, searched: string, isBrought = false): void {
    useLayoutEffect(() => {
        const { current } = element;
        if (!current || !searched) return;
        let ranges: Range[] = [];
        const unmark = () => ranges.forEach(range => getMarks().delete(range));
        const mark = () => {
            unmark();
            ranges = findRanges(current, searched);
            ranges.forEach(range => getMarks().add(range));
        };
        mark();
        // Rows come and go, and notes are drawn a little later.
        const observer = new MutationObserver(mark);
        observer.observe(current, { childList: true, characterData: true, subtree: true });
        // The list has moved to the item by then.
        const frame = isBrought ? requestAnimationFrame(() => requestAnimationFrame(() => ranges[0] && bringIntoView(ranges[0], current))) : 0;
        return () => {
            cancelAnimationFrame(frame);
            observer.disconnect();
            unmark();
        };
    }, [element, searched, isBrought]);
}

function findRanges(element: HTMLElement, searched: string): Range[] {
    const walker = document.createTreeWalker(element, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT, node =>
        node instanceof Element ? (node.matches(NOT_SEARCHED) ? NodeFilter.FILTER_REJECT : NodeFilter.FILTER_SKIP) : NodeFilter.FILTER_ACCEPT
    );
    const nodes: { node: Text; start: number }[] = [];
    let text = '';
    while (walker.nextNode()) {
        const node = walker.currentNode as Text;
        nodes.push({ node, start: text.length });
        text += node.data;
    }
    return findText(text, searched).map(({ start, end }: FoundText) => {
        const range = new Range();
        const first = nodes.findLast(node => node.start <= start)!;
        const last = nodes.findLast(node => node.start < end)!;
        range.setStart(first.node, start - first.start);
        range.setEnd(last.node, end - last.start);
        return range;
    });
}

function bringIntoView(range: Range, element: HTMLElement): void {
    const scroller = element.closest('.history-list');
    if (!scroller) return;
    const view = scroller.getBoundingClientRect();
    const { top, bottom } = range.getBoundingClientRect();
    if (top < view.top || bottom > view.bottom) scroller.scrollTop += top - view.top - view.height / 3;
}
