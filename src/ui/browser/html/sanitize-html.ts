import createPurifier from 'dompurify';

const purifier = createPurifier(window);

// Links leave the application; its own window stays where it is.
purifier.addHook('afterSanitizeAttributes', element => {
    if (element.nodeName !== 'A' || !element.hasAttribute('href')) return;
    element.setAttribute('target', '_blank');
    element.setAttribute('rel', 'noopener noreferrer');
});

/**
 * Markup that others wrote, fit to stand in the page: texts, lists, tables, links and pictures. What runs, embeds, asks for input or
 * could cover the application is left out.
 */
export const sanitizeHtml = (html: string): string =>
    purifier.sanitize(html, {
        USE_PROFILES: { html: true },
        FORBID_TAGS: ['style', 'form', 'input', 'button', 'select', 'textarea', 'option', 'dialog', 'audio', 'video'],
        FORBID_ATTR: ['style', 'class'],
        SANITIZE_NAMED_PROPS: true
    });
