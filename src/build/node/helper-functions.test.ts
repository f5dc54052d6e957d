/*
 * Tests the C helper `isTextShown` by running it: the cases become calls in a generated C program,
 * which is compiled, started and compared by its output. No LVGL is needed, since macros replace
 * the getters of a text area.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { expect, onTestFinished, test } from 'vitest';
import { runCompiler } from '../../lvgl/node/testing/lvgl-header.ts';
import { HELPERS } from '../common/lvgl/helper-functions.ts';

/**
 * Has just the fields that the macros read; each macro turns an LVGL getter into a plain field
 * access.
 */
const TEXT_AREA = `#include <stdbool.h>
#include <stdint.h>
#include <stdio.h>
#include <string.h>
typedef struct { const char *text, *accepted; uint32_t room; bool is_one_line; } lv_obj_t;
#define lv_textarea_get_text(area) (area)->text
#define lv_textarea_get_accepted_chars(area) (area)->accepted
#define lv_textarea_get_max_length(area) (area)->room
#define lv_textarea_get_one_line(area) (area)->is_one_line
`;

test('a text area shows a text when it has all of it that it takes', () => {
    // Room counts characters, not bytes, and 0 means no limit. For 'éàé1' with 'é1' accepted,
    // 'éé1' is left, and room 2 cuts it to 'éé'.
    const cases: [text: string, shown: string, accepted: string, room: number, isOneLine: boolean, expected: boolean][] = [
        ['abc', 'abc', '', 0, false, true],
        ['abc', 'ab', '', 0, false, false],
        ['abc', 'ab', '', 2, false, true],
        ['ab', 'abc', '', 9, false, false],
        ['éé', 'é', '', 1, false, true],
        ['12ab3', '123', '0123', 0, false, true],
        ['12ab3', '12', '0123', 0, false, false],
        ['éàé1', 'éé', 'é1', 2, false, true],
        ['n/a', '', '0123', 9, false, true],
        ['a\nb', 'ab', '', 9, true, true],
        ['a\nb', 'ab', '', 9, false, false]
    ];
    const folder = mkdtempSync(join(tmpdir(), 'text-area-'));
    onTestFinished(() => rmSync(folder, { recursive: true }));
    const calls = cases.map(([text, shown, accepted, room, isOneLine]) => {
        // Without accepted characters the field is 0, a null pointer, not an empty string.
        const area = `(lv_obj_t){${JSON.stringify(shown)}, ${accepted ? JSON.stringify(accepted) : 0}, ${room}, ${isOneLine}}`;
        return `printf("%d", isTextShown(&${area}, ${JSON.stringify(text)}));`;
    });
    writeFileSync(join(folder, 'area.c'), `${TEXT_AREA}${HELPERS.isTextShown}int main(void) { ${calls.join('\n')} }`);
    expect(runCompiler('cc', ['-Wall', '-Wextra', '-o', 'area', 'area.c'], folder).stderr).toBe('');
    // One digit for each case, in order: 10101101110.
    expect(runCompiler(join(folder, 'area'), []).stdout).toBe(cases.map(([, , , , , expected]) => Number(expected)).join(''));
});
