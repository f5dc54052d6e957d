/*
 * Checks the LVGL 8 conversion from end to end through convertImage, as the bytes of a file and as
 * C source. Small images are drawn from rows of colours, converted by toFile or toSource with
 * shared options, and compared with the exact expected text. The cases cover the header, the pixel
 * formats, dithering, the layout of the C array, images that stay packed and the limit on size.
 */
import { expect, test } from 'vitest';
import { convertImage } from './convert-image.ts';
import { type ConversionOptions, ImageMode, OutputMode } from './image-modes.ts';

/**
 * A list may be short: missing colour channels count as 0 and a missing opacity as 255.
 */
type Color = number | readonly number[];

/** An image from rows of colours: grey shades, or red, green, blue and opacity. */
function draw(...rows: Color[][]) {
    const pixels = rows.flat().map(color => (typeof color === 'number' ? [color, color, color] : color));
    // The width is that of the first row, so all rows need the same length. A grey of 16 becomes
    // 16, 16, 16, 255.
    return { width: rows[0]!.length, height: rows.length, data: Uint8Array.from(pixels.flatMap(([r = 0, g = 0, b = 0, a = 255]) => [r, g, b, a])) };
}

/**
 * The binary format matters only for true colour in a file; the other formats and C source ignore
 * it.
 */
const options = { outName: 'red', outputFormat: OutputMode.BIN, binaryFormat: ImageMode.ICF_TRUE_COLOR_ARGB8888, dith: false } satisfies Partial<ConversionOptions>;
/**
 * Gives the file as pairs of hex digits with spaces between them. Whatever is in `more` wins over
 * the shared options.
 */
const toFile = async (image: ReturnType<typeof draw>, cf: ImageMode, more: Partial<ConversionOptions> = {}) =>
    [...((await convertImage(image, { ...options, cf, ...more })) as Uint8Array)].map(byte => byte.toString(16).padStart(2, '0')).join(' ');
/**
 * Takes a Uint8Array as well, for images that stay packed.
 */
const toSource = async (image: ReturnType<typeof draw> | Uint8Array, cf: ImageMode, more: Partial<ConversionOptions> = {}) =>
    (await convertImage(image, { ...options, cf, outputFormat: OutputMode.C, ...more })) as string;

const RED = [255, 0, 0];
const red = draw([RED]);
const faint = (...alphas: number[]) => draw(alphas.map(alpha => [0, 0, 0, alpha]));

// The first four bytes are the header, lowest byte first: code, width << 10 and height << 21 in
// one number. For one red pixel of true colour that is 4 + 0x400 + 0x200000 = 0x200404, written as
// 04 04 20 00. In the case with 1 bit of opacity, 128 gives 0 and 129 gives 1, hence 0x40 for the
// first eight pixels, and the ninth begins a byte of its own, 0x80.
test.each([
    ['32 bits', red, ImageMode.CF_TRUE_COLOR, 3, '04 04 20 00 00 00 ff ff'],
    ['8 bits', red, ImageMode.CF_TRUE_COLOR, 0, '04 04 20 00 e0'],
    ['16 bits', red, ImageMode.CF_TRUE_COLOR, 1, '04 04 20 00 00 f8'],
    ['16 bits, swapped, with opacity', red, ImageMode.CF_TRUE_COLOR_ALPHA, 2, '05 04 20 00 f8 00 ff'],
    ['white stays within its bits', draw([255]), ImageMode.CF_TRUE_COLOR, 0, '04 04 20 00 ff'],
    ['halfway goes up', draw([[16, 0, 0]]), ImageMode.CF_TRUE_COLOR, 0, '04 04 20 00 20'],
    ['colours, then opacities', draw([RED, [255, 255, 255, 7]]), ImageMode.CF_RGB565A8, 3, '14 08 20 00 00 f8 ff ff ff 07'],
    ['1 bit of opacity', faint(128, 129, 0, 0, 0, 0, 0, 0, 255), ImageMode.CF_ALPHA_1_BIT, 3, '0b 24 20 00 40 80'],
    ['2 bits of opacity', faint(255, 191), ImageMode.CF_ALPHA_2_BIT, 3, '0c 08 20 00 e0'],
    ['4 bits of opacity', faint(0x9f), ImageMode.CF_ALPHA_4_BIT, 3, '0d 04 20 00 90'],
    ['two colours', draw([RED, 0, RED], [0, 0, 0]), ImageMode.CF_INDEXED_1_BIT, 3, '07 0c 40 00 00 00 ff ff 00 00 00 ff 40 e0'],
    ['unused colours are nothing', draw([RED]), ImageMode.CF_INDEXED_2_BIT, 3, `09 04 20 00 00 00 ff ff${' 00'.repeat(12)} 00`.replace('09', '08')]
] as const)('a file: %s', async (_what, image, cf, binaryFormat, bytes) => {
    expect(await toFile(image, cf, { binaryFormat })).toBe(bytes);
});

