/*
 * Parses HTML with parse5 and walks the resulting tree: down for elements and text, up for what
 * encloses an element, and sideways for its later siblings. The walks down keep their own stack
 * instead of calling themselves, so deeply nested markup can't exhaust the call stack. The
 * generators work on demand, which lets a search stop at its first match.
 */
import { type DefaultTreeAdapterTypes, parse } from 'parse5';

export type HtmlElement = DefaultTreeAdapterTypes.Element;
type HtmlNode = DefaultTreeAdapterTypes.ChildNode;
type HtmlParent = DefaultTreeAdapterTypes.ParentNode;

/* The little that reading a manual takes of an HTML document. Nothing in it runs. */

export const parseHtml = (text: string): HtmlParent => parse(text, { scriptingEnabled: false });

/**
 * Texts and comments have no tagName, nor does the document itself. Null is accepted because a
 * parent can be missing.
 */
export const isElement = (node: HtmlNode | HtmlParent | null): node is HtmlElement => node !== null && 'tagName' in node;

export const attributeOf = (element: HtmlElement, name: string): string | undefined => element.attrs.find(attribute => attribute.name === name)?.value;

/** All elements below a node, in the order of the document. */
export function* elementsBelow(node: HtmlParent): Generator<HtmlElement> {
    // The stack is emptied from its end, so children go in reversed to come out in order.
    const rest = [...node.childNodes].reverse();
    for (let next = rest.pop(); next; next = rest.pop()) {
        if (!isElement(next)) continue;
        yield next;
        // Pushed on top of the waiting siblings, so an element's descendants come before whatever
        // follows it.
        for (let index = next.childNodes.length - 1; index >= 0; index--) rest.push(next.childNodes[index]!);
    }
}

export function findFirst(node: HtmlParent, tagName: string): HtmlElement | undefined {
    for (const element of elementsBelow(node)) if (element.tagName === tagName) return element;
    return undefined;
}

/** The nearest element of this kind: the element itself, or one that holds it. */
export function findAround(element: HtmlElement, tagName: string): HtmlElement | undefined {
    for (let node: HtmlElement | undefined = element; node; node = parentOf(node)) if (node.tagName === tagName) return node;
    return undefined;
}

/** The text of an element and of all within it. */
export function textOf(element: HtmlParent): string {
    const texts: string[] = [];
    const rest = [...element.childNodes].reverse();
    for (let next = rest.pop(); next; next = rest.pop()) {
        // In parse5 only text nodes have a value; comments keep theirs under another name and are
        // left out.
        if ('value' in next) texts.push(next.value);
        else if (isElement(next)) for (let index = next.childNodes.length - 1; index >= 0; index--) rest.push(next.childNodes[index]!);
    }
    return texts.join('');
}

/**
 * Undefined for the root element, whose parent is the document, which ends the climb in
 * findAround.
 */
export const parentOf = (element: HtmlElement): HtmlElement | undefined => (isElement(element.parentNode) ? element.parentNode : undefined);

export function* siblingsAfter(element: HtmlElement): Generator<HtmlElement> {
    // An element without a parent has no siblings: the list is empty and the loop never starts.
    const siblings = element.parentNode?.childNodes ?? [];
    for (let index = siblings.indexOf(element) + 1; index < siblings.length; index++) {
        const sibling = siblings[index]!;
        if (isElement(sibling)) yield sibling;
    }
}

export const childElements = (element: HtmlElement): HtmlElement[] => element.childNodes.filter(isElement);

export const isCell = ({ tagName }: HtmlElement): boolean => tagName === 'td' || tagName === 'th';
