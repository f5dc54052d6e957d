import { getFolderName } from '../../../base/common/file-names.ts';
import { allowChanges } from '../model/guarded-changes.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import type { QelObject } from '../model/qel-object.ts';
import { isNode, visitObjects } from '../model/visit-objects.ts';
import { setValues, UpdateCommand } from '../undo/update-command.ts';
import { isAbsolutePath, isInScrapbook, isValidUrl, relativePath, resolvePath } from './file-paths.ts';
import { projectFiles } from './project-files.ts';
import type { ProjectStore } from './project-store.ts';

const PATH_TYPES = [PropertyType.RelativeFile, PropertyType.RelativeFolder, PropertyType.Image];

interface NamedPath {
    object: QelObject;
    path: string;
    change(path: string): void;
}

function* findPaths(node: QelNode): Generator<NamedPath> {
    for (const object of visitObjects(node, true))
        yield* findPathsAmong(object, object as unknown as Record<string, unknown>, (name, path) => allowChanges(() => setValues(object, { [name]: path })));
}

/** The values are those that the object has, or had before a change. */
function* findPathsAmong(object: QelObject, values: Record<string, unknown>, set: (name: string, path: string) => void): Generator<NamedPath> {
    for (const { name, type } of getClassInfo(object).properties) {
        const path = PATH_TYPES.includes(type) ? values[name] : undefined;
        if (typeof path === 'string' && path && !path.startsWith('data:') && !isValidUrl(path)) yield { object, path, change: path => set(name, path) };
    }
}

/** What undo and redo bring back. */
function* findPathsOfSteps({ undoManager }: ProjectStore): Generator<NamedPath> {
    for (const command of undoManager.commands) {
        for (const object of command.objects ?? []) yield* findPaths(object);
        if (!(command instanceof UpdateCommand)) continue;
        for (const values of [command.oldValues, command.newValues]) {
            yield* findPathsAmong(command.object, values, (name, path) => (values[name] = path));
            for (const value of Object.values(values)) if (isNode(value)) yield* findPaths(value);
        }
    }
}

/** Lets the paths in objects from another project lead to the same files. They count from the folder of the project file, if it has one. */
export function followFiles(copies: QelNode, origin: string | undefined, store: ProjectStore): void {
    const isFromScrapbook = origin !== undefined && isInScrapbook(origin);
    const from = isFromScrapbook ? '' : origin && !isValidUrl(origin) ? getFolderName(origin) : undefined;
    if (from === undefined || from === store.getAbsoluteProjectFolderPath()) return;
    for (const { path, change } of findPaths(copies))
        if (isAbsolutePath(path) === isFromScrapbook) change(store.getFolderPathRelativeToProjectPath(resolvePath(from, path)));
}

/**
 * Finds what a project that moves to another folder leaves behind. Files that came along are taken from there, and what is built stays
 * with the project. Answers what lets the project name them from the new folder, also after undo; that tells whether a path has changed.
 */
export async function findFilesLeftBehind(store: ProjectStore, folder: string): Promise<() => boolean> {
    const { exists } = projectFiles();
    const oldFolder = store.getAbsoluteProjectFolderPath();
    if (!oldFolder || oldFolder === folder) return () => false;
    const findNewPath = async (path: string): Promise<string> => {
        const left = resolvePath(oldFolder, path);
        const along = resolvePath(folder, path);
        return left === along || (!(await exists(along)) && (await exists(left))) ? relativePath(folder, left) || '.' : path;
    };
    const isFollowed = ({ object, path }: NamedPath) => !isAbsolutePath(path) && object !== store.project!.settings.build;
    const paths = [...findPaths(store.project!), ...(store.canEdit ? findPathsOfSteps(store) : [])].filter(isFollowed);
    const newPaths = new Map<string, string>();
    for (const path of new Set(paths.map(({ path }) => path))) newPaths.set(path, await findNewPath(path));
    const moved = paths.filter(({ path }) => newPaths.get(path) !== path);
    return () => {
        for (const { path, change } of moved) change(newPaths.get(path)!);
        return moved.length > 0;
    };
}
