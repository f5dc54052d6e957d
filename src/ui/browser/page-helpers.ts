import { BoundingRectBuilder } from '../../base/common/bounding-rect-builder.ts';
import type { Rect } from '../../base/common/geometry.ts';

/** The element itself or its nearest ancestor for which the test holds. */
export function closest(element: Element | null, test: (element: Element) => boolean): Element | null {
    while (element && !test(element)) element = element.parentElement;
    return element;
}

/** The same for an element whose class attribute contains the text, also as a part of a longer name. @contract */
export function closestByClass(element: Element | null, text: string): Element | null {
    return closest(element, candidate => candidate.getAttribute('class')?.includes(text) ?? false);
}

/** The same for a selector, from any node. @contract */
export function closestBySelector(node: Node | null, selector: string): Element | null {
    return (node instanceof Element ? node : (node?.parentElement ?? null))?.closest(selector) ?? null;
}

/** Whether the class attribute contains the name as a whole word. @contract */
export function hasClass(element: Element, className: string): boolean {
    const words = element.getAttribute('class') ?? '';
    return new RegExp(`\\b${className.replace(/[^\w-]/g, '\\$&')}\\b`).test(words);
}

/** Loads a style sheet once; the id tells whether it is there. @contract */
export function addCssStylesheet(id: string, address: string): void {
    if (document.getElementById(id)) return;
    const link = document.createElement('link');
    link.id = id;
    link.rel = 'stylesheet';
    link.href = address;
    document.head.append(link);
}

/** Scrolls only as far as needed, and not at all when the element is visible. */
export function scrollIntoViewIfNeeded(element: Element): void {
    const { scrollIntoViewIfNeeded } = element as Element & { scrollIntoViewIfNeeded?(): void };
    if (scrollIntoViewIfNeeded) scrollIntoViewIfNeeded.call(element);
    else element.scrollIntoView();
}

/** The smallest rectangle on the screen that holds an element and everything in it, also what sticks out. @contract */
export function getBoundingClientRectIncludingChildNodes(element: Element): Rect {
    return getBoundingRect([element, ...element.querySelectorAll('*')]);
}

/** The same without the element itself. @contract */
export function getBoundingClientRectOfChildNodes(element: Element): Rect {
    return getBoundingRect(element.querySelectorAll('*'));
}

function getBoundingRect(elements: Iterable<Element>): Rect {
    const builder = new BoundingRectBuilder();
    for (const element of elements) {
        // What is not displayed has no place.
        if (element.getClientRects().length) builder.addRect(element.getBoundingClientRect());
    }
    return builder.getRect();
}

/** Text that is no XML gives a document with a `parsererror` element. @contract */
export function parseXmlString(text: string): Document {
    return new DOMParser().parseFromString(text.replace(/^\ufeff/, ''), 'text/xml');
}
