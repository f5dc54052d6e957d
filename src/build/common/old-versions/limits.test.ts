/*
 * Builds small projects for version 1 or 2 and checks the one error that each gives, with the path
 * of the object it belongs to. A row of the table names the version, the expected line and the
 * parts of the project that provoke it. `build` opens a project from these parts, runs the build
 * to its end and gathers errors from two sources: the output of the project, and a BuildException
 * that cuts the build short. The imports without names are there for what they do on loading, so
 * they must stay although nothing here refers to them.
 */
import { expect, test } from 'vitest';
import '../../../actions/common/register-actions.ts';
import { getOutput, openProject } from '../../../flow/common/testing/open-project.ts';
import '../../../assets/common/register-assets.ts';
import '../../../pages/common/register-pages.ts';
import { MessageType } from '../../../project/common/model/message.ts';
import { getObjectPathAsString } from '../../../project/common/model/object-path.ts';
import { atOnce } from '../../../project/common/work-in-slices.ts';
import '../../../widgets/common/register-widgets.ts';
import { BuildException } from '../build-exception.ts';
import { buildOldVersion } from './build-old-version.ts';

type Parts = Record<string, unknown>;

/**
 * Fonts and bitmaps are checked while their sections are built, so those must be named here.
 * Version 1 lays out styles and document whatever is named, so their errors come without an entry.
 */
const SECTIONS = new Set(['GUI_FONTS_DEF', 'GUI_BITMAPS_DEF']);

/** What is wrong, and where. */
function build(version: 'v1' | 'v2', { widgets = [], styles = [], ...parts }: Parts & { widgets?: Parts[]; styles?: Parts[] }): string[] {
    // The values of the case come last and win over these defaults, so `{ width: 65536 }` is still
    // a rectangle at 0, 0 with a height of 1.
    const components = widgets.map(widget => ({ type: 'RectangleWidget', left: 0, top: 0, width: 1, height: 1, ...widget }));
    // The style 'default' comes first, so the styles of a case begin at the path `styles/1`.
    const project = openProject({
        ...{ projectType: 'firmware', general: { projectVersion: version } },
        styles: [{ name: 'default' }, ...styles],
        userPages: [{ name: 'Main', left: 0, top: 0, width: 9, height: 9, components, connectionLines: [] }],
        ...parts
    });
    const describe = (text: string, object: object | undefined) => `${object ? getObjectPathAsString(object as never) : ''}: ${text}`;
    try {
        atOnce(buildOldVersion(project, 'buildFiles', undefined, SECTIONS));
    } catch (error) {
        // An exception ends the build, so its message is the whole answer, and errors reported
        // before it don't show up. Any other exception makes the test fail.
        if (error instanceof BuildException) return [describe(error.message, error.object)];
        throw error;
    }
    const messages = getOutput(project);
    // Warnings, such as that for three bytes 0x21 in a row, are passed over.
    return messages.flatMap(({ type, text, object }) => (type === MessageType.ERROR ? describe(text, object) : []));
}

/**
 * Names count from 1: `many(256)` goes from n1 to n256.
 */
const many = (count: number, item = {}) => Array.from({ length: count }, (_, index) => ({ name: `n${index + 1}`, ...item }));
const GLYPH = { dx: 1, x: 0, y: 0, width: 1, height: 1, glyphBitmap: { width: 1, height: 1, pixelArray: 'ff' } };
/**
 * Codes count up from 65. What the case gives comes last, so `{ encoding: 8364 }` replaces the 65.
 */
const font = (glyph: object, count = 1) => ({
    fonts: [{ name: 'a', alwaysBuild: true, bpp: 4, ascent: 1, descent: -1, glyphs: Array.from({ length: count }, (_, index) => ({ encoding: 65 + index, ...GLYPH, ...glyph })) }]
});
const text = (text: string) => ({ widgets: [{ type: 'TextWidget', text }] });

