/*
 * Checks the conversion of pictures to LVGL images byte by byte, from PNG input through packing to
 * the written file. Small PNG files are built in memory, passed as data URLs to `from_png`, and
 * the resulting data is compared as hex text. Tests that read or write files first provide project
 * files of their own, made of mocks. Expected values are written out by hand, so a change in
 * rounding or byte order shows up here.
 */
import { PNG } from 'pngjs';
import { expect, test, vi } from 'vitest';
import { provideProjectFiles } from '../../../../project/common/store/project-files.ts';
import { unpackBlock } from '../../lz4/unpack-block.ts';
import { ColorFormat } from './color-format.ts';
import { LVGLImageHeader } from './image-header.ts';
import { LVGLImage } from './lvgl-image.ts';
import { bit_extend } from './pixel-forms.ts';
import { RLEImage } from './rle.ts';

const hex = (bytes: ArrayLike<number>) => Array.from(bytes, byte => byte.toString(16).padStart(2, '0')).join(' ');
/**
 * The height follows from the data: four bytes for a pixel, so `data` has to hold whole rows.
 */
const png = (width: number, ...data: number[]) =>
    PNG.sync.write(Object.assign(new PNG({ width, height: data.length / width / 4 }), { data: Buffer.from(data) }));
const toDataUrl = (bytes: Uint8Array) => `data:image/png;base64,${Buffer.from(bytes).toString('base64')}`;
const convert = (cf: string, width: number, ...data: number[]) => new LVGLImage().from_png(toDataUrl(png(width, ...data)), cf);

const RED = [255, 0, 0, 255];

// Red is 31 << 11 = 0xf800 in RGB565, stored low byte first as 00 f8. Premultiplied, 200 * 128 /
// 255 is cut to 100 = 0x64. White becomes 0xfe in AL88, because its luminance ends just below 255
// and is rounded down. In A1 the opacities 127 and 128 become the bits 0 and 1, which is 0x40. I1
// puts two colours of four bytes first, then the indexes 0, 1, 0 from the highest bit down.
test.each([
    ['RGB565', [...RED], '00 f8'],
    ['RGB565_SWAPPED', [...RED], 'f8 00'],
    ['RGB888', [255, 128, 1, 255], '00 7f fe'],
    ['XRGB8888', [9, 9, 9, 0], '00 00 00 ff'],
    ['ARGB8888', [10, 20, 30, 40], '1e 14 0a 28'],
    ['ARGB8888_PREMULTIPLIED', [200, 100, 50, 128], '19 32 64 80'],
    ['RGB565A8', [255, 0, 0, 128], '00 f8 80'],
    ['ARGB8565', [255, 0, 0, 128], '00 f8 80'],
    ['AL88', [255, 255, 255, 255], 'fe ff'],
    ['L8', [0, 0, 0, 255], '00'],
    ['A4', [0, 0, 0, 128], '80'],
    ['A1', [0, 0, 0, 127, 0, 0, 0, 128], '40'],
    ['I1', [...RED, 0, 0, 0, 255, ...RED], '00 00 ff ff 00 00 00 ff 40'],
    ['I2', [...RED], '00 00 ff ff ff ff ff 00 ff ff ff 00 ff ff ff 00 00']
])('a pixel in %s', async (format, data, bytes) => {
    const image = await convert(format, data.length / 4, ...data);
    expect(hex(image.data)).toBe(bytes);
});

/** Three pixels with the colours 2, 1 and 2 of the list (1, 2, 3), (4, 5, 6) half transparent, (7, 8, 9). */
const PALETTED = 'iVBORw0KGgoAAAANSUhEUgAAAAMAAAABCAMAAAAsPuSGAAAACVBMVEUBAgMEBQYHCAklhVbwAAAAAnRSTlP/gAgPs2oAAAAMSURBVHicY2BiZAIAAA4ABp5GqkUAAAAASUVORK5CYII=';

test('a file with a list of colours keeps it, unless another length is asked for', async () => {
    const read = async (format?: string) => hex((await new LVGLImage().from_png(`data:image/png;base64,${PALETTED}`, format)).data);
    const unused = 'ff ff ff 00 ';
    // Without a format the list keeps its order and is filled up to 256 colours: 3 + 253 unused
    // ones, then a byte for each pixel.
    expect(await read()).toBe(`03 02 01 ff 06 05 04 80 09 08 07 ff ${unused.repeat(253)}02 01 02`);
    // I2 has room for four colours, here in the order in which the pixels use them. The indexes 0,
    // 1, 0 at two bits each make 0x10.
    expect(await read('I2')).toBe(`09 08 07 ff 06 05 04 80 ${unused.repeat(2)}10`);
});

