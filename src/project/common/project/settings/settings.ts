/*
 * Joins the general and build settings of a project in one object and registers it by name.
 * Whether the build settings are enumerated depends on the project's type, read from the general
 * settings, and on the store.
 */
import { type ClassInfo, makeClassInfo } from '../../model/class-info.ts';
import { registerClass } from '../../model/class-registry.ts';
import { PropertyType } from '../../model/property-type.ts';
import { QelObject } from '../../model/qel-object.ts';
import { getProject } from '../project-helpers.ts';
import { isDashboardProject } from '../project-types.ts';
import { Build } from './build.ts';
import { General } from './general.ts';

export class Settings extends QelObject {
    declare general: General;
    declare build: Build;

    static override classInfo: ClassInfo<Settings> = makeClassInfo({
        label: () => 'Settings',
        icon: 'material:settings',
        defaultValue: {},
        properties: [
            { name: 'general', type: PropertyType.Object, typeClass: General, hideInPropertyGrid: true },
            {
                name: 'build',
                type: PropertyType.Object,
                typeClass: Build,
                hideInPropertyGrid: true,
                // Firmware enumerates its build settings in any case, and the store isn't asked.
                // Other types do so only if they are not dashboards and `masterProjectEnabled` is
                // off.
                enumerable: settings =>
                    settings.general.projectType === 'firmware' || (!isDashboardProject(settings) && !getProject(settings)._store!.masterProjectEnabled)
            }
        ]
    });
}
registerClass('Settings', Settings);
