/*
 * Tells, as soon as it is imported, how LVGL modules are made under Node: with the built-in fonts,
 * unless the settings bring their own.
 */
import '../../../lvgl-widgets/common/lvgl-widgets-part.ts';
import { createModule } from '../../../lvgl/common/module/lvgl-module.ts';
import { provideLvglEngines } from '../../../lvgl/common/module/lvgl-engines.ts';
import { readBuiltInFonts } from '../../../lvgl/node/testing/fonts.ts';

provideLvglEngines(async () => {
    const fonts = readBuiltInFonts();
    return (version, settings) => createModule(version, { fonts, ...settings });
});
