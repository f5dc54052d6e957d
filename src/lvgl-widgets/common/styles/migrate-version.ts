/*
 * Drops from the project's style definitions the properties that have no code in the LVGL version
 * being switched to. A change of the version setting triggers it through the hook on General, and
 * the walk then updates each affected definition through the project store. It has to run while
 * the project still holds the old version, since equal versions end it at once.
 */
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { visitObjects } from '../../../project/common/model/visit-objects.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { General } from '../../../project/common/project/settings/general.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import { lvglPropertiesMap } from './catalog.ts';
import { entriesOf, LVGLStylesDefinition } from './lvgl-styles-definition.ts';

/** Takes away the style values that another version of LVGL doesn't know. */
export function migrateLvglVersion(project: Project, version: LvglVersion): void {
    if (project.settings.general.lvglVersion === version) return;
    // A name that the catalog lacks counts as unknown too, while a code of 0 is kept.
    const isUnknown = (name: string) => lvglPropertiesMap.get(name)?.lvglStyleProp.code[version] === undefined;
    for (const object of visitObjects(project)) {
        if (!(object instanceof LVGLStylesDefinition)) continue;
        const unknown = [...entriesOf(object.definition)].filter(({ propertyName }) => isUnknown(propertyName));
        if (unknown.length > 0) getProjectStore(object).updateObject<LVGLStylesDefinition>(object, { definition: object.removeModifications(unknown) ?? {} });
    }
}

// This joins the undo step of the setting.
General.classInfo.updateObjectValueHook = (general, { lvglVersion }) => {
    if (lvglVersion) migrateLvglVersion(getProject(general), lvglVersion as LvglVersion);
};
