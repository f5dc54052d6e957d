import { expect, test } from 'vitest';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { compareOutcomes, splitDifferences } from './testing/compare-input.ts';
import { readBuiltInFonts } from './testing/fonts.ts';
import { playInput } from './testing/play-input.ts';
import { readInputScenes, recordedOutcomes } from './testing/recorded-input.ts';

const all = readInputScenes();

test.each(LVGL_VERSIONS)('touches, keys and encoders do what they do in LVGL %s', version => {
    const fonts = readBuiltInFonts();
    const different = all.scenes.filter(scene => {
        const expected = recordedOutcomes(scene, version);
        return expected && splitDifferences(scene.name, version, compareOutcomes(expected, playInput(all, scene, version, fonts))).unexpected.length > 0;
    });
    expect(different.map(({ name }) => name)).toEqual([]);
});
