/*
 * Runs as a script that compares what the program draws with the pictures LVGL drew, or, with
 * --input, hands over to the comparison of events and states and ends there. For each version it
 * plays the chosen scenes, measures the share of differing pixels and saves a picture with three
 * panels. The results of one version are printed before the next begins, while `figures` gathers
 * them across versions for the page written last. Differing pictures alone don't change the exit
 * status; differing input does.
 */
import { mkdirSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { parseArgs } from 'node:util';
import { PNG } from 'pngjs';
import { messageOf } from '../../../base/common/error-message.ts';
import { LVGL_VERSIONS, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { readBuiltInFonts } from './fonts.ts';
import { compare, FAIR, GOOD, ReferencePictures } from './reference-pictures.ts';
import { showInputDifferences } from './show-input-differences.ts';

const ZOOM = 2;
/**
 * Counted in pixels of the scene, so it is zoomed along with the panels.
 */
const GAP = 8;

const { values, positionals } = parseArgs({
    allowPositionals: true,
    options: { version: { type: 'string', multiple: true }, quiet: { type: 'boolean' }, input: { type: 'boolean' }, help: { type: 'boolean' } }
});
if (values.help) {
    console.log(`npm run lvgl -- [SCENE ...] [--version 9.5.0] [--quiet]
Draws the scenes whose names begin with SCENE, or all, and prints how many of their pixels differ visibly from what LVGL
itself drew. out/lvgl/index.html shows LVGL's picture, ours, and where they differ. --quiet prints the sums alone.
With --input it touches the scenes, presses keys and turns an encoder instead, and prints which events, states and values
aren't those of LVGL.`);
    process.exit();
}
if (values.input) {
    const agrees = showInputDifferences({ names: positionals, versions: (values.version as LvglVersion[] | undefined) ?? LVGL_VERSIONS, isQuiet: values.quiet ?? false });
    process.exit(agrees ? 0 : 1);
}

const root = process.cwd();
const folder = join(root, 'out/lvgl');
const references = ReferencePictures.find(root);
if (!references) {
    console.error('There is nothing to compare with: the pictures that LVGL drew belong into ../shared/data/lvgl-pictures.');
    process.exit(1);
}
const { width, height } = references;
const fonts = readBuiltInFonts(root);
// Cleared only once the references are found, so a run without them leaves the earlier pictures in
// place. `force` accepts that the folder doesn't exist yet.
rmSync(folder, { recursive: true, force: true });

const figures: { version: string; name: string; share: number }[] = [];
for (const version of (values.version as LvglVersion[] | undefined) ?? LVGL_VERSIONS) {
    const results: { name: string; share: number; problem?: string }[] = [];
    for (const scene of references.scenes) {
        if (positionals.length > 0 && !positionals.some(name => scene.name.startsWith(name))) continue;
        const expected = references.expected(scene, version);
        // A scene without a picture for this version is left out of the count too.
        if (!expected) continue;
        try {
            const actual = references.play(scene, version, fonts);
            const { share, isDifferent } = compare(expected, actual);
            results.push({ name: scene.name, share });
            savePicture(version, scene.name, expected, actual, isDifferent);
        } catch (error) {
            // A scene that throws counts as wholly different, so it sorts to the top and lowers
            // the printed sums.
            results.push({ name: scene.name, share: 1, problem: messageOf(error) });
        }
    }
    if (results.length === 0) continue;
    results.sort((a, b) => b.share - a.share);
    // Scenes with a problem stay off the page, which links a picture for each figure.
    figures.push(...results.filter(({ problem }) => !problem).map(({ name, share }) => ({ version, name, share })));
    // Scenes asked for by name are listed even when they agree; otherwise only those from GOOD
    // upwards are. --quiet wins over both.
    const listed = values.quiet ? [] : results.filter(({ share }) => share >= GOOD || positionals.length > 0);
    for (const { name, share, problem } of listed) console.log(`${percent(share).padStart(8)}  ${name}${problem ? `: ${problem}` : ''}`);
    // The counts overlap: shares of 0.001, 0.01 and 0.2 give 1 below GOOD and 2 below FAIR.
    const count = (limit: number) => results.filter(({ share }) => share < limit).length;
    console.log(
        `LVGL ${version}: of ${results.length} pictures ${count(GOOD)} (${percent(count(GOOD) / results.length)}) differ in less than ${percent(GOOD)} of the pixels, ${count(FAIR)} in less than ${percent(FAIR)}`
    );
}
savePage();

function percent(share: number): string {
    return `${(share * 100).toFixed(2)} %`;
}

/** Writes LVGL's picture, ours, and the differing pixels, side by side. */
function savePicture(version: string, name: string, expected: Uint8Array, actual: Uint8Array, isDifferent: (pixel: number) => boolean): void {
    // For scenes 100 wide this makes (300 + 16) * 2 = 632 pixels across, with the panels starting
    // at 0, 216 and 432.
    const png = new PNG({ width: (width * 3 + GAP * 2) * ZOOM, height: height * ZOOM });
    // Makes the gaps white and everything opaque; `paint` sets three channels and relies on the
    // fourth staying 255.
    png.data.fill(255);
    const paint = (panel: number, colorOf: (pixel: number) => ArrayLike<number>) => {
        for (let y = 0; y < height * ZOOM; y++) {
            for (let x = 0; x < width * ZOOM; x++) {
                // Each pixel of the scene fills a square of ZOOM by ZOOM: at width 100, x = 5 and
                // y = 3 show pixel 1 * 100 + 2 = 102.
                const color = colorOf(Math.floor(y / ZOOM) * width + Math.floor(x / ZOOM));
                const at = (y * png.width + x + panel * (width + GAP) * ZOOM) * 4;
                for (let i = 0; i < 3; i++) png.data[at + i] = color[i]!;
            }
        }
    };
    paint(0, pixel => expected.subarray(pixel * 4, pixel * 4 + 3));
    paint(1, pixel => actual.subarray(pixel * 4, pixel * 4 + 3));
    paint(2, pixel => (isDifferent(pixel) ? [255, 0, 0] : [238, 238, 238]));
    mkdirSync(join(folder, version), { recursive: true });
    writeFileSync(join(folder, version, `${name}.png`), PNG.sync.write(png, { deflateLevel: 1 }));
}

/** Lists the pictures, those that differ most first. */
function savePage(): void {
    // Without figures no page is written; the old one went with the folder.
    if (figures.length === 0) return;
    const rows = figures
        .sort((a, b) => b.share - a.share)
        .map(
            ({ version, name, share }) =>
                `<figure><figcaption>${percent(share)} ${name}, ${version}</figcaption><img loading="lazy" src="${version}/${name}.png"></figure>`
        );
    writeFileSync(
        join(folder, 'index.html'),
        `<!doctype html><meta charset="utf-8"><title>LVGL's pictures and ours</title><style>body{font:14px sans-serif}</style>${rows.join('\n')}`
    );
    console.log(`Pictures: ${join(folder, 'index.html')}`);
}
