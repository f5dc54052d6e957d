import { getFolderName } from '../../../base/common/file-names.ts';
import { allowChanges } from '../model/guarded-changes.ts';
import type { JsonObject } from '../model/class-info.ts';
import { getObjectPath } from '../model/object-path.ts';
import { getClassInfo, type QelNode } from '../model/object-tree.ts';
import { PropertyType } from '../model/property-type.ts';
import { QelObject } from '../model/qel-object.ts';
import { isNode, visitObjects } from '../model/visit-objects.ts';
import { setValues, UpdateCommand } from '../undo/update-command.ts';
import { isAbsolutePath, isInScrapbook, isValidUrl, relativePath, resolvePath } from './file-paths.ts';
import { projectFiles } from './project-files.ts';
import type { ProjectStore } from './project-store.ts';

const PATH_TYPES = [PropertyType.RelativeFile, PropertyType.RelativeFolder, PropertyType.Image];

/** A path where it is written: in an object, or in a record of what that held before a change. */
interface NamedPath {
    object: QelObject;
    holder: object;
    name: string;
    path: string;
}

function* findPaths(node: QelNode): Generator<NamedPath> {
    for (const object of visitObjects(node, true)) yield* findPathsIn(object, object);
}

function* findPathsIn(object: QelObject, holder: object): Generator<NamedPath> {
    for (const { name, type } of getClassInfo(object).properties) {
        const path = PATH_TYPES.includes(type) ? (holder as Record<string, unknown>)[name] : undefined;
        if (typeof path === 'string' && path && !path.startsWith('data:') && !isValidUrl(path)) yield { object, holder, name, path };
    }
}

function setPath({ holder, name }: NamedPath, path: string): void {
    if (holder instanceof QelObject) allowChanges(() => setValues(holder, { [name]: path }));
    else (holder as Record<string, unknown>)[name] = path;
}

/** What undo and redo bring back. */
function* findPathsOfSteps({ undoManager }: ProjectStore): Generator<NamedPath> {
    for (const command of undoManager.commands) {
        for (const object of command.objects ?? []) yield* findPaths(object);
        if (!(command instanceof UpdateCommand)) continue;
        for (const values of [command.oldValues, command.newValues]) {
            yield* findPathsIn(command.object, values);
            for (const value of Object.values(values)) if (isNode(value)) yield* findPaths(value);
        }
    }
}

/** Lets the paths in objects from another project lead to the same files. They count from the folder of the project file, if it has one. */
export function followFiles(copies: QelNode, origin: string | undefined, store: ProjectStore): void {
    const isFromScrapbook = origin !== undefined && isInScrapbook(origin);
    const from = isFromScrapbook ? '' : origin && !isValidUrl(origin) ? getFolderName(origin) : undefined;
    if (from === undefined || from === store.getAbsoluteProjectFolderPath()) return;
    for (const found of findPaths(copies))
        if (isAbsolutePath(found.path) === isFromScrapbook) setPath(found, store.getFolderPathRelativeToProjectPath(resolvePath(from, found.path)));
}

/** Lets a project that moves to another folder go on with the files that it leaves behind. */
export interface FilesLeftBehind {
    /** In a copy of the project as it is now. */
    followInCopy(copy: JsonObject): void;
    /** Also in what undo and redo bring back. */
    follow(): void;
}

/** Files that come along are taken from the new folder, and what is built stays with the project. */
export async function findFilesLeftBehind(store: ProjectStore, folder: string): Promise<FilesLeftBehind> {
    const { exists } = projectFiles();
    const oldFolder = store.getAbsoluteProjectFolderPath();
    if (!oldFolder || oldFolder === folder) return { followInCopy: () => {}, follow: () => {} };
    const findNewPath = async (path: string): Promise<string> => {
        if (isAbsolutePath(path)) {
            // On another drive there was no other way to name it.
            const fromHere = isAbsolutePath(relativePath(oldFolder, path)) ? relativePath(folder, path) : path;
            return isAbsolutePath(fromHere) ? path : fromHere;
        }
        const left = resolvePath(oldFolder, path);
        const along = resolvePath(folder, path);
        return left === along || (!(await exists(along)) && (await exists(left))) ? relativePath(folder, left) || '.' : path;
    };
    const paths = [...findPaths(store.project!), ...(store.canEdit ? findPathsOfSteps(store) : [])];
    const followed = paths.filter(({ object }) => object !== store.project!.settings.build);
    const places = Array.from(new Set(followed.map(({ path }) => path)), async path => [path, await findNewPath(path)] as const);
    const newPaths = new Map(await Promise.all(places));
    const moved = followed.filter(({ path }) => newPaths.get(path) !== path);
    const isCurrent = ({ name, path }: NamedPath, holder: object | undefined) => (holder as Record<string, unknown> | undefined)?.[name] === path;
    return {
        followInCopy(copy) {
            for (const found of moved) {
                const place = getObjectPath(found.object).reduce<any>((part, step) => part?.[step], copy);
                if (found.holder === found.object && isCurrent(found, place)) place[found.name] = newPaths.get(found.path);
            }
        },
        follow() {
            for (const found of moved) if (isCurrent(found, found.holder)) setPath(found, newPaths.get(found.path)!);
        }
    };
}
