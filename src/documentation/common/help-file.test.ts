/*
 * Runs `parseHelpFile` on short texts and compares the results with what each row expects.
 * `toMatchObject` ignores fields of the result that a row leaves out, so a row names only what its
 * text is about.
 */
import { expect, test } from 'vitest';
import { parseHelpFile } from './help-file.ts';

/**
 * `marks` comes last, so that a row can override `draft` or `empty`.
 */
const entry = (raw: string, marks = {}) => ({ draft: false, empty: false, raw, ...marks });
const empty = entry('', { empty: true });

// The rows also fix how blank lines are treated: those after a heading are dropped, while those
// before the next heading stay in `raw`, as in "One.\n\n".
test.each([
    ['# DESCRIPTION [DRAFT]\n\nOne.\n\nTwo.\n', { description: entry('One.\n\nTwo.\n', { draft: true }) }],
    ['# PROPERTIES\n\n## Count   [DRAFT]  \nText', { properties: new Map([['Count', entry('Text', { draft: true })]]) }],
    ['# INPUTS\n\n## Count [EMPTY]\n\n\n## Other\n', { inputs: new Map([['Count', empty]]) }],
    ['# INPUTS\n\n## Count [EMPTY]\n\nText', { inputs: new Map([['Count', entry('Text')]]) }],
    ['# OUTPUTS [EMPTY]\n', { outputsEmpty: true }],
    ['# EXAMPLES [EMPTY]', { examples: empty }],
    ['# EXAMPLES [EMPTY]\n\nText', { examples: entry('Text', { empty: true }) }],
    ['# DESCRIPTION\n\n```\n# no heading\n```', { description: entry('```\n# no heading\n```') }],
    ['# DESCRIPTION\n\nOne.\n\n## More\n\nTwo.\n\n# Notes\n', { description: entry('One.\n\n'), unread: ['More', 'Notes'] }],
    ['# PROPERTIES\n\n## A\n\nOne.\n\n### B\n\nTwo.\n\n## C\n\nThree.', { properties: new Map([['A', entry('One.\n\n')], ['C', entry('Three.')]]), unread: ['B'] }],
    ['# DESCRIPTION\r\n\r\nText', { lineEndings: '\r\n', description: entry('Text') }],
    ['no heading\n## A\n', { unread: ['A'] }]
])('%j', (text, expected) => expect(parseHelpFile(text)).toMatchObject(expected));