// Three bits of red allow steps of 32. In the first row 40 becomes 32 and passes on 4, so 60
// counts as 64 and stays there. That is 4 too much, so -2 goes on to 80, and 78 becomes 64 (0x40),
// where 80 alone would have become 96 (0x60).
test.each([
    [[[40, 0, 0], [60, 0, 0], [80, 0, 0]], '20 40 40'],
    [Array(8).fill(100), '6e 6d 6e 6d 6e 6d 6e 6d']
])('neighbours make up for what rounding takes away', async (row, bytes) => {
    const dithered = await toFile(draw(row), ImageMode.CF_TRUE_COLOR, { binaryFormat: 0, dith: true });
    // Skips the header, four bytes of three characters each.
    expect(dithered.slice('00 00 00 00 '.length)).toBe(bytes);
});

test('the row below makes up for it too', async () => {
    const dark = [40, 0, 0];
    expect(await toFile(draw([dark, dark], [dark, dark]), ImageMode.CF_TRUE_COLOR, { binaryFormat: 0, dith: true })).toBe('04 08 40 00 20 20 20 20');
});

test('a constant of C has a block for each depth of a display', async () => {
    const source = await toSource(red, ImageMode.CF_TRUE_COLOR);
    // The comparison starts at the array, after the includes and the default attributes. Each line
    // of data ends in a space after its last comma, written here as an expression so that it stays
    // visible.
    expect(source.slice(source.indexOf('const LV'))).toBe(`const LV_ATTRIBUTE_MEM_ALIGN LV_ATTRIBUTE_LARGE_CONST LV_ATTRIBUTE_IMG_RED uint8_t red_map[] = {
#if LV_COLOR_DEPTH == 1 || LV_COLOR_DEPTH == 8
  /*Pixel format: Red: 3 bit, Green: 3 bit, Blue: 2 bit*/
  0xe0,${' '}
#endif
#if LV_COLOR_DEPTH == 16 && LV_COLOR_16_SWAP == 0
  /*Pixel format: Red: 5 bit, Green: 6 bit, Blue: 5 bit*/
  0x00, 0xf8,${' '}
#endif
#if LV_COLOR_DEPTH == 16 && LV_COLOR_16_SWAP != 0
  /*Pixel format: Red: 5 bit, Green: 6 bit, Blue: 5 bit BUT the 2 bytes are swapped*/
  0xf8, 0x00,${' '}
#endif
#if LV_COLOR_DEPTH == 32
  /*Pixel format: Fix 0xFF: 8 bit, Red: 8 bit, Green: 8 bit, Blue: 8 bit*/
  0x00, 0x00, 0xff, 0xff,${' '}
#endif
};

const lv_img_dsc_t red = {
  .header.cf = LV_IMG_CF_TRUE_COLOR,
  .header.always_zero = 0,
  .header.reserved = 0,
  .header.w = 1,
  .header.h = 1,
  .data_size = 1 * LV_COLOR_SIZE / 8,
  .data = red_map,
};
`);
});

/**
 * The 10 is the length of the text searched for. The first closing brace with a semicolon ends the
 * array; the one of the descriptor comes later.
 */
const bodyOf = (source: string) => source.slice(source.indexOf('_map[] = {') + 10, source.indexOf('};'));

test('palettes and planes of their own are told apart in C', async () => {
    // The leftmost pixel takes the highest bit: indexes 0 and 1 give the bits 01, which is 0x40
    // once the byte is filled up.
    expect(bodyOf(await toSource(draw([RED, 0]), ImageMode.CF_INDEXED_1_BIT))).toBe(
        '\n  0x00, 0x00, 0xff, 0xff, \t/*Color of index 0*/\n  0x00, 0x00, 0x00, 0xff, \t/*Color of index 1*/\n\n  0x40, \n'
    );
    // With a width of 1 each row has its own line, two bytes in the colours and one in the
    // opacities.
    expect(bodyOf(await toSource(draw([RED], [0]), ImageMode.CF_RGB565A8))).toBe('\n  0x00, 0xf8, \n  0x00, 0x00, \n  /*alpha channel*/\n  0xff, \n  0xff, \n  \n');
});

test('an image that stays packed', async () => {
    const size = { overrideWidth: 30, overrideHeight: 20 };
    const source = await toSource(new Uint8Array(14), ImageMode.CF_RAW, size);
    // The fourteenth byte starts a second line and loses its separator.
    expect(bodyOf(source)).toBe(`\n    ${'0x00, '.repeat(13)}\n    0x00\n`);
    // CF_RAW and CF_RAW_CHROMA are the same number, so a plain raw image gets the chroma keyed
    // name too.
    expect(source).toMatch(/LV_IMG_CF_RAW_CHROMA_KEYED,[^]*w = 30,[^]*h = 20,[^]*data_size = 14,/);
    // Thirteen bytes fill their line exactly, so the last comma stays and a line with two spaces
    // follows.
    expect(bodyOf(await toSource(new Uint8Array(13), ImageMode.CF_RAW_ALPHA, size))).toBe(`\n    ${'0x00, '.repeat(13)}\n  \n`);
});

test('what has no room in the header is refused', async () => {
    // One pixel more than the 11 bits of the header can count.
    const wide = { width: 2048, height: 1, data: new Uint8Array(2048 * 4) };
    await expect(toSource(wide, ImageMode.CF_TRUE_COLOR)).rejects.toThrow('The image has 2048 x 1 pixels, and LVGL 8 takes no more than 2047');
});
