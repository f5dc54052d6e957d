/*
 * Checks the limit on nesting from both sides: markup far beyond it becomes text, and long but
 * flat markup comes back unchanged.
 */
import { expect, test } from 'vitest';
import { drawableMarkup } from './drawable-markup.ts';

test.each(['<b>', '<div>', '<i>text<p>'])('tens of thousands of %s inside each other are shown as they were written', start => {
    expect(drawableMarkup(start.repeat(60_000))).toMatch(/^<p><strong>This text is shown as it was written.*<pre>&lt;/);
});

// Only details, ul and b count here, and each b is closed, so the depth never exceeds three.
test('long ordinary markup stays as it is, also where ends are missing that need not be there', () => {
    const list = `<details><ul>${'<li><p><b>text</b><br>'.repeat(60_000)}</ul></details>`;
    expect(drawableMarkup(list)).toBe(list);
});
