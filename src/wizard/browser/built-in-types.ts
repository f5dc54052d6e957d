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
import type { ProjectTypeEntry } from './project-type-entry.ts';

export const LVGL_VERSIONS = ['8.4.0', '9.2.2', '9.3.0', '9.4.0', '9.5.0'];
export const COMMANDS_PROTOCOLS = ['SCPI', 'PROPRIETARY'];

/** One template serves all versions of LVGL 9. */
const forLvgl = (name: string) =>
    Object.fromEntries(LVGL_VERSIONS.map(version => [version, `templates/v0.23.0/${name}-${version.startsWith('8') ? '8.3' : '9.0'}.qel-project`]));

type Icon = typeof DASHBOARD_PROJECT_ICON;

const builtIn = (id: string, type: string, icon: Icon, files: string | Record<string, string>, names: { title?: string; kind?: string } = {}): ProjectTypeEntry => {
    const projectType = PROJECT_TYPE_NAMES[type]!;
    const { title = projectType, kind = title } = names;
    return {
        id,
        projectType,
        image: icon(128),
        projectName: title,
        description: `Start your new ${kind} project development here.`,
        projectFileUrl: typeof files === 'string' ? `templates/${files}.qel-project` : files
    };
};

export const standardProjectTypes: readonly ProjectTypeEntry[] = [
    builtIn('dashboard', 'dashboard', DASHBOARD_PROJECT_ICON, 'dashboard'),
    builtIn('firmware', 'firmware', QEL_GUI_PROJECT_ICON, 'firmware'),
    builtIn('LVGL', 'lvgl', LVGL_PROJECT_ICON, forLvgl('LVGL')),
    builtIn('LVGL with QEL Flow', 'lvgl', LVGL_WITH_FLOW_PROJECT_ICON, forLvgl('LVGL with QEL Flow'), { title: 'LVGL with QEL Flow' }),
    builtIn('ZIDI', 'zidi', ZIDI_PROJECT_ICON, { SCPI: 'templates/ZIDI.qel-project', PROPRIETARY: 'templates/ZIDI - PROPRIETARY.qel-project' }),
    builtIn('QEL-GUI Lite', 'qel-gui-lite', QEL_GUI_LITE_PROJECT_ICON, 'qel-gui-lite')
];

/** For the bench instrument. */
export const zarboProjectTypes: readonly ProjectTypeEntry[] = [
    builtIn('applet', 'applet', APPLET_ICON, 'applet'),
    builtIn('resource', 'resource', MICROPYTHON_ICON, 'resource', { kind: 'Zarbo MicroPython' })
];
