/*
 * Builds the wizard's entries for projects that start from a template file. Each entry joins three
 * sources by key: the display name of the project type, the template file, and a sentence on what
 * the project is for. The sentences are typed by the keys of the template files, so a new template
 * without one doesn't compile.
 */
import { PROJECT_TYPE_NAMES } from '../../project/common/project/project-types.ts';
import {
    APPLET_ICON,
    DASHBOARD_PROJECT_ICON,
    LVGL_PROJECT_ICON,
    LVGL_WITH_FLOW_PROJECT_ICON,
    MICROPYTHON_ICON,
    QEL_GUI_LITE_PROJECT_ICON,
    QEL_GUI_PROJECT_ICON,
    ZIDI_PROJECT_ICON
} from '../../ui/browser/icon/project-icons.tsx';
import { TEMPLATE_FILES } from '../common/template-files.ts';
import type { ProjectTypeEntry } from './project-type-entry.ts';

/** The names alone tell nobody what is made there. */
const PURPOSES: Record<keyof typeof TEMPLATE_FILES, string> = {
    dashboard: 'Screens that run on this computer, and talk to your instruments.',
    firmware: 'Screens for your own device, with flows that run on it.',
    LVGL: 'Screens for a device that draws with LVGL. What they do is written in C.',
    'LVGL with QEL Flow': 'Screens for a device that draws with LVGL, with flows that run on it.',
    ZIDI: 'The description of an instrument: its commands, help pages and shortcuts, as an extension.',
    'QEL-GUI Lite': 'Screens for the smallest processors, which have only a few KB of memory.',
    applet: 'A page for the screen of the bench instrument.',
    resource: 'A script for the bench instrument, and its pages.'
};

/**
 * The id picks the template file and the purpose, while type picks the display name; they are
 * separate because two templates share the type 'lvgl'. The title falls back to the display name,
 * and kind to the title. Passing undefined as title therefore keeps the fallback and still allows
 * another kind: 'resource' is listed under its type's name, but its description speaks of a "Zarbo
 * MicroPython project".
 */
const builtIn = (id: keyof typeof TEMPLATE_FILES, type: string, icon: typeof DASHBOARD_PROJECT_ICON, title = PROJECT_TYPE_NAMES[type]!, kind = title): ProjectTypeEntry => ({
    id,
    projectType: PROJECT_TYPE_NAMES[type],
    image: icon(128),
    projectName: title,
    description: `Start your new ${kind} project development here. ${PURPOSES[id]}`,
    projectFileUrl: TEMPLATE_FILES[id]
});

/**
 * Both LVGL entries have the same projectType, so only the id tells them apart.
 */
export const standardProjectTypes: readonly ProjectTypeEntry[] = [
    builtIn('dashboard', 'dashboard', DASHBOARD_PROJECT_ICON),
    builtIn('firmware', 'firmware', QEL_GUI_PROJECT_ICON),
    builtIn('LVGL', 'lvgl', LVGL_PROJECT_ICON),
    builtIn('LVGL with QEL Flow', 'lvgl', LVGL_WITH_FLOW_PROJECT_ICON, 'LVGL with QEL Flow'),
    builtIn('ZIDI', 'zidi', ZIDI_PROJECT_ICON),
    builtIn('QEL-GUI Lite', 'qel-gui-lite', QEL_GUI_LITE_PROJECT_ICON)
];

/** For the bench instrument. */
export const zarboProjectTypes: readonly ProjectTypeEntry[] = [
    builtIn('applet', 'applet', APPLET_ICON),
    builtIn('resource', 'resource', MICROPYTHON_ICON, undefined, 'Zarbo MicroPython')
];
