import { type RefObject, useLayoutEffect } from 'react';
import { type FoundText, findText } from '../../../common/search-text.ts';

/** What the user reads beside an item isn't searched. */
const NOT_SEARCHED = '.item-head, .search-result-date, button, .icon';

/** The name by which the style sheet knows the marks. */
const NAME = 'history-found';

let marks: Highlight | undefined;

function getMarks(): Highlight {
    if (!marks) CSS.highlights.set(NAME, (marks = new Highlight()));
    return marks;
}

/** Marks a searched text wherever an element shows it, whatever the element is made of. */
export function useFoundMarks(element: RefObject<HTMLElement | null>, searched: string): void {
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
        return () => {
            observer.disconnect();
            unmark();
        };
    }, [element, searched]);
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

/** How far a list must scroll so that the first mark in one of its items can be seen. */
export function distanceToMark(item: Element, list: Element): number {
    const mark = [...getMarks()].find(range => item.contains(range.startContainer)) as Range | undefined;
    if (!mark) return 0;
    const view = list.getBoundingClientRect();
    const { top, bottom } = mark.getBoundingClientRect();
    return top < view.top || bottom > view.bottom ? top - view.top - view.height / 3 : 0;
}
