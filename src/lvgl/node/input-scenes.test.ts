import { expect, test } from 'vitest';
import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';
import { compareOutcomes, findException } from './testing/compare-input.ts';
import { readBuiltInFonts } from './testing/fonts.ts';
import { playInput } from './testing/play-input.ts';
import { readInputScenes, recordedOutcomes } from './testing/recorded-input.ts';

const all = readInputScenes();

test.each(LVGL_VERSIONS)('touches, keys and encoders do what they do in LVGL %s', version => {
    const fonts = readBuiltInFonts();
    const different = all.scenes.filter(scene => {
        const expected = recordedOutcomes(scene, version);
        if (!expected || findException(scene.name, version)) return false;
        return compareOutcomes(expected, playInput(all, scene, version, fonts)).length > 0;
    });
    expect(different.map(({ name }) => name)).toEqual([]);
});
