/*
 * Builds small projects in memory and checks the bytes of their styles, themes, fonts and bitmaps,
 * and the messages about what does not fit. The build helper opens a project, loads its images,
 * builds it and returns an Image together with the collected messages. Tests then walk from the
 * offsets in ROOT through lists and objects to single fields. The expected numbers are written out
 * by hand, so a change of the layout has to be made here as well.
 */
import { PNG } from 'pngjs';
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import { getOutput, openProject } from '../../../flow/common/testing/open-project.ts';
import { buildAssets } from '../build-assets.ts';
import { loadImages } from './bitmap-records.ts';

/*
 * Reads images back by the offsets that firmware has compiled in, so nothing here comes from the writers.
 */
const HEADER = 12;
/**
 * Counted from behind the header. Styles, fonts and bitmaps are lists in the root itself, a count
 * and an offset; colors is an offset to an object with the list of themes and, 8 bytes on, the
 * list of further colours.
 */
const ROOT = { styles: 12, fonts: 20, bitmaps: 28, colors: 36 };

class Image {
    private readonly view: DataView;

    constructor(readonly bytes: Uint8Array<ArrayBuffer>) {
        // The view starts from the buffer and not from the array, so bytes has to begin where its
        // buffer begins.
        this.view = new DataView(bytes.buffer, HEADER);
    }

    u8 = (at: number) => this.view.getUint8(at);
    i8 = (at: number) => this.view.getInt8(at);
    u16 = (at: number) => this.view.getUint16(at, true);
    u32 = (at: number) => this.view.getUint32(at, true);
    /**
     * An offset counts from the place where it stands itself, and has a sign.
     */
    follow = (at: number) => at + this.view.getInt32(at, true);
    /**
     * The entries are offsets too, each followed from its own slot. With a count of 0 no offset is
     * read.
     */
    list = (at: number) => Array.from({ length: this.u32(at) }, (_, index) => this.follow(this.follow(at + 4) + index * 4));
    /**
     * Here the numbers themselves stand in the list, without offsets in between.
     */
    values = (at: number, size: 2 | 4) => Array.from({ length: this.u32(at) }, (_, index) => this[size === 2 ? 'u16' : 'u32'](this.follow(at + 4) + index * size));
    slice = (at: number, length: number) => [...this.bytes.slice(HEADER + at, HEADER + at + length)];
    /**
     * The text ends before the first zero byte.
     */
    text = (at: number) => new TextDecoder().decode(this.bytes.slice(HEADER + at, this.bytes.indexOf(0, HEADER + at)));
}

type Json = Parameters<typeof openProject>[0];

/**
 * A projectType in json wins over 'firmware', as it is spread last. The images are awaited first
 * because buildAssets runs without waiting, and the messages are taken last so that those of the
 * build are among them.
 */
async function build(json: Json) {
    const project = openProject({ projectType: 'firmware', ...json });
    await loadImages(project, 'buildAssets');
    const image = new Image(buildAssets(project).GUI_ASSETS_DATA);
    return { image, messages: getOutput(project).map(({ text }) => text) };
}

const png = (width: number, height: number, data: number[]) =>
    `data:image/png;base64,${PNG.sync.write(Object.assign(new PNG({ width, height }), { data: Buffer.from(data) })).toString('base64')}`;

