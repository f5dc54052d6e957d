import { marked } from 'marked';
import { sanitizeHtml } from './sanitize-html.ts';

/** A text in Markdown as safe markup. */
export const markdownToHtml = (text: string): string => sanitizeHtml(marked.parse(text, { async: false }));
