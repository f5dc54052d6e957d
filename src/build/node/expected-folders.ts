import { existsSync, statSync } from 'node:fs';
import { homedir } from 'node:os';
import { dirname, join, sep } from 'node:path';
import { findRealPath, isGitsOwn, isInside } from '../../base/node/paths-inside.ts';
import { isAgreed, rememberAgreement } from '../../platform/node/agreements.ts';
import type { BuildFolders } from '../common/build-folder.ts';
import { openBuildFolder, readFlowEngine } from './build-folders.ts';

/** The folders on this computer. A project may use what lies beside itself, and what the user has agreed to. */
export const buildFolders: BuildFolders = {
    async findUnexpected(path, projectPath, use) {
        const file = use === 'build folder' ? findFileOnWay(path) : undefined;
        if (file !== undefined) throw new Error(`Can't build into "${path}": ${file === path ? 'that' : `"${file}"`} is a file, not a folder`);
        const place = findRealPath(path);
        // What stands in there can name programs that git runs, and hold passwords.
        if (place.split(sep).some(isGitsOwn)) throw new Error(`"${place}" is git's own folder`);
        const project = findRealPath(projectPath);
        const folder = dirname(project);
        // All that lies beside a project, as among downloads, may be another's.
        const isOwn = !holdsAll(folder) && isInside(folder, place) && (use === 'build folder' || place !== folder);
        return isOwn || (await isAgreed(use, project, place)) ? undefined : place;
    },
    expect: (place, projectPath, use) => rememberAgreement(use, findRealPath(projectPath), place),
    open: openBuildFolder,
    readFlowEngine
};

/**
 * Nobody can be asked on the command line, and builds there must go on: a repository holds the project and the firmware around it, and all
 * of it comes from one place.
 */
export const commandLineFolders: BuildFolders = {
    ...buildFolders,
    async findUnexpected(path, projectPath, use) {
        const place = await buildFolders.findUnexpected(path, projectPath, use);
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
