/*
 * Checks which icon belongs to a path and a type. Every call builds a new element, so `toEqual`
 * compares the structure of two icons of size 24.
 */
import { expect, test } from 'vitest';
import { DASHBOARD_PROJECT_ICON, getProjectIcon, LVGL_PROJECT_ICON, LVGL_WITH_FLOW_PROJECT_ICON, QEL_GUI_PROJECT_ICON, ZIDI_PROJECT_ICON } from './project-icons.tsx';

// "constructor" is a name that a plain object inherits: looked up as a type it must find nothing.
test.each([
    ['a.qel-project', 'lvgl', true, LVGL_WITH_FLOW_PROJECT_ICON],
    ['a.qel-project', 'lvgl', undefined, LVGL_PROJECT_ICON],
    ['a.qel-dashboard', 'zidi', false, ZIDI_PROJECT_ICON],
    ['a.qel-dashboard', 'applet', false, DASHBOARD_PROJECT_ICON],
    ['a.qel-project', 'dashboard', false, DASHBOARD_PROJECT_ICON],
    ['a.qel-project', 'constructor', false, QEL_GUI_PROJECT_ICON],
    ['a.qel-project', undefined, false, QEL_GUI_PROJECT_ICON]
])('%s of the type %s (flow: %s) has its icon', (path, type, hasFlow, icon) => {
    expect(getProjectIcon(path, type, 24, hasFlow)).toEqual(icon(24));
});