test('what can not be made of a picture', async () => {
    // Colour type 2 is RGB without opacity.
    const opaque = toDataUrl(PNG.sync.write(new PNG({ width: 1, height: 1 }), { colorType: 2 }));
    await expect(new LVGLImage().from_png(opaque, 'A8')).rejects.toThrow('Image has no alpha channel');
    await expect(new LVGLImage().from_png(opaque, 'RGB')).rejects.toThrow('Unknown color format: RGB');
    expect(() => new LVGLImage().set_data(ColorFormat.L8, 70000, 1, new Uint8Array())).toThrow('w,h overflow: 70000x1');
    // 16 colours take 64 bytes, and two rows of three half bytes take 2 bytes each, which makes
    // 68.
    expect(() => new LVGLImage(ColorFormat.I4, 3, 2, new Uint8Array(67))).toThrow('data length error got:67, expect:68');
    // The width fits into 16 bits, but 20000 * 4 bytes for a row don't.
    expect(() => new LVGLImage(ColorFormat.ARGB8888, 20000, 1, new Uint8Array(80000))).toThrow('A row of the image takes 80000 bytes');
});

test('files: pictures that stay packed, names that tell the format, stray bytes', async () => {
    const file = png(1, ...RED);
    const raw = await new LVGLImage().from_png(toDataUrl(file), 'RAW');
    // A raw picture from a data URL isn't unpacked: its size and stride stay 0, and the whole PNG
    // file follows the header.
    expect(hex(await raw.to_bin_as_buffer())).toBe(`19 01${' 00'.repeat(10)} ${hex(file)}`);

    const write = vi.fn(async () => {});
    // The bytes before the PNG signature have to be skipped, or the picture couldn't be read.
    provideProjectFiles({ read: async () => Buffer.concat([Buffer.from('stray'), file]), fetch: vi.fn(), write, exists: vi.fn() });
    const named = await new LVGLImage().from_png('/pictures/logo.RGB565.png');
    await named.to_bin('logo.bin');
    // Format 0x12, no flags, width 1, height 1 and stride 2, then the red pixel that the name of
    // the file asked for.
    expect(write).toHaveBeenCalledWith('logo.bin', Uint8Array.of(0x19, 0x12, 0, 0, 1, 0, 1, 0, 2, 0, 0, 0, 0, 0xf8));
    await expect(named.to_c_array('logo.txt')).rejects.toThrow("filename not ended with '.c'");
});

test('the source of an image in C', async () => {
    const image = new LVGLImage(ColorFormat.I1, 2, 1, Uint8Array.of(0, 0, 0, 255, 255, 255, 255, 255, 0x40));
    const source = await image.to_c_array_as_string('icons/img-x.a.c');
    // What comes before the constant is left out of the comparison. The folder and everything from
    // the first dot on are missing in the name, and the palette stands apart from the pixels.
    expect(source.slice(source.indexOf('static const'))).toBe(`static const
LV_ATTRIBUTE_MEM_ALIGN LV_ATTRIBUTE_LARGE_CONST LV_ATTRIBUTE_IMG_X
uint8_t img_x_map[] = {

    0x00,0x00,0x00,0xff,0xff,0xff,0xff,0xff,

    0x40,

};

const lv_image_dsc_t img_x = {
  .header = {
    .magic = LV_IMAGE_HEADER_MAGIC,
    .cf = LV_COLOR_FORMAT_I1,
    .flags = 0,
    .w = 2,
    .h = 1,
    .stride = 1,
    .reserved_2 = 0,
  },
  .data_size = sizeof(img_x_map),
  .data = img_x_map,
  .reserved = NULL,
};
`);
    image.premultiply();
    // A name that is given wins over that of the file.
    expect(await image.to_c_array_as_string('x.c', 'y', 'RLE')).toContain('.flags = 0 | LV_IMAGE_FLAGS_COMPRESSED | LV_IMAGE_FLAGS_PREMULTIPLIED,');
});

test('rows get another length', () => {
    const image = new LVGLImage(ColorFormat.RGB565A8, 3, 2, Uint8Array.from({ length: 18 }, (_, index) => index));
    // Rows of 6 bytes grow to 8, and the rows of opacity behind them from 3 to 4, since their
    // stride is half that of the colours.
    image.adjust_stride(0, 4);
    expect(hex(image.data)).toBe('00 01 02 03 04 05 00 00 06 07 08 09 0a 0b 00 00 0c 0d 0e 00 0f 10 11 00');
    expect(new LVGLImageHeader(ColorFormat.I1, 9, 1).stride).toBe(2);
});

