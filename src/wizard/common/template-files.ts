import { LVGL_VERSIONS } from '../../project/common/project/settings/lvgl-version.ts';

export const COMMANDS_PROTOCOLS = ['SCPI', 'PROPRIETARY'];

/** One template serves all versions of LVGL 9. */
const forLvgl = (name: string) =>
    Object.fromEntries(LVGL_VERSIONS.map(version => [version, `templates/v0.23.0/${name}-${version.startsWith('8') ? '8.3' : '9.0'}.qel-project`]));

/** The template file of each built-in type, or one for each LVGL version or commands protocol. */
export const TEMPLATE_FILES = {
    dashboard: 'templates/dashboard.qel-project',
    firmware: 'templates/firmware.qel-project',
    LVGL: forLvgl('LVGL'),
    'LVGL with QEL Flow': forLvgl('LVGL with QEL Flow'),
    ZIDI: { SCPI: 'templates/ZIDI.qel-project', PROPRIETARY: 'templates/ZIDI - PROPRIETARY.qel-project' },
    'QEL-GUI Lite': 'templates/qel-gui-lite.qel-project',
    applet: 'templates/applet.qel-project',
    resource: 'templates/resource.qel-project'
} satisfies Record<string, string | Record<string, string>>;

/** Whether projects of a built-in type are made for one version of LVGL. */
export const isForLvgl = (type: string | undefined): boolean => type === 'LVGL' || type === 'LVGL with QEL Flow';

/** Applets and scripts of the bench instrument need its firmware project beside them. */
export const buildsOnFirmware = (type: string | undefined): boolean => type === 'applet' || type === 'resource';
