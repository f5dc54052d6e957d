import '../../../lvgl-widgets/common/lvgl-widgets-part.ts';
import { createModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { provideLvglEngines } from '../../../lvgl/common/module/lvgl-engines.ts';
import { readBuiltInFonts } from '../../../lvgl/node/testing/fonts.ts';

/** What tells engines the time that are made from now on. */
export const lvglClock = { now: Date.now };

provideLvglEngines(async () => {
    const fonts = readBuiltInFonts();
    return (version, settings) => createModule(version, { fonts, now: lvglClock.now, ...settings });
});
