/** The versions of LVGL that a project can choose, oldest first. */
export const LVGL_VERSIONS = ['8.4.0', '9.2.2', '9.3.0', '9.4.0', '9.5.0'] as const;
export type LvglVersion = (typeof LVGL_VERSIONS)[number];
