/*
 * Builds small projects into images and reads them back, to hold what a device would draw against
 * what the project itself says. The usual path is `open`: a project is made from JSON, its
 * pictures are loaded, the image is built and `readDeviceImage` takes it apart. Styles are
 * compared through `looksOf`, which brings both sides to one form first. The test with an import
 * goes through a project store instead, because it needs two project files.
 */
import { PNG } from 'pngjs';
import { expect, test } from 'vitest';
import '../../../pages/common/register-pages.ts';
import '../../../widgets/common/register-widgets.ts';
import { buildAssets } from '../../../build/common/build-assets.ts';
import { loadImages } from '../../../build/common/image/bitmap-records.ts';
import { openProject } from '../../../flow/common/testing/open-project.ts';
import type { DrawnFont, DrawnStyle } from '../../../pages/common/device-drawing/drawn.ts';
import { getDrawnStyle } from '../../../pages/common/device-drawing/from-project.ts';
import { parsePixelColor } from '../../../pages/common/device-drawing/pixel-color.ts';
import { provideProjectFiles } from '../../../project/common/store/project-files.ts';
import { ProjectStore } from '../../../project/common/store/project-store.ts';
import { readDeviceImage } from './device-image.ts';

/**
 * Pictures are loaded before the build, which is synchronous and can't wait for them. What a test
 * passes in `json` is spread last, so it can replace the defaults.
 */
async function open(json: Parameters<typeof openProject>[0], form: 'plain' | 'compressed' = 'plain') {
    const project = openProject({ projectType: 'firmware', flowSupport: true, ...json });
    await loadImages(project, 'buildAssets');
    return { project, ...readDeviceImage(buildAssets(project, form).GUI_ASSETS_DATA) };
}

/**
 * Takes red, green, blue and alpha for each pixel, so a picture of 2 by 1 needs eight numbers.
 * They replace the buffer that PNG made for itself.
 */
const png = (width: number, height: number, data: number[]) =>
    `data:image/png;base64,${PNG.sync.write(Object.assign(new PNG({ width, height }), { data: Buffer.from(data) })).toString('base64')}`;

/**
 * The hex digits have to fit width and depth: 9 pixels of 8 bits take 9 bytes, so 18 digits, while
 * 30 pixels of 1 bit take 4 bytes, so 8 digits with two bits to spare.
 */
const glyph = (encoding: number, width: number, pixelArray: string) => ({ encoding, dx: width + 1, x: 0, y: -1, width, height: 1, glyphBitmap: { width, height: 1, pixelArray } });

/** As a painter sees it, whatever the form of the texts for colours. */
const looksOf = (style: DrawnStyle) => ({
    ...Object.fromEntries(['color', 'backgroundColor', 'activeColor', 'activeBackgroundColor', 'borderColor'].map(name => [name, parsePixelColor(style[name as 'color'])])),
    ...{ alignHorizontal: style.alignHorizontal, alignVertical: style.alignVertical, opacity: style.opacity },
    ...{ borderSize: style.borderSize, borderRadius: style.borderRadius, padding: style.padding },
    image: style.backgroundImage && { ...style.backgroundImage, data: [...style.backgroundImage.data] },
    font: style.font && looksOfFont(style.font)
});
/**
 * A font gives its glyphs through a function, which `toEqual` would compare by identity, so four
 * characters are asked for instead. The fonts below have only A and B: the space and Z check that
 * both sides agree on missing glyphs.
 */
const looksOfFont = ({ ascent, height, bpp, getGlyph }: DrawnFont) => ({
    ...{ ascent, height, bpp },
    glyphs: [...'AB Z'].map(character => {
        // The pixels become a plain array, so that the kind of array in which a side keeps them
        // makes no difference.
        const found = getGlyph(character.charCodeAt(0));
        return found && { ...found, pixels: Array.from(found.pixels ?? []) };
    })
});

