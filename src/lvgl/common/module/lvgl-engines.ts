import type { LvglVersion } from '../constants/versions.ts';
import type { LvglModule, ModuleSettings } from './lvgl-module.ts';

export type MakeLvglEngine = (version: LvglVersion, settings?: Pick<ModuleSettings, 'now' | 'onEvent' | 'functions'>) => LvglModule;

let load: () => Promise<MakeLvglEngine> = () => Promise.reject(new Error('LVGL can not run here'));

/** Called once by whoever has LVGL's fonts where the code runs. */
export const provideLvglEngines = (loader: () => Promise<MakeLvglEngine>): void => void (load = loader);

/** Completes when engines can be made. */
export const loadLvglEngines = (): Promise<MakeLvglEngine> => load();