test('a style holds what applies after inheritance, by the numbers of colours, fonts and bitmaps', async () => {
    const { image, messages } = await build({
        general: { colorBpp: '32' },
        colors: [{ name: 'main' }, { name: 'text' }],
        themes: [{ name: 'Day', colors: ['#102030', '#ffffff'] }],
        fonts: [{ name: 'Small', glyphs: [], alwaysBuild: true }, { name: 'Large', glyphs: [] }],
        bitmaps: [{ name: 'Back', image: png(1, 1, [0, 0, 0, 255]), bpp: 32 }],
        styles: [
            { name: 'default', alwaysBuild: true, color: 'text', backgroundColor: 'main', font: 'Large', blink: true, borderSize: '1 2 3 4', padding: '5' },
            {
                name: 'own',
                alwaysBuild: true,
                useStyle: 'default',
                backgroundColor: 'transparent',
                activeColor: '#ff8000',
                activeBackgroundColor: 'darken(main, 50%)',
                alignHorizontal: 'right',
                alignVertical: 'top',
                backgroundImage: 'Back',
                borderRadius: '1 2 3 4 / 5 6 7 8',
                opacity: 128
            }
        ]
    });
    const [base, own] = image.list(ROOT.styles);
    // The fields at 2 and 4 are background and text colour, those at 6 and 8 the same pair for the
    // active state.
    const colorsOf = (style: number) => [2, 4, 6, 8, 10, 12, 18].map(at => image.u16(style + at));
    // Two project colours; the others in the order in which they are used.
    expect([image.u16(base!), colorsOf(base!)]).toEqual([2 + 16 + 64, [0, 1, 2, 3, 2, 3, 2]]);
    // Right is 1, top is 0 and blinking, inherited from default, is 64. The transparent background
    // is 65535, and the two active colours that only this style uses get the next numbers, 4 and
    // 5.
    expect([image.u16(own!), colorsOf(own!)]).toEqual([1 + 0 + 64, [65535, 1, 4, 5, 2, 3, 2]]);
    // Project colours are not in this list, so its first entry has number 2. Darkening #102030 by
    // half gives 0x081018, which is number 4.
    expect(image.values(image.follow(ROOT.colors) + 8, 4)).toEqual([0xff000000, 0xffffffff, 0xff081018, 0xffff8000]);
    // The border sizes come from default, as the style sets none of its own.
    expect(image.slice(own! + 14, 4)).toEqual([1, 2, 3, 4]);
    // Widths and heights of the corners alternate: 1 / 5 for the first corner, then 2 / 6, 3 / 7
    // and 4 / 8.
    expect(image.slice(own! + 20, 8)).toEqual([1, 5, 2, 6, 3, 7, 4, 8]);
    // Font and bitmap are counted from one: Large is the second font, Back the first bitmap. The
    // opacity and the four inherited paddings stand between them.
    expect(image.slice(own! + 28, 8)).toEqual([2, 128, 5, 5, 5, 5, 1, 0]);
    expect(messages).toEqual([]);
});

test('themes have their values in the order of the numbers of colours', async () => {
    const { image } = await build({
        general: { colorBpp: '16' },
        colors: [{ name: 'a' }, { name: 'b', id: 0 }, { name: 'c' }],
        themes: [{ name: 'Day', colors: ['#ff0000', '#00ff00', '#0000ff'] }]
    });
    const [day] = image.list(image.follow(ROOT.colors));
    // The id 0 puts b in front, so its green 0x07e0 comes before the red of a and the blue of c.
    // With 16 bits a colour has 5, 6 and 5 bits.
    expect([image.text(image.follow(day!)), image.values(day! + 4, 2)]).toEqual(['Day', [0x07e0, 0xf800, 0x001f]]);
});

/**
 * At one bit per pixel a row of three pixels takes one byte, so the two rows are a0 and c0.
 */
const glyph = (encoding: number, rest = {}) => ({ encoding, dx: 4, x: -1, y: -2, width: 3, height: 2, glyphBitmap: { width: 3, height: 2, pixelArray: 'a0c0' }, ...rest });

