import { createHash } from 'node:crypto';
import { statSync } from 'node:fs';
import { basename, dirname, sep } from 'node:path';
import { readForeignFile } from '../../base/node/files.ts';
import { findRealPath, isGitsOwn, isInside } from '../../base/node/paths-inside.ts';
import { runGit } from '../../platform/node/git.ts';
import { agreeForProject, isAgreedForProject, isOwnProject } from '../../project/node/project-agreements.ts';
import { findRepository, holdsAll } from '../../project/node/repositories.ts';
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
        const isWhole = place === folder && use !== 'build folder';
        const isOwn = !holdsAll(folder) && isInside(folder, place) && (!isWhole || (use === 'help folder' && (await isOwnProject(project))));
        return isOwn || (await isAgreedForProject(use, project, place)) ? undefined : place;
    },
    expect: (place, projectPath, use) => agreeForProject(use, findRealPath(projectPath), place),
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
    },
    open: (path, projectPath) => openBuildFolder(path, projectPath, isCommitted)
};

/** Whether git can give back what a file holds now. */
async function isCommitted(path: string): Promise<boolean> {
    // A program ends although git works: nobody but a window waits for that.
    const waiting = setInterval(() => {}, 1 << 30);
    try {
        const [entry = ''] = (await runGit(['ls-tree', '-z', 'HEAD', '--', basename(path)], { folder: dirname(path), patience: 30_000 })).split('\0');
        const id = /^100\d+ blob ([0-9a-f]+)\t/.exec(entry)?.[1];
        const content = await readForeignFile(path);
        return id === createHash(id?.length === 64 ? 'sha256' : 'sha1').update(`blob ${content.length}\0`).update(content).digest('hex');
    } catch {
        return false;
    } finally {
        clearInterval(waiting);
    }
}

/** What stands where a folder should be, or one around it. */
function findFileOnWay(path: string): string | undefined {
    try {
        return statSync(path).isDirectory() ? undefined : path;
    } catch {
        return path === dirname(path) ? undefined : findFileOnWay(dirname(path));
    }
}
