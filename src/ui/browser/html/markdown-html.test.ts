import { expect, test, vi } from 'vitest';
import { markdownToHtml } from './markdown-html.ts';

vi.mock('./sanitize-html.ts', () => ({ sanitizeHtml: (html: string) => html }));

test('a long paragraph keeps its emphasis, and one that is made of its signs is read in time', () => {
    const words = 'many words '.repeat(1000);
    expect(markdownToHtml(`${words}**bold** and *slanted* ${words}`)).toContain('<strong>bold</strong> and <em>slanted</em>');
    expect(markdownToHtml(`**${words}end**`)).toContain('words end</strong>');
    expect(markdownToHtml('_a*'.repeat(20_000))).toContain('_a*');
});
