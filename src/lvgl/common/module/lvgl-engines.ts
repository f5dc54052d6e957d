import { providedFunction } from '../../../base/common/provided.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import type { LvglModule, ModuleSettings } from './lvgl-module.ts';

export type MakeLvglEngine = (version: LvglVersion, settings?: Pick<ModuleSettings, 'now' | 'onEvent' | 'functions'>) => LvglModule;

/** Completes when engines can be made. Provided by whoever has LVGL's fonts where the code runs. */
export const [loadLvglEngines, provideLvglEngines] = providedFunction<() => Promise<MakeLvglEngine>>(() => Promise.reject(new Error('LVGL can not run here')));
