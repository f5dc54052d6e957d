/*
 * Feeds the Markdown parser with texts that would take it very long without limits, and checks
 * that usual emphasis, nesting and links still come out.
 */
import { expect, test, vi } from 'vitest';
import { markdownToHtml } from './markdown-html.ts';

// The real module makes its purifiers from the window while it loads. Here the parser's markup
// passes through unchanged.
vi.mock('./sanitize-html.ts', () => ({ sanitizeHtml: (html: string) => html }));

// The last text has 40,000 signs in 120,000 / 2 = 60,000 characters, far above the limit, so each
// sign looks only 20,000,000 / 40,000 = 500 characters ahead.
test('a long paragraph keeps its emphasis, and one that is made of its signs is read in time', () => {
    const words = 'many words '.repeat(1000);
    expect(markdownToHtml(`${words}**bold** and *slanted* ${words}`)).toContain('<strong>bold</strong> and <em>slanted</em>');
    expect(markdownToHtml(`**${words}end**`)).toContain('words end</strong>');
    expect(markdownToHtml('_a*'.repeat(20_000))).toContain('_a*');
});

test.each([
    ['lists', (level: number) => `${'  '.repeat(level)}- a`, '<ul>'],
    ['quotations', (level: number) => `${'>'.repeat(level + 1)} a`, '<blockquote>']
])('%s inside each other are read in time, however many there are', (_, line, start) => {
    const nest = (levels: number) => markdownToHtml(Array.from({ length: levels }, (_, level) => line(level)).join('\n')).split(start).length - 1;
    expect(nest(20)).toBe(20);
    // Levels beyond the deepest one stay text, so only a lower bound is checked.
    expect(nest(1500)).toBeGreaterThanOrEqual(20);
});

test('thousands of links by name are read in time', () => {
    const names = Array.from({ length: 30_000 }, (_, index) => `[link ${index}]`);
    expect(markdownToHtml(`${names.map(name => `${name}: page`).join('\n')}\n\n${names.join(' ')}`)).toContain('<a href="page">link 29999</a>');
});
