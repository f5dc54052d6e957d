/*
 * Converts short Markdown texts to ODT markup and compares the result with the expected markup,
 * after checking that it parses as XML. The converted text loses its "text:" prefixes and the
 * draw, xlink and anchor attributes, so the expectations show little more than style names, sizes
 * and nesting. The small helpers build the expected markup in that same shortened form.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { parseXmlString } from '../../../base/common/xml.ts';
import type { ComponentInfo } from '../component-info.ts';
import { Context, markdownToODT } from './odt-text.ts';

afterEach(() => vi.restoreAllMocks());

/**
 * Pixel sizes on both sides of the page width: 330 pixels give 87 mm, while 1000 would give 265 mm
 * and are cut to 165.
 */
const sizes = new Map([
    ['small.png', { width: 330, height: 200 }],
    ['wide.png', { width: 1000, height: 500 }]
]);

/**
 * Each call makes a new Context, so list ids start again and the first list of every case ends in
 * 1.
 */
function convert(raw: string): string {
    const odt = markdownToODT(new Context({ name: 'Button (LVGL)' } as ComponentInfo, sizes), { draft: false, empty: false, raw });
    // Whatever the text is, the document must open.
    expect(parseXmlString(`<body>${odt}</body>`), odt).toBeDefined();
    // The prefixes go first: only then does "text:anchor-type" begin with a word that the second
    // pattern matches.
    return odt.replaceAll('text:', '').replaceAll(/ (draw|xlink|anchor-type)[\w:-]*="[^"]*"/g, '');
}

const p = (style: string, content: string) => `<p style-name="${style}">${content}</p>`;
const item = (style: string, content: string, after = '') => `<list-item>${p(`List_20_${style}`, content)}${after}</list-item>`;
const frame = (width: number, height: number) => `<draw:frame svg:width="${width}mm" svg:height="${height}mm"><draw:image/></draw:frame>`;

test.each([
    ['A `<b>` & **bold *it*** \\<', p('Standard', 'A <span style-name="backtick">&lt;b&gt;</span> &amp; <span style-name="strong">bold <span style-name="T1">it</span></span> &lt;')],
    ['```\na\n    b\nc\n```', p('cmd_code', 'a') + p('cmd_code', '<tab/>b') + p('cmd_code', 'c')],
    ['![](../images/small.png)', p('Standard', frame(87, 53))],
    ['![](images/wide.png)', p('Standard', frame(165, 83))],
    [
        '- a\n- b\n  - c\n  - d\n- e',
        `<list xml:id="list_Button__LVGL_1" style-name="List_20_1">${item('1_20_Start', 'a')}${item('1', 'b')}${item('2', 'c')}${item('2', 'd')}${item('1_20_End', 'e')}</list>`
    ],
    [
        '- a\n\n  ```\n  b\n  ```\n\n- c',
        `<list xml:id="list_Button__LVGL_1" style-name="List_20_1">${item('1_20_Start', 'a', p('cmd_code', 'b'))}${item('1_20_End', 'c')}</list>`
    ]
])('%j', (markdown, expected) => expect(convert(markdown)).toBe(expected));

test('what has no counterpart is left out with a warning', () => {
    const warn = vi.spyOn(console, 'warn').mockImplementation(() => {});
    // A horizontal rule has no case of its own in the converter, so it takes the default branch,
    // while the paragraph after it is still converted.
    expect(convert('---\n\ntext')).toBe(p('Standard', 'text'));
    expect(warn).toHaveBeenCalledOnce();
    expect(() => convert('![](other.png)')).toThrow('There is no picture "other.png"');
});
