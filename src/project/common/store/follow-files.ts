import { runInAction } from 'mobx';
import { getFolderName } from '../../../base/common/file-names.ts';
import { allowChanges } from '../model/guarded-changes.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import { valueOf, visitObjects } from '../model/visit-objects.ts';
import { setValues } from '../undo/update-command.ts';
import { isAbsolutePath, isInScrapbook, isValidUrl, resolvePath } from './file-paths.ts';
import { projectFiles } from './project-files.ts';
import type { ProjectStore } from './project-store.ts';

const FILE_TYPES = [PropertyType.RelativeFile, PropertyType.Image];

interface NamedPath {
    object: QelObject;
    name: string;
    path: string;
}

function* findPaths(node: QelNode, types: readonly PropertyType[]): Generator<NamedPath> {
    for (const object of visitObjects(node, true))
        for (const propertyInfo of getClassInfo(object).properties) {
            if (!types.includes(propertyInfo.type)) continue;
            const path = valueOf(object, propertyInfo);
            if (typeof path === 'string' && path && !path.startsWith('data:') && !isValidUrl(path)) yield { object, name: propertyInfo.name, path };
        }
}

/** Lets the paths in objects from another project lead to the same files. They count from the folder of the project file, if it has one. */
export function followFiles(copies: QelNode, origin: string | undefined, store: ProjectStore): void {
    const isFromScrapbook = origin !== undefined && isInScrapbook(origin);
    const from = isFromScrapbook ? '' : origin && !isValidUrl(origin) ? getFolderName(origin) : undefined;
    if (from === undefined || from === store.getAbsoluteProjectFolderPath()) return;
    for (const { object, name, path } of findPaths(copies, [...FILE_TYPES, PropertyType.RelativeFolder]))
        if (isAbsolutePath(path) === isFromScrapbook) allowChanges(() => setValues(object, { [name]: store.getFilePathRelativeToProjectPath(resolvePath(from, path)) }));
}

/**
 * Lets a project that has a file in another folder now find the files that it has left behind. Those that came along are taken from
 * there, and what is built stays with the project. Answers whether a path has changed.
 */
export async function followFilesLeftBehind(store: ProjectStore, folder: string): Promise<boolean> {
    const { exists } = projectFiles();
    const isLeft = async ({ path }: NamedPath) => !isAbsolutePath(path) && !(await exists(store.getAbsoluteFilePath(path))) && exists(resolvePath(folder, path));
    const paths = [...findPaths(store.project!, FILE_TYPES)];
    const areLeft = await Promise.all(paths.map(isLeft));
    const left = paths.filter((_, index) => areLeft[index]);
    // At once, or an imported project would be looked for between two of them.
    runInAction(() => {
        for (const { object, name, path } of left) store.updateWithoutUndo(object, { [name]: store.getFilePathRelativeToProjectPath(resolvePath(folder, path)) });
    });
    return left.length > 0;
}
