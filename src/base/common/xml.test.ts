/*
 * Feeds `parseXmlString` documents that it must read, refuse or get through quickly, and inspects
 * the resulting tree from its root.
 */
import { expect, it } from 'vitest';
import { parseXmlString } from './xml.ts';

it('reads elements, attributes and texts', () => {
    const root = parseXmlString(`\uFEFF<?xml version="1.0"?>
        <!DOCTYPE list><!-- a <comment> -->
        <list title="a &lt; b &#38; 'c'" other='"x"'>
            one<item id="1"/>two<group><item id="2">text <![CDATA[<raw>&amp;]]></item></group>
            <item id="3"></item>
        </list>`)!;
    expect(root.attribute('title')).toBe("a < b & 'c'");
    expect(root.attribute('other')).toBe('"x"');
    // Only direct text counts: what stands inside `group` is left out.
    expect(root.text.split(/\s+/).join(' ').trim()).toBe('onetwo');
    expect(root.descendants('item').map(item => item.attribute('id'))).toEqual(['1', '2', '3']);
    expect(root.childrenNamed('item')).toHaveLength(2);
    expect(root.child('group', 'item')?.text).toBe('text <raw>&amp;');
    expect(root.child('nothing', 'item')).toBeUndefined();
});

// Unclosed, mismatched, unquoted or second-root input gives undefined, not an exception.
it.each(['', 'text', '<a>', '<a></b>', '<a/><b/>', '<a x=1/>', '<a>&</a', '</a>', '<a/>text'])('refuses %j', text => {
    expect(parseXmlString(text)).toBeUndefined();
});

it('reads deep and large documents in time', () => {
    const depth = 20_000;
    // The root is not its own descendant, hence one less than the depth.
    expect(parseXmlString('<a>'.repeat(depth) + '</a>'.repeat(depth))?.descendants('a')).toHaveLength(depth - 1);
    // Each `b` adds five characters, "text" and the line break after it: 200,000 × 5 = 1,000,000.
    const many = parseXmlString(`<a>${'<b c="d" e="f">text</b>\n'.repeat(200_000)}</a>`)!;
    expect([many.descendants('b').length, many.wholeText.length]).toEqual([200_000, 1_000_000]);
});