test('a font has its characters in the order of their codes, in runs', async () => {
    const glyphs = [glyph(176), glyph(33), { encoding: 32, dx: 3 }, glyph(176, { dx: 9 })];
    const { image } = await build({ fonts: [{ name: 'A', bpp: 1, ascent: 10, descent: 3, glyphs, alwaysBuild: true }, { name: 'B', glyphs: [], alwaysBuild: true }] });
    const [a, b] = image.list(ROOT.fonts);
    const runsOf = (font: number) => image.list(font + 12).map(run => [0, 4, 8].map(at => image.u32(run + at)));
    // Only the first run, 32 to 33, counts for the two codes; 176 lies outside it.
    expect([image.slice(a!, 4), image.u32(a! + 4), image.u32(a! + 8)]).toEqual([[10, 3, 0, 0], 32, 33]);
    expect(runsOf(a!)).toEqual([[32, 0, 2], [176, 2, 1], [176, 3, 1]]);
    const [blank, first, , last] = image.list(a! + 20);
    // The character without pixels writes one byte, yet the next begins 4 bytes on. The advance 9
    // in last place shows that the second 176 stays behind the first.
    expect([image.i8(blank!), first! - blank!, image.i8(last!)]).toEqual([-128, 4, 9]);
    // The offsets -1 and -2 read as 255 and 254 without a sign. Three zeros fill up to the pixels,
    // which begin at byte 8.
    expect(image.slice(first!, 12)).toEqual([4, 3, 2, 255, 254, 0, 0, 0, 0xa0, 0xc0, 0, 0]);
    expect([image.u32(b! + 4), image.u32(b! + 8), runsOf(b!), image.list(b! + 20)]).toEqual([0, 0, [], []]);
});

test('what a device can not hold is reported where it stands', async () => {
    const font = (glyphs: object[]) => ({ fonts: [{ name: 'A', bpp: 1, ascent: 256, glyphs, alwaysBuild: true }] });
    expect((await build(font([glyph(65, { width: 300 })]))).messages).toEqual([
        'The ascent is 256. A device holds numbers from 0 to 255 there',
        'The width is 300. A device holds numbers from 0 to 255 there'
    ]);
    // The left edge lies right on the lower limit and is not reported; only top and width go
    // beyond the range.
    const far = { name: 'Far', left: -32768, top: 40_000, width: 1e10, height: 10, components: [], connectionLines: [] };
    expect((await build({ userPages: [far] })).messages).toEqual(
        ['top is 40000', 'width is 10000000000'].map(what => `The ${what}. A device holds numbers from -32768 to 32767 there`)
    );
    // An advance of 200 is more than the 127 of a signed byte. Here the build itself rejects,
    // where the cases above leave a message.
    await expect(build(font([glyph(65, { dx: 200 })]))).rejects.toThrow('out of range');
});

test('a bitmap has the pixels of its depth, over the background of its style where it has no opacity', async () => {
    // Red and green are opaque, the third pixel is fully transparent.
    const image = png(3, 1, [255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 0, 0]);
    const { image: built, messages } = await build({
        styles: [{ name: 'default', backgroundColor: '#0000ff' }],
        bitmaps: [
            { name: 'Flat', image, bpp: 16, alwaysBuild: true },
            { name: 'Clear', image, bpp: 32, alwaysBuild: true },
            { name: 'Broken', image: 'data:image/png;base64,AAAA', bpp: 16, alwaysBuild: true }
        ]
    });
    // Gives the name, then width, height, depth and a fourth field, then the first bytes of the
    // pixels, which begin at 12.
    const read = (at: number, size: number) => [built.text(built.follow(at + 8)), ...[0, 2, 4, 6].map(field => built.u16(at + field)), built.slice(at + 12, size)];
    const [flat, clear, broken] = built.list(ROOT.bitmaps);
    // Low bytes come first, so red 0xf800 reads 0, 0xf8. The transparent pixel has become the blue
    // of the default style, 0x001f. Three pixels take 6 bytes, and the last two zeros lie behind
    // them.
    expect(read(flat!, 8)).toEqual(['Flat', 3, 1, 16, 0, [0, 0xf8, 0xe0, 0x07, 0x1f, 0, 0, 0]]);
    expect(read(clear!, 12)).toEqual(['Clear', 3, 1, 32, 0, [255, 0, 0, 255, 0, 255, 0, 255, 0, 0, 0, 0]]);
    // The replacement has a depth of 32 although 16 was asked for, as its one pixel needs an
    // opacity.
    expect(read(broken!, 4)).toEqual(['Broken', 1, 1, 32, 0, [0, 0, 0, 0]]);
    expect(messages).toEqual([`The image of the bitmap "Broken" can't be read: a transparent pixel takes its place`]);
});
