/*
 * Times builds of a generated firmware project with `measureBuilds`. `run` makes the project as a
 * plain object: pages with widgets and a chain of log actions, fonts with computed glyphs, bitmaps
 * as PNG data URLs, and the templates of the output files. The content is computed from indexes
 * without randomness, so that each run builds the same input and results stay comparable.
 */
import { PNG } from 'pngjs';
import { describeFlow } from '../../src/actions/common/testing/describe-flow.ts';
import { measureBuilds } from './measure-builds.ts';

export const name = 'Building the files of a project';

const ROUNDS = 5;
const PAGES = 100;
const WIDGETS = 30;
const FONTS = 20;
const BITMAPS = 100;

export const run = () =>
    measureBuilds(`${PAGES} pages, ${FONTS} fonts and ${BITMAPS} bitmaps, from the click to the message`, generateProject(), ROUNDS, 3000);

/** What firmware takes in: every section, and the image in both forms. */
const TEMPLATES = {
    'document.h': ['GUI_PAGES_ENUM', 'GUI_STYLES_ENUM', 'GUI_FONTS_ENUM', 'GUI_BITMAPS_ENUM', 'GUI_THEMES_ENUM', 'GUI_COLORS_ENUM', 'FLOW_DEFS', 'GUI_ASSETS_DECL'],
    'document.cpp': ['DATA_ARRAY_DEF', 'ACTIONS_ARRAY_DEF'],
    'document.c': ['GUI_ASSETS_DEF'],
    'compressed.c': ['GUI_ASSETS_DEF_COMPRESSED']
};

function generateProject(): object {
    // The escaped `$` stays in the text, so the first template begins with `//${brivon
    // GUI_PAGES_ENUM}`.
    const files = Object.entries(TEMPLATES).map(([fileName, names]) => ({ fileName, template: names.map(name => `//\${brivon ${name}}\n`).join('\n') }));
    const many = <T>(count: number, make: (index: number) => T) => Array.from({ length: count }, (_, index) => make(index));
    return {
        settings: { general: { projectType: 'firmware', projectVersion: 'v3', flowSupport: true, displayWidth: 800, displayHeight: 480 }, build: { destinationFolder: 'out', files } },
        variables: { globalVariables: many(100, index => ({ name: `variable_${index}`, type: 'integer', defaultValue: '0' })), structures: [], enums: [] },
        userPages: many(PAGES, page => ({ name: `Page ${page}`, left: 0, top: 0, width: 800, height: 480, ...generateFlow(page) })),
        styles: [{ name: 'default', font: 'font_0', color: '#ffffff', backgroundColor: '#102030' }],
        fonts: many(FONTS, index => ({ name: `font_${index}`, bpp: 8, ascent: 18, descent: 5, alwaysBuild: true, glyphs: many(95, glyph => generateGlyph(index, glyph)) })),
        bitmaps: many(BITMAPS, index => ({ name: `bitmap_${index}`, bpp: 16, alwaysBuild: true, image: generatePicture(index) }))
    };
}

function generateFlow(page: number) {
    const widgets = Object.fromEntries(
        Array.from({ length: WIDGETS }, (_, index) => {
            // Starting at 16 keeps the hex number at two digits, so the color has six: widget 0
            // gets #000010 and widget 29 gets #00002d.
            const style = { useStyle: 'default', color: `#0000${(index + 16).toString(16)}` };
            return [`widget-${page}-${index}`, { type: 'TextWidget', width: 100, height: 20, data: `"U = " + variable_${index + page / 2 | 0}`, style }];
        })
    );
    const steps = Array.from({ length: 18 }, (_, index) => [`log-${page}-${index}`, { type: 'Log', value: `"I = " + variable_${index}` }] as const);
    // `slice(1)` shifts the index by one, so `steps[index]` is the step before `name`. The 18
    // steps give 17 lines, the first being `log-0-0 -> log-0-1` on page 0.
    const lines = steps.slice(1).map(([name], index) => `${steps[index]![0]} -> ${name}`);
    return describeFlow({ ...widgets, [`start-${page}`]: 'Start', ...Object.fromEntries(steps) }, lines);
}

function generateGlyph(font: number, index: number) {
    // Mixes blank pixels with varied ones. In glyph 0 of font 0, pixel 1 gives 3, below 6, and
    // stays 0; pixel 2 gives 6 and becomes 74.
    const pixelArray = Array.from({ length: 14 * 20 }, (_, pixel) => (pixel * (index + 3) + font * 7) % 11 < 6 ? 0 : (pixel * 37 * (font + 1)) % 256);
    return { encoding: 32 + index, x: 0, y: 0, width: 14, height: 20, dx: 15, glyphBitmap: { width: 14, height: 20, pixelArray } };
}

function generatePicture(index: number): string {
    const png = new PNG({ width: 64, height: 64 });
    // Four bytes a pixel: red grows with the column, green with the row, blue depends on both
    // pixel and picture, and alpha is opaque. The remainders by 5 and by 97 together make all 100
    // pictures different.
    for (let pixel = 0; pixel < 64 * 64; pixel++) png.data.set([pixel % 64 * 4, (pixel >> 6) * (index % 5), (pixel * index) % 97, 255], pixel * 4);
    return `data:image/png;base64,${PNG.sync.write(png).toString('base64')}`;
}
