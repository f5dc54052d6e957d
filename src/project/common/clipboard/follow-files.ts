/*
 * Finds the folder that the copies' paths count from, then resolves each path property against it
 * and stores the result relative to the project of the store.
 */
import { getFolderName } from '../../../base/common/file-names.ts';
import { allowChanges } from '../model/guarded-changes.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import { valueOf, visitObjects } from '../model/visit-objects.ts';
import { isAbsolutePath, isInScrapbook, isValidUrl, resolvePath } from '../store/file-paths.ts';
import type { ProjectStore } from '../store/project-store.ts';
import { setValues } from '../undo/update-command.ts';

const PATH_TYPES = [PropertyType.RelativeFile, PropertyType.RelativeFolder, PropertyType.Image];

/** Lets the paths in objects from another project lead to the same files. They count from the folder of the project file, if it has one. */
export function followFiles(copies: QelNode, origin: string | undefined, store: ProjectStore): void {
    const isFromScrapbook = origin !== undefined && isInScrapbook(origin);
    // Undefined stands for an origin that is missing or a URL, and ends the work on the next line.
    // The scrapbook doesn't end it, since absolute paths need no folder.
    const from = isFromScrapbook ? '' : origin && !isValidUrl(origin) ? getFolderName(origin) : undefined;
    if (from === undefined || from === store.getAbsoluteProjectFolderPath()) return;
    for (const object of visitObjects(copies, true))
        for (const propertyInfo of getClassInfo(object).properties) {
            if (!PATH_TYPES.includes(propertyInfo.type)) continue;
            const path = valueOf(object, propertyInfo);
            // From the scrapbook only absolute paths are rewritten, from another project only
            // relative ones: there `img/a.png` is changed, while an absolute path already leads to
            // its file.
            if (typeof path !== 'string' || !path || path.startsWith('data:') || isAbsolutePath(path) !== isFromScrapbook || isValidUrl(path)) continue;
            allowChanges(() => setValues(object, { [propertyInfo.name]: store.getFilePathRelativeToProjectPath(resolvePath(from, path)) }));
        }
}
