import createPurifier, { type Config } from 'dompurify';
import { drawableMarkup } from './drawable-markup.ts';
import { PICTURE_ATTRIBUTES, PICTURE_SOURCE } from './picture-source.ts';

const CONFIG: Config = {
    USE_PROFILES: { html: true },
    FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'option', 'dialog', 'audio', 'video'],
    FORBID_ATTR: ['style', 'class'],
    SANITIZE_NAMED_PROPS: true
};

/** The table component draws its signs with classes and pictures of its own. */
const CONFIG_OF_TABLES: Config = {
    ...CONFIG,
    USE_PROFILES: { html: true, svg: true },
    FORBID_TAGS: [...CONFIG.FORBID_TAGS!, 'image'],
    FORBID_ATTR: ['style']
};

const ofPages = createPurifier(window);
const ofTables = createPurifier(window);

for (const purifier of [ofPages, ofTables])
    purifier.addHook('afterSanitizeAttributes', element => {
        for (const name of PICTURE_ATTRIBUTES) {
            const source = element.getAttribute(name);
            if (source === null || /^(data|blob):/i.test(source)) continue;
            element.removeAttribute(name);
            if (name === 'src') element.setAttribute(PICTURE_SOURCE, source);
        }
        // Links leave the application; its own window stays where it is.
        if (element.nodeName !== 'A' || !element.hasAttribute('href')) return;
        element.setAttribute('target', '_blank');
        element.setAttribute('rel', 'noopener noreferrer');
    });

ofTables.addHook('uponSanitizeAttribute', (_element, attribute) => {
    if (attribute.attrName === 'class') attribute.attrValue = attribute.attrValue.split(/\s+/).filter(name => name.startsWith('tabulator-')).join(' ');
});

/**
 * Markup that others wrote, fit to stand in the page: texts, lists, tables, links and pictures. What runs, embeds, asks for input or
 * could cover the application is left out. Name the text that it was made of, if it was.
 */
export const sanitizeHtml = (html: string, text?: string): string => ofPages.sanitize(drawableMarkup(html, text), CONFIG);

/** The same for what stands in tables. */
export const sanitizeTableHtml = (html: string): string => ofTables.sanitize(drawableMarkup(html), CONFIG_OF_TABLES);