test('colours are multiplied by their opacity once, where that is possible', () => {
    const image = new LVGLImage(ColorFormat.ARGB8888, 1, 1, Uint8Array.of(255, 100, 0, 128));
    image.premultiply();
    // 255 * 128 >> 8 is 127 and 100 * 128 >> 8 is 50; the opacity itself stays.
    expect([...image.data]).toEqual([127, 50, 0, 128]);
    expect(() => image.premultiply()).toThrow('Image already pre-multiplied');
    expect(() => new LVGLImage(ColorFormat.RGB565, 1, 1, new Uint8Array(2)).premultiply()).toThrow('Image has no alpha channel: 18');
    expect(() => new LVGLImage(ColorFormat.XRGB8888, 1, 1, new Uint8Array(4)).premultiply()).toThrow('premultiply not implemented for 17');
});

const times = (count: number, value: number) => Array<number>(count).fill(value);
const different = (count: number) => Array.from({ length: count }, (_, index) => index + 1);

// A control byte below 0x80 repeats the next byte, and from 0x80 on it counts bytes kept as they
// are. The first 5 of twenty still goes with the literals, so 19 are left for the run. 300 is
// split into 127 + 127 + 46. Fifteen equal bytes stay below the threshold of 16 and are kept. In
// the last row the literal is full after 120 + 7 bytes, and three zeros start a new one.
test.each([
    [[1, 2, 3, ...times(20, 5), 7], [0x84, 1, 2, 3, 5, 19, 5, 0x81, 7]],
    [times(300, 9), [127, 9, 127, 9, 46, 9]],
    [[...times(16, 9), 1, 2], [16, 9, 0x82, 1, 2]],
    [[...times(15, 9), 1, 2], [0x80 | 17, ...times(15, 9), 1, 2]],
    [[...different(120), ...times(10, 0)], [0xff, ...different(120), ...times(7, 0), 0x83, 0, 0, 0]]
])('runs of the same bytes: %#', (data, packed) => {
    expect([...RLEImage.rle_compress(Uint8Array.from(data), 1)]).toEqual(packed);
});

test('packed data stands behind its method and its sizes', async () => {
    const data = Uint8Array.from({ length: 600 }, (_, index) => index >> 5);
    const file = await new LVGLImage(ColorFormat.RGB888, 20, 10, data).to_bin_as_buffer('LZ4');
    // `slice` copies, so the three words start at offset 0 of a buffer of their own; a view on the
    // file's buffer would show other bytes.
    const [method, packed, size] = new Uint32Array(file.slice(12, 24).buffer);
    expect([file[2], method, packed, size]).toEqual([8, 2, file.length - 24, 600]);
    expect(unpackBlock(file.subarray(24), 600)).toEqual(data);
    await expect(new LVGLImage().to_bin_as_buffer('none' as 'NONE')).rejects.toThrow('Invalid compress method: none');
});

test('a PNG file gives back what the format has kept', async () => {
    const write = vi.fn(async (_path: string, _data: string | Uint8Array) => {});
    provideProjectFiles({ read: vi.fn(), fetch: vi.fn(), write, exists: vi.fn() });
    const colors = [255, 255, 0, 255, 0, 8, 132, 128, 255, 255, 255, 0];
    // A4 keeps opacity 128 as 8, which is widened to 0x88 = 136, and loses the colours.
    const expected = {
        ARGB8888: colors,
        I4: [...colors.slice(0, 8), 0, 0, 0, 0],
        A4: [0, 0, 0, 255, 0, 0, 0, 136, 0, 0, 0, 0],
        // 2 of 63 and 16 of 31, widened.
        RGB565A8: [255, 255, 0, 255, 0, 10, 144, 128, 255, 255, 255, 0],
        // Half and nothing of the colours are left over black.
        RGB565: [255, 255, 0, 255, 0, 5, 72, 255, 0, 0, 0, 255]
    };
    for (const [format, pixels] of Object.entries(expected)) {
        await (await convert(format, 3, ...colors)).to_png('a.png');
        // The format is part of both lists so that a failure tells which one it was.
        expect([format, ...PNG.sync.read(Buffer.from(write.mock.lastCall![1] as Uint8Array)).data]).toEqual([format, ...pixels]);
    }
    expect([bit_extend(0x10, 5), bit_extend(1, 5), bit_extend(0x20, 6), bit_extend(2, 2)]).toEqual([0x90, 9, 0xa0, 170]);
});
