import { existsSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join, sep } from 'node:path';
import { findRealPath, isGitsOwn, isInside } from '../../base/node/paths-inside.ts';
import { isAgreed, rememberAgreement } from '../../platform/node/agreements.ts';
import type { BuildFolders } from '../common/build-folder.ts';
import { openBuildFolder, readFlowEngine } from './build-folders.ts';

const BUILD_FOLDER = 'build folder';

/** The folders on this computer. A project may write beside itself, and where the user has agreed to it. */
export const buildFolders: BuildFolders = {
    async findUnexpected(path, projectPath) {
        const file = findFileOnWay(path);
        if (file !== undefined) throw new Error(`Can't build into "${path}": ${file === path ? 'that' : `"${file}"`} is a file, not a folder`);
        const place = findRealPath(path);
        // What stands in there can name programs that git runs.
        if (place.split(sep).some(isGitsOwn)) throw new Error(`"${place}" is git's own folder`);
        const project = findRealPath(projectPath);
        const isOwn = !holdsAll(dirname(project)) && isInside(dirname(project), place);
        return isOwn || (await isAgreed(BUILD_FOLDER, project, place)) ? undefined : place;
    },
    expect: (folder, projectPath) => rememberAgreement(BUILD_FOLDER, findRealPath(projectPath), folder),
    open: openBuildFolder,
    readFlowEngine
};

/**
 * Nobody can be asked on the command line, and builds there must go on: a repository holds the project and the firmware around it, and all
 * of it comes from one place.
 */
export const commandLineFolders: BuildFolders = {
    ...buildFolders,
    async findUnexpected(path, projectPath) {
        const place = await buildFolders.findUnexpected(path, projectPath);
        const repository = findRepository(dirname(findRealPath(projectPath)));
        return place !== undefined && repository !== undefined && isInside(repository, place) ? undefined : place;
    }
};

/** What stands where a folder should be, or one around it. */
function findFileOnWay(path: string): string | undefined {
    try {
        return statSync(path).isDirectory() ? undefined : path;
    } catch {
        return path === dirname(path) ? undefined : findFileOnWay(dirname(path));
    }
}

function findRepository(folder: string): string | undefined {
    if (holdsAll(folder)) return undefined;
    return existsSync(join(folder, '.git')) ? folder : findRepository(dirname(folder));
}

/** The user's own folder, or one around it: that a project lies there says nothing of what belongs to it. */
const holdsAll = (folder: string): boolean => folder === dirname(folder) || isInside(folder, findRealPath(homedir()));
