import { PICTURE_ATTRIBUTES } from './picture-source.ts';

/** Whether an address holds a drawing. A drawing can name itself again and again, and then nobody lives to see it. */
export const isDrawing = (address: string): boolean => /data:\s*image\/svg/i.test(address.replace(/[\t\n\r]/g, ''));

/** Shows no pictures in an element that are drawings, whoever puts them there, until the returned function is called. */
export function refuseDrawings(element: Element): () => void {
    const refuse = (part: Element) => {
        for (const name of PICTURE_ATTRIBUTES) if (isDrawing(part.getAttribute(name) ?? '')) part.removeAttribute(name);
    };
    const observer = new MutationObserver(changes => {
        for (const { type, target, addedNodes } of changes) {
            if (type === 'attributes') refuse(target as Element);
            for (const node of addedNodes) {
                if (!(node instanceof Element)) continue;
                refuse(node);
                node.querySelectorAll(PICTURE_ATTRIBUTES.map(name => `[${name}]`).join()).forEach(refuse);
            }
        }
    });
    // The browser asks for pictures only after that has run.
    observer.observe(element, { subtree: true, childList: true, attributeFilter: PICTURE_ATTRIBUTES });
    return () => observer.disconnect();
}
