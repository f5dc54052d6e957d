import { expect, test } from 'vitest';
import { readBuiltInFonts } from './testing/fonts.ts';
import { compare, GOOD, ReferencePictures } from './testing/reference-pictures.ts';

const references = ReferencePictures.find(process.cwd());
if (!references) console.warn('Left out: ../shared/data/lvgl-pictures has no pictures to compare with.');

/** What is turned, scaled or round has many pixels that only half belong to it; elsewhere so few differ that nothing is displaced. */
const mostFor = (scene: string) => (/rotation|transform-scale|zoom|meter/.test(scene) ? GOOD : 0.002);

test.skipIf(!references).each(['8.4.0', '9.2.2', '9.5.0'] as const)('LVGL %s is drawn as it draws itself', version => {
    const fonts = readBuiltInFonts();
    const results = references!.scenes.flatMap(scene => {
        const expected = references!.expected(scene, version);
        return expected ? [{ name: scene.name, share: compare(expected, references!.play(scene, version, fonts)).share }] : [];
    });
    expect(results.filter(({ name, share }) => share >= mostFor(name))).toEqual([]);
});
