import { sanitizeTableHtml } from '../html/sanitize-html.ts';

/* What stands in a table mostly comes from instruments and files, and the table component takes nearly all of it as markup. */

// The component writes every piece of markup through this: see `scripts/clean-tables.mjs`.
Object.defineProperty(Element.prototype, 'tableMarkup', {
    set(this: Element, markup: unknown) {
        // Into pictures it writes only signs of its own.
        const isClean = typeof markup !== 'string' || !markup.includes('<') || this instanceof SVGElement;
        this.innerHTML = isClean ? (markup as string) : sanitizeTableHtml(markup);
    }
});

// What covers the window could ask for anything.
Object.defineProperty(Element.prototype, 'setTableAttribute', {
    value(this: Element, name: string, value: string) {
        if (name.toLowerCase() !== 'style') this.setAttribute(name, value);
    }
});

/** Options as they stand in projects and histories. */
export function makeOptionsSafe({ footerElement, ...options }: Record<string, unknown>): Record<string, unknown> {
    // An address of an element would take that out of the page.
    return typeof footerElement === 'string' && footerElement.startsWith('<') ? { footerElement, ...options } : options;
}
