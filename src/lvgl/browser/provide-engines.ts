import { provideLvglEngines } from '../common/module/lvgl-engines.ts';

// Only those who work with LVGL load its engine and its fonts.
provideLvglEngines(async () => (await import('./engine-modules.ts')).loadEngines());
