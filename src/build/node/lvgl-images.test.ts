/*
 * Checks the C source and the binary file made of a bitmap against each other and against what
 * LVGL draws. A small picture is opened as a project bitmap in each color format of a version, and
 * getLvglBitmapSourceFile turns it into C text or, with true as its third argument, into bytes.
 * The first test compiles the text, runs the program and compares the printed bytes with the file.
 * The second lays the file out in the memory of an LVGL module, reads the frame back and compares
 * it with colours blended by hand.
 */
import { spawnSync } from 'node:child_process';
import { readFileSync } from 'node:fs';
import { rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { PNG } from 'pngjs';
import { expect, test } from 'vitest';
import { makeProgramFolder } from '../../base/node/testing/program-folder.ts';
import type { LvglVersion } from '../../project/common/project/settings/lvgl-version.ts';
import { createModule } from '../../lvgl/common/module/lvgl-module.ts';
import { BuiltInFonts } from '../../lvgl/common/text/built-in-fonts.ts';
import { bitmapColorFormats8, bitmapColorFormats9 } from '../../lvgl/common/versions/bitmap-formats.ts';
import { openPage } from '../../pages/common/testing/open-page.ts';
import { getLvglBitmapSourceFile } from '../common/lvgl-images/bitmap-source-file.ts';
import { getHeaderOptions, runCompiler } from '../../lvgl/node/testing/lvgl-header.ts';

/** Nine pixels in a row, so that packed rows have a rest: red, half transparent green, nothing, and shades of blue. */
const PIXELS = [[255, 0, 0, 255], [0, 255, 0, 128], [0, 0, 0, 0], ...Array.from({ length: 15 }, (_, index) => [0, 90, index * 17, 255])];
const WIDTH = 9;
const HEIGHT = 2;
/**
 * Each pixel is four bytes, so the 3 + 15 = 18 pixels give 9 × 2 × 4 = 72 bytes. PIXELS, WIDTH and
 * HEIGHT have to change together.
 */
const PICTURE = PNG.sync.write(Object.assign(new PNG({ width: WIDTH, height: HEIGHT }), { data: Buffer.from(PIXELS.flat()) })).toString('base64');

/** The picture in each color format of the version. */
function openBitmaps(lvglVersion: LvglVersion, lvglBinaryOutputFormat = 3) {
    const formats = lvglVersion === '8.4.0' ? bitmapColorFormats8 : bitmapColorFormats9;
    const bitmaps = formats.map(({ id, label }) => ({ name: label, image: `data:image/png;base64,${PICTURE}`, bpp: id, lvglBinaryOutputFormat }));
    const settings = { general: { projectType: 'lvgl', projectVersion: 'v3', lvglVersion }, build: {} };
    return openPage({}, { settings, bitmaps } as Parameters<typeof openPage>[1]).project.bitmaps!;
}

/** Settings of LVGL for a display of 16 bits. */
const SETTINGS = { LV_COLOR_DEPTH: 16, LV_COLOR_SIZE: 16, LV_IMG_PX_SIZE_ALPHA_BYTE: 3 };

const headerSizeOf = (version: LvglVersion) => (version === '8.4.0' ? 4 : 12);

test.each(['8.4.0', '9.5.0'] as const)('a constant of C holds the same as a file, in each format of LVGL %s', async version => {
    const folder = makeProgramFolder('images');
    try {
        const sources: string[] = [];
        const files: string[] = [];
        for (const bitmap of openBitmaps(version, 1)) {
            // The name is made before the push, so the first source is image_0. The printing loops
            // below count the same way.
            sources.push((await getLvglBitmapSourceFile(bitmap, `image_${sources.length}`)) as string);
            // In C the header is a field beside data, so it is cut off here to leave the pixels
            // alone.
            const file = (await getLvglBitmapSourceFile(bitmap, '', true)) as Uint8Array;
            files.push(Buffer.from(file.subarray(headerSizeOf(version))).toString('hex'));
        }
        // Each image prints one line of hex digits, in the order of the formats, which is also the
        // order of the files.
        const show = sources.map((_, index) => `for (unsigned at = 0; at < image_${index}.data_size; at++) printf("%02x", image_${index}.data[at]);\nputs("");`);
        // These stand after lvgl.h and before the images, so that they replace its values. Without
        // #undef a second definition would bring a warning, and the test demands an empty stderr.
        const settings = Object.entries(SETTINGS).map(([name, value]) => `#undef ${name}\n#define ${name} ${value}`);
        const program = ['#include <stdio.h>', '#include "lvgl.h"', ...settings, ...sources, 'int main(void) {', ...show, 'return 0; }'].join('\n');
        await writeFile(join(folder, 'show.c'), program);
        const { stderr } = runCompiler('cc', ['-std=gnu11', '-Wall', ...getHeaderOptions(version), '-DLV_LVGL_H_INCLUDE_SIMPLE', '-o', 'show', 'show.c'], folder);
        expect(stderr).toBe('');
        expect(spawnSync(join(folder, 'show'), { encoding: 'utf8' }).stdout.trim().split('\n')).toEqual(files);
    } finally {
        await rm(folder, { recursive: true });
    }
});

/** What LVGL draws of an image on white. */
function drawFile(version: LvglVersion, file: Uint8Array): number[][] {
    // The path is relative to the working directory, and reading throws if the file isn't there.
    const fonts = new BuiltInFonts(readFileSync('out/pages/lvgl-fonts.bin'));
    const lvgl = createModule(version, { fonts, now: () => 0 });
    // The display is as large as the picture, so a pixel has the same index in the frame as in
    // PIXELS.
    lvgl._init!(0, 0, 0, 0, WIDTH, HEIGHT, 0, 0, 0);
    const screen = lvgl._lvglCreateScreen!(0, 0, 0, 0, WIDTH, HEIGHT);
    const white = lvgl._malloc!(4);
    lvgl.HEAPU32[white >> 2] = 0xffffffff;
    lvgl._lv_obj_set_style_bg_color!(screen, white, 0);
    const headerSize = headerSizeOf(version);
    // One block holds the header, four bytes of length, four bytes of address and then the pixels.
    // For 8.4.0 the pixels thus start at 4 + 8 = 12, for 9.5.0 at 12 + 8 = 20.
    const descriptor = lvgl._malloc!(file.length + 8);
    const data = descriptor + headerSize + 8;
    lvgl.HEAPU8.set(file.subarray(0, headerSize), descriptor);
    // HEAPU32 counts in words of four bytes, hence the shift of the address by two.
    lvgl.HEAPU32.set([file.length - headerSize, data], (descriptor + headerSize) >> 2);
    lvgl.HEAPU8.set(file.subarray(headerSize), data);
    const image = version === '8.4.0' ? lvgl._lv_img_create!(screen) : lvgl._lv_image_create!(screen);
    (version === '8.4.0' ? lvgl._lv_img_set_src! : lvgl._lv_image_set_src!)(image, descriptor);
    lvgl._lvglScreenLoad!(-1, screen);
    const frame = lvgl._getSyncedBuffer!();
    // A pixel of the frame takes four bytes, of which the fourth is left out of the comparison.
    return PIXELS.map((_, pixel) => [...lvgl.HEAPU8.subarray(frame + pixel * 4, frame + pixel * 4 + 3)]);
}

/** Behind what is transparent is the screen, the background of the image, or nothing when colours stay as they are. */
test.each([
    ['8.4.0', 'TRUE COLOR ALPHA', 255],
    ['8.4.0', 'TRUE COLOR', undefined],
    ['9.5.0', 'ARGB8888', 255],
    ['9.5.0', 'XRGB8888', 0],
    ['9.5.0', 'RGB888', 0]
] as const)('LVGL %s draws the picture of a file in %s', async (version, format, background) => {
    const bitmap = openBitmaps(version).find(({ name }) => name === format)!;
    const drawn = drawFile(version, (await getLvglBitmapSourceFile(bitmap, '', true)) as Uint8Array);
    // Half transparent green on white gives (0 × 128 + 255 × 127) / 255 = 127 for red and blue and
    // 255 for green; on 0 it gives 0, 128, 0.
    const expected = PIXELS.map(([r = 0, g = 0, b = 0, a = 0]) => [r, g, b].map(value => (background === undefined ? value : (value * a + background * (255 - a)) / 255)));
    const differences = drawn.flatMap((color, pixel) => color.map((value, channel) => Math.abs(value - expected[pixel]![channel]!)));
    // A channel may be off by one, which leaves room for rounding in the drawing.
    expect(Math.max(...differences)).toBeLessThanOrEqual(1);
});
