import { marked, Marked } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** A text in Markdown as safe markup. */
export const markdownToHtml = (text: string): string => sanitizeHtml(marked.parse(text, { async: false }));

const plain = new Marked({ renderer: { html: ({ text }) => text.replaceAll('&', '&amp;').replaceAll('<', '&lt;') } });

/** The same for a text whose markup is shown as it was written. */
export const plainMarkdownToHtml = (text: string): string => sanitizeHtml(plain.parse(text, { async: false }));
