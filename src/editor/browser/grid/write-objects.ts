/*
 * Writes one set of values to a whole selection through the store of its first object, so all
 * objects have to belong to the same project. If that first object is the General settings, the
 * project is migrated before the new values are set, within the same undo group.
 */
import { migrateProjectType, migrateProjectVersion } from '../../../pages/common/migration/project-migration.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { getProject } from '../../../project/common/project/project-helpers.ts';
import { General } from '../../../project/common/project/settings/general.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';

/** Writes the values to all objects, as one undo step. What the project holds is brought into the form that new settings need. */
export function writeObjects(objects: readonly QelObject[], values: Record<string, unknown>): void {
    const [first] = objects;
    // An empty selection has no store to ask and is left without an undo step.
    if (!first) return;
    const { undoManager, updateObject } = getProjectStore(first);
    undoManager.inGroup(() => {
        if (first instanceof General) migrate(first, values);
        for (const object of objects) updateObject(object, values);
    });
}

function migrate(general: General, values: Record<string, unknown>): void {
    const project = getProject(general);
    const { projectVersion, projectType, flowSupport } = values as Partial<General>;
    if (projectVersion) migrateProjectVersion(project, projectVersion);
    // The keys are tested and not the values, because a reset passes undefined: { flowSupport:
    // undefined } must migrate as well. A setting that isn't being changed reaches the migration
    // as undefined.
    if ('projectType' in values || 'flowSupport' in values) migrateProjectType(project, projectType, flowSupport);
}
