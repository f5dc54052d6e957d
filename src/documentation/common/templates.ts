/** The projects in which sample components are made: for dashboards, for devices and for LVGL. */
export const TEMPLATES = ['templates/dashboard.qel-project', 'templates/firmware.qel-project', 'templates/v0.23.0/LVGL-8.3.qel-project'] as const;
export type Template = (typeof TEMPLATES)[number];