// Both bitmaps have the same two pixels, the second half transparent, once with 32 bits and once
// with 16: whatever the depth does to them has to be the same on both sides.
test.each(['plain', 'compressed'] as const)('a %s image gives painters what the project gives them', async form => {
    const { project, resources } = await open(
        {
            general: { colorBpp: '32' },
            colors: [{ name: 'main' }],
            themes: [
                { name: 'Day', colors: ['#102030'] },
                { name: 'Night', colors: ['#a0b0c0'] }
            ],
            fonts: [
                { name: 'Flat', bpp: 1, ascent: 9, descent: 2, height: 11, glyphs: [glyph(66, 3, 'a0'), glyph(65, 30, 'ff80ff80')] },
                { name: 'Smooth', bpp: 8, ascent: 9, descent: 2, height: 11, glyphs: [glyph(66, 9, '010203040506070809'), glyph(65, 1, 'a0')] }
            ],
            bitmaps: [32, 16].map(bpp => ({ name: bpp === 32 ? 'Back' : 'Flat', image: png(2, 1, [1, 2, 3, 255, 4, 5, 6, 128]), bpp })),
            styles: [
                { name: 'default', alwaysBuild: true, font: 'Flat', backgroundColor: 'main', borderSize: '1 2 3 4', borderRadius: '5' },
                { name: 'third', alwaysBuild: true, useStyle: 'default', font: '', backgroundImage: 'Flat' },
                { name: 'second', alwaysBuild: true, useStyle: 'default', font: 'Smooth', backgroundImage: 'Back', backgroundColor: 'transparent', alignHorizontal: 'left', opacity: 9, padding: '1 2' }
            ]
        },
        form
    );
    // Styles are numbered in the order of the project: `default` is 1, `third` is 2 and `second`
    // is 3.
    for (const [index, style] of project.styles!.entries()) expect(looksOf(resources.getStyle(index + 1)!)).toEqual(looksOf(getDrawnStyle(style)));
    // Theme 1 is Night, where `main` is #a0b0c0. The numbers 0 and 4 lie just outside the three
    // styles and give nothing.
    expect([resources.getStyle(1, 1)!.backgroundColor, resources.getStyle(0), resources.getStyle(4)]).toEqual(['#a0b0c0', undefined, undefined]);
});

test('an imported style brings the font of its own project', async () => {
    const general = { projectType: 'firmware', projectVersion: 'v3', flowSupport: true };
    // Both projects call their font Text, so only the ascent tells them apart: 7 in the library,
    // 12 in the main project.
    const project = (ascent: number, rest: object) => ({ fonts: [{ name: 'Text', ascent, descent: 1, bpp: 8, glyphs: [] }], ...rest });
    const files: Record<string, object> = {
        '/lib.qel-project': project(7, { settings: { general, build: {} }, styles: [{ name: 'base', font: 'Text' }] }),
        '/main.qel-project': project(12, {
            settings: { general: { ...general, imports: [{ projectFilePath: 'lib.qel-project', importAs: 'lib' }] }, build: {} },
            styles: [{ name: 'default', useStyle: 'lib.base', alwaysBuild: true }]
        })
    };
    provideProjectFiles({ read: async (path: string) => new TextEncoder().encode(JSON.stringify(files[path])), watch: () => () => {} } as never);
    const store = ProjectStore.create({ type: 'run-tab' });
    await store.openFile('/main.qel-project');
    const { resources } = readDeviceImage(buildAssets(store.project!).GUI_ASSETS_DATA);
    // Asked once of the image and once of the project. A 12 would mean that the name Text was
    // looked up in the importing project.
    expect([resources.getStyle(1)!.font!.ascent, getDrawnStyle(store.project!.styles![0]!).font!.ascent]).toEqual([7, 7]);
});

test('pages have their widgets, with places, looks and animations', async () => {
    const widget = {
        ...{ objID: 'text', type: 'TextWidget', left: -5, top: 6, width: 70, height: 8, data: '"Hello"', style: { useStyle: 'default' } },
        resizing: { pinToEdge: 3, fixSize: 2 },
        timeline: [{ start: 1, end: 2.5, left: { enabled: true, value: 30, easingFunction: 'linear' }, opacity: { enabled: true, value: 0.5, easingFunction: 'linear' } }]
    };
    const page = { left: 0, top: 0, width: 320, height: 240, connectionLines: [], components: [widget], localVariables: [], userProperties: [] };
    const { pages } = await open({
        styles: [{ name: 'default' }],
        userPages: [
            { ...page, name: 'Main', id: 1, scaleToFit: true },
            { ...page, name: 'Other', id: 3, components: [] }
        ]
    });
    // A page stands at its id minus 1: Main comes first, Other with id 3 comes third, and the
    // unused id 2 leaves a gap between them.
    expect(pages).toMatchObject([{ width: 320, height: 240, style: 1, scalesToFit: true, isUserWidget: false }, undefined, { widgets: [] }]);
    // The project sets neither `visible` nor `action`, and both come out as 0. The negative `left`
    // comes back only if it is read as a signed number.
    expect(pages[0]!.widgets).toMatchObject([
        {
            ...{ left: -5, top: 6, width: 70, height: 8, data: -1, visible: 0, action: 0, style: 1, pinToEdge: 3, fixSize: 2 },
            timeline: [{ start: 1, end: 2.5, left: { value: 30 }, opacity: { value: 0.5 }, controlPoints: [] }]
        }
    ]);
    // `toMatchObject` passes over properties that it isn't told of, so that `top` is not animated
    // needs a check of its own.
    expect(pages[0]!.widgets[0]!.timeline[0]).not.toHaveProperty('top');
});