// Some cases put the last value that fits beside the first that doesn't: a width of 65535 raises
// nothing, 65536 does. The 130592 bytes of the large font are 4 for the header, 4 × 2 for the
// places and 4 × 32645 for the characters, which have 5 bytes of measures and 255 rows of 128
// bytes. They begin at 12, 32657, 65302 and 97947, and the last of these doesn't fit into 16 bits.
test.each<['v1' | 'v2', string, Parts]>([
    ['v1', 'userPages/0/components/1: The number of what "Data" names is 256. Devices of version 1 hold numbers from 0 to 255 there', { globalVariables: many(256, { type: 'integer' }), widgets: [{ data: 'n255' }, { data: 'n256' }] }],
    ['v2', 'userPages/0/components/0/data: "Data": "gone" not found.', { widgets: [{ data: 'gone' }] }],
    ['v1', 'userPages/0/components/1: The width is 65536. Devices of version 1 hold numbers from 0 to 65535 there', { widgets: [{ width: 65535 }, { width: 65536 }] }],
    ['v2', 'userPages/0/components/1: The left position is -32769. Devices of version 2 hold numbers from -32768 to 32767 there', { widgets: [{ left: -32768 }, { left: -32769 }] }],
    ['v1', 'userPages/0: The number of widgets is 256. Devices of version 1 hold numbers from 0 to 255 there', { widgets: many(256) }],
    ['v1', 'userPages/0/components/0: Devices of version 1 have no widget "Grid": it is left out', { widgets: [{ type: 'GridWidget' }] }],
    ['v2', 'userPages/0/components/0: Devices of version 2 have no widget "Gauge": it is left out', { widgets: [{ type: 'GaugeWidget' }] }],
    ['v2', 'userPages/0/components/0: The widget is left out: nothing is known of the type "OldWidget"', { widgets: [{ type: 'OldWidget' }] }],
    ['v1', 'userPages/0/components/0: List item widget is missing', { widgets: [{ type: 'ListWidget' }] }],
    ['v2', 'userPages/0/components/0: The text "5 €" has the character U+20AC. Devices of version 2 know those from U+0001 to U+00FF', text('5 €')],
    ['v1', 'userPages/0/components/0: There is no room left for this: all of its kind need 66061 bytes, and devices of version 1 hold 65535', text('a'.repeat(66000))],
    ['v1', 'userPages/0/components/0/style: Devices of version 1 know only the styles of the project: what this widget sets itself is lost', { widgets: [{ style: { useStyle: 'default', color: 'red' } }] }],
    ['v2', 'styles/1: Devices of version 2 can\'t show the color "transparent": it is black there', { styles: [{ name: 'a', alwaysBuild: true, color: 'transparent' }] }],
    ['v2', 'styles/2: The style "b" can\'t have the id 1: the style "a" has it', { styles: [{ name: 'a', id: 1 }, { name: 'b', id: 1 }] }],
    ['v1', 'fonts/0/glyphs/0: The width is 300. Devices of version 1 hold numbers from 0 to 255 there', font({ width: 300 })],
    ['v1', 'fonts/0/glyphs/0: The character 8364 of the font "a" is left out, as are all but those from 0 to 255: devices of version 1 know no others', font({ encoding: 8364 })],
    ['v2', 'fonts/0: The font "a" needs 130592 bytes. With 4 bits per pixel devices of version 2 hold 65536', font({ width: 255, height: 255 }, 4)],
    ['v1', 'fonts/0: The measures of the font "a" have three bytes 0x21 in a row, which boards can\'t load. With other characters or another size it works', font({ dx: 33, width: 33, height: 33 })],
    ['v1', 'bitmaps/0: The bitmap has 32 bits per pixel. Devices of version 1 show those with 16', { bitmaps: [{ name: 'a', bpp: 32 }] }]
])('version %s: %s', (version, message, parts) => {
    // The list must match as a whole, so a second error fails the case too.
    expect(build(version, parts)).toEqual([message]);
});
