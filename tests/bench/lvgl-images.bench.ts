/*
 * Builds a generated LVGL project in the editor for each of two LVGL versions and collects the
 * figures of both. A project holds the same large picture once for each colour format in the list
 * of its version, and many small icons that differ from each other.
 */
import { PNG } from 'pngjs';
import { bitmapColorFormats8, bitmapColorFormats9 } from '../../src/lvgl/common/versions/bitmap-formats.ts';
import { measureBuilds } from './measure-builds.ts';

export const name = 'Building the images of an LVGL project';

const ROUNDS = 3;
const ICONS = 100;

export async function run() {
    const figures = [];
    for (const lvglVersion of ['8.4.0', '9.5.0'])
        figures.push(...(await measureBuilds(`LVGL ${lvglVersion}: ${ICONS} icons, and a screen of 800 x 480 in each format`, generateProject(lvglVersion), ROUNDS)));
    return figures;
}

function generateProject(lvglVersion: string): object {
    const screen = generatePicture(800, 480, 1);
    const formats = lvglVersion === '8.4.0' ? bitmapColorFormats8 : bitmapColorFormats9;
    return {
        settings: { general: { projectType: 'lvgl', projectVersion: 'v3', lvglVersion, displayWidth: 800, displayHeight: 480 }, build: { destinationFolder: 'out', files: [] } },
        userPages: [{ name: 'Main', left: 0, top: 0, width: 800, height: 480, components: [], connectionLines: [] }],
        bitmaps: [
            ...formats.map(({ id, label }) => ({ name: label, bpp: id, image: screen })),
            ...Array.from({ length: ICONS }, (_, index) => ({ name: `icon ${index}`, bpp: 32, image: generatePicture(48, 48, index) }))
        ]
    };
}

/** Smooth colours, more of them than any palette has. */
function generatePicture(width: number, height: number, seed: number): string {
    const png = new PNG({ width, height });
    for (let pixel = 0; pixel < width * height; pixel++) {
        const [x, y] = [(pixel % width) / width, Math.floor(pixel / width) / height];
        // Four bytes per pixel: red, green, blue and opacity. The left tenth is half transparent,
        // so the opacity varies too. The seed changes only blue, which stays 0 throughout for seed
        // 0.
        png.data.set([x * 255, y * 255, ((x + y) * seed * 50) % 256, x < 0.1 ? 128 : 255], pixel * 4);
    }
    return `data:image/png;base64,${PNG.sync.write(png).toString('base64')}`;
}
