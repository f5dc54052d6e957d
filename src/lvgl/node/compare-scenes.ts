import { mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { PNG } from 'pngjs';
import { LVGL_VERSIONS, type LvglVersion } from '../common/constants/versions.ts';
import { BuiltInFonts } from '../common/text/built-in-fonts.ts';
import { compare, ReferencePictures } from './scenes.ts';

const GOOD = 0.005;
const FAIR = 0.03;
const ZOOM = 2;
const GAP = 8;

const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: { version: { type: 'string', multiple: true }, out: { type: 'string' }, worst: { type: 'string' }, quiet: { type: 'boolean' }, help: { type: 'boolean' } }
});
if (values.help) {
    console.log(`npm run lvgl -- [SCENE ...] [--version 9.5.0] [--out FOLDER] [--worst COUNT] [--quiet]
Draws the scenes whose names begin with SCENE, or all, and prints how many of their pixels differ visibly from what LVGL
drew. With --out each gives a picture: LVGL's, ours, and where they differ.`);
    process.exit();
}

const root = process.cwd();
const references = ReferencePictures.find(root);
if (!references) {
    console.error('There are no reference pictures: they belong into ../shared/data/lvgl-pictures.');
    process.exit(1);
}
const fonts = new BuiltInFonts(readFileSync(join(root, 'out/lvgl-fonts.bin')));
const versions = (values.version as LvglVersion[] | undefined) ?? LVGL_VERSIONS;

const failures = new Map<string, number>();
for (const version of versions) {
    const results: { name: string; share: number; error?: string }[] = [];
    for (const scene of references.scenes) {
        if (positionals.length > 0 && !positionals.some(name => scene.name.startsWith(name))) continue;
        const expected = references.expected(scene, version);
        if (!expected) continue;
        try {
            const actual = references.play(scene, version, fonts);
            const { share, isDifferent } = compare(expected, actual);
            results.push({ name: scene.name, share });
            if (values.out) save(join(values.out, version), scene.name, expected, actual, isDifferent);
        } catch (error) {
            const message = error instanceof Error ? error.message : String(error);
            results.push({ name: scene.name, share: 1, error: message });
            failures.set(message, (failures.get(message) ?? 0) + 1);
        }
    }
    if (results.length === 0) continue;
    results.sort((a, b) => b.share - a.share);
    const good = results.filter(({ share }) => share < GOOD).length;
    const fair = results.filter(({ share }) => share < FAIR).length;
    const listed = results.filter(({ share }) => share >= GOOD).slice(0, Number(values.worst ?? 1000));
    if (!values.quiet) for (const { name, share, error } of listed) console.log(`${(share * 100).toFixed(2).padStart(6)} %  ${name}${error ? `: ${error}` : ''}`);
    const percent = (count: number) => `${count} of ${results.length} (${((count * 100) / results.length).toFixed(1)} %)`;
    console.log(`LVGL ${version}: under 0.5 % in ${percent(good)}, under 3 % in ${percent(fair)}`);
}
for (const [message, count] of [...failures].sort((a, b) => b[1] - a[1]).slice(0, 30)) console.log(`${count} x ${message}`);

/** Writes LVGL's picture, ours, and the differing pixels, side by side. */
function save(folder: string, name: string, expected: Uint8Array, actual: Uint8Array, isDifferent: (pixel: number) => boolean): void {
    const { width, height } = references!;
    const png = new PNG({ width: (width * 3 + GAP * 2) * ZOOM, height: height * ZOOM });
    png.data.fill(255);
    const paint = (panel: number, colorOf: (pixel: number) => ArrayLike<number>) => {
        for (let y = 0; y < height * ZOOM; y++) {
            for (let x = 0; x < width * ZOOM; x++) {
                const color = colorOf(Math.floor(y / ZOOM) * width + Math.floor(x / ZOOM));
                const at = (y * png.width + x + panel * (width + GAP) * ZOOM) * 4;
                for (let i = 0; i < 3; i++) png.data[at + i] = color[i]!;
            }
        }
    };
    paint(0, pixel => expected.subarray(pixel * 4, pixel * 4 + 3));
    paint(1, pixel => actual.subarray(pixel * 4, pixel * 4 + 3));
    paint(2, pixel => (isDifferent(pixel) ? [255, 0, 0] : [238, 238, 238]));
    mkdirSync(folder, { recursive: true });
    writeFileSync(join(folder, `${name}.png`), PNG.sync.write(png));
}
