/*
 * Checks when `parseCommandLine` answers a usage text: for an unknown option and for --help, but
 * not for a known option or a file name.
 */
import { expect, test } from 'vitest';
import { parseCommandLine } from './command-line.ts';

test.each([
    ['--serv', { isAsked: false, text: expect.stringContaining('There is no option "--serv".') }],
    ['--help', { isAsked: true, text: expect.stringContaining('--serve') }],
    ['--serve', undefined],
    ['my project.qel-project', undefined]
])('"%s": what nobody knows is told, with what there is', (word, usage) => {
    expect(parseCommandLine([word]).usage).toEqual(usage);
});
