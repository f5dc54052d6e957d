import { highlightTree, tagHighlighter, tags } from '@lezer/highlight';
import { expect, test } from 'vitest';
import { scpiLanguage } from './scpi-mode.ts';

const names = tagHighlighter([
    { tag: tags.keyword, class: 'keyword' },
    { tag: tags.string, class: 'string' },
    { tag: tags.number, class: 'number' },
    { tag: tags.atom, class: 'atom' },
    { tag: tags.meta, class: 'meta' }
]);

test.each([
    ['*IDN?', 'keyword:*IDN'],
    ['SOUR1:VOLT:LEV 10 mV', 'keyword:SOUR1 keyword:VOLT keyword:LEV number:10 mV'],
    ['OUTP ON, (@1,2);MEAS:CURR? CH1', 'keyword:OUTP atom:ON atom:(@1,2) keyword:MEAS keyword:CURR atom:CH1'],
    ['DISP:TEXT "say ""hi"" now"', 'keyword:DISP keyword:TEXT string:"say ""hi"" now"'],
    ['x = VOLT {level + 1}', 'keyword:x keyword:VOLT meta:{level + 1}'],
    ['FORM #HFF,-1.5e3', 'keyword:FORM atom:#HFF number:-1.5e3']
])('%s', (text, expected) => {
    const found: string[] = [];
    highlightTree(scpiLanguage.parser.parse(text), names, (from, to, name) => found.push(`${name}:${text.slice(from, to)}`));
    expect(found.join(' ')).toBe(expected);
});
