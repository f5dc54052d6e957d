import { randomUUID } from 'node:crypto';
import { cp } from 'node:fs/promises';
import { basename, join, posix, resolve } from 'node:path';
import { secondsSince } from '../../../base/common/durations.ts';
import { withTransferFolder } from './build-output.ts';
import type { Log } from './docker-command.ts';
import type { DockerJob } from './docker-job.ts';
import { type DockerProjectInfo, projectInfoMatches } from './project-info.ts';

interface Build {
    info: DockerProjectInfo;
    /** It was set up for files of these names, and has only to compile. */
    isConfigured: boolean;
    /** Without a mistake. */
    isCompiled: boolean;
}

/** What is sure of the volume. */
interface KnownVolume {
    /** No other project has compiled files in it. */
    projectPath: string;
    /** From which the next one can go on. Absent after one that was interrupted while it copied or compiled. */
    lastBuild?: Build;
}

let volume: KnownVolume | undefined;

export const rememberBuild = (lastBuild: Build): void => void (volume = { projectPath: lastBuild.info.projectPath, lastBuild });

/** Another user of the computer can have the same volume, and may have built, or emptied it, since. So it has a mark of whoever built last. */
const OWNER = randomUUID();
const MARK = '/project/.built-by';
const TAKE = `printf %s "$0" > ${MARK}`;
const IS_TAKEN = `test "$(cat ${MARK})" = "$0"`;
const IS_FREE = `test ! -e /project/build || ${IS_TAKEN}`;

/** Takes up the volume as this project has left it, and answers false when something of another one is compiled there. A build that is no ground to go on from is forgotten. */
export async function takeUpVolume(info: DockerProjectInfo, job: DockerJob): Promise<boolean> {
    const { projectPath } = info;
    if (volume?.projectPath !== projectPath) return false;
    if (!volume.lastBuild || !canGoOn(volume.lastBuild, info, job.log)) {
        volume = { projectPath };
        // The container would have to go again when there is another image.
        await job.buildImage();
    }
    return (await job.runInside(['sh', '-c', volume.lastBuild ? IS_TAKEN : IS_FREE, OWNER], 'silent')).success;
}

function canGoOn({ info: lastProjectInfo, isCompiled }: Build, info: DockerProjectInfo, log: Log): boolean {
    if (!projectInfoMatches(lastProjectInfo, info)) return false;
    // The same files would make the same mistake again, if nothing else changes.
    if (isCompiled || !compareFiles(lastProjectInfo.fileManifest, info.fileManifest).isNone) return true;
    log('No file changes since the build that failed.');
    return false;
}

/** Runs a command that leaves nothing compiled in the volume. The project is the one that asks for it. */
async function clean(projectPath: string, job: DockerJob, command: string[], failure: string): Promise<void> {
    volume = undefined;
    await job.buildImage();
    await job.mustRunInside(command, failure);
    volume = { projectPath };
}

/** Removes what was compiled. */
export async function cleanBuild(projectPath: string, job: DockerJob): Promise<void> {
    const start = performance.now();
    job.log('=== Clean Build Directory ===');
    job.log('Removing build directory...');
    await clean(projectPath, job, ['rm', '-rf', MARK, '/project/build'], 'Clean build failed');
    job.log(`Build directory cleaned in ${secondsSince(start)}s!`, 'success');
}

/** What says that the rest is whole goes first: this can be stopped halfway. */
const EMPTY = `cd /project && rm -f ${MARK} .git/config && find . -mindepth 1 -delete`;

/** Empties the volume. */
export async function cleanAll(projectPath: string, job: DockerJob): Promise<void> {
    const start = performance.now();
    job.log('=== Clean All ===');
    job.log('Removing all contents from /project directory...');
    await clean(projectPath, job, ['sh', '-c', EMPTY], 'Clean all failed');
    job.log(`Project directory cleaned in ${secondsSince(start)}s. Next build will start from scratch.`, 'success');
}

export interface SetupResult {
    /** The same files are compiled as the last time, with the same settings. */
    skipEmcmakeCmake: boolean;
}

/** Removes "$0" and what else is named, each by its path in the sources. */
const REMOVE = 'cd /project/src && rm -f -- "$0" "$@"';
/** Copied files keep their dates, and the compiler would find them unchanged. */
const REFRESH = 'cd /project/src && touch -c -- "$0" "$@"';
const REFRESH_SOURCES = String.raw`find /project/src -type f \( -name '*.cpp' -o -name '*.c' -o -name '*.h' \) -exec touch {} +`;

/**
 * Makes the sources those of a commit. What belongs to the repository, LVGL among it, has versions of its own. Any of these scripts can be
 * stopped at any moment, so the sources count as whole only while they have a mark with the address of their repository, "$0".
 */
const CHECK_OUT = `# The simulator's sources
check_out() {
    git config --unset simulator.complete
    git reset --quiet --hard "$1" && git submodule --quiet sync --recursive && git submodule update --init --recursive --force && git config simulator.complete "$0"
}`;
/** Succeeds if the sources are there and whole. What an interrupted command has left is completed, mostly without the network. */
const IS_CLONED = `${CHECK_OUT}
cd /project && test "$(git config remote.origin.url)" = "$0" && find .git -name '*.lock' -delete && { test "$(git config simulator.complete)" = "$0" || check_out HEAD; }`;
/** Fails with the sources as they were. */
const UPDATE = `${CHECK_OUT}
cd /project && before=$(git rev-parse HEAD) && git fetch --quiet --prune && after=$(git rev-parse '@{upstream}') || exit
test "$after" = "$before" || check_out "$after" || { check_out "$before"; exit 1; }`;
/** What is there goes when the new sources have come: the address may be mistyped. */
const CLONE = `cd /project && rm -rf .arriving && git clone --recursive -- "$0" .arriving && rm -f .git/config &&
find . -mindepth 1 -maxdepth 1 ! -name .arriving -exec rm -rf {} + && find .arriving -mindepth 1 -maxdepth 1 -exec mv -t . {} + && rmdir .arriving && git config simulator.complete "$0"`;

/** Names go to a script in portions: systems limit the length of a command. */
const PORTION = 200;

/** Brings the volume up to date: only what has changed, when the last build left it whole. */
export async function setupProject(info: DockerProjectInfo, job: DockerJob): Promise<SetupResult> {
    const { log } = job;
    log('=== Step 1/3: Setup ===');
    job.throwIfAborted();
    const lastBuild = volume?.lastBuild;
    volume = { projectPath: info.projectPath };
    if (lastBuild) {
        log('Project configuration unchanged, performing incremental update...');
        log(`LVGL version: ${info.lvglVersion}`);
        return incrementalSetup(info, lastBuild, job);
    }
    await fullSetup(info, job);
    return { skipEmcmakeCmake: false };
}

async function fullSetup(info: DockerProjectInfo, job: DockerJob): Promise<void> {
    const start = performance.now();
    const { log } = job;
    log('Performing full setup...');
    await job.buildImage();
    await getSources(info.repository, job);
    await job.mustRunInside(['sh', '-c', TAKE, OWNER], 'Failed to mark the sources', 'silent');

    log('Updating build files...');
    await job.mustRunInside(['sh', '-c', 'rm -rf /project/src && mkdir -p /project/src'], 'Failed to copy build destination directory');
    const folder = resolve(info.uiDir);
    log(`Copying ${folder} to container...`);
    // What the folder holds, not the folder itself.
    await job.mustRun(['cp', `${folder}/.`, `${await job.getContainer()}:/project/src/`], 'Failed to copy build destination directory');
    await job.runInside(['sh', '-c', REFRESH_SOURCES]);
    if (info.fonts.length > 0) await copyFonts(info, job);
    log(`Setup completed successfully in ${secondsSince(start)}s!`, 'success');
}

/** Those of the simulator itself. */
async function getSources(repository: string, job: DockerJob): Promise<void> {
    const { log } = job;
    log('Cleaning src directory...');
    await job.runInside(['rm', '-rf', '/project/src'], 'silent');
    log('Checking if project is already set up...');
    const isCloned = async () => (await job.runInside(['sh', '-c', IS_CLONED, repository], 'silent')).success;
    if (await isCloned()) {
        log('Project already exists in Docker volume. Checking for updates...');
        log('Pulling latest changes...');
        const { success } = await job.runInside(['sh', '-c', UPDATE, repository]);
        job.throwIfAborted();
        if (success) return log('Latest changes pulled successfully.', 'success');
        if (await isCloned()) return log('Git pull failed, continuing with existing code...', 'warning');
    }
    job.throwIfAborted();
    log('First-time setup: Cloning repository...');
    log('Note: This can take several minutes, especially while cloning the LVGL submodule.');
    await job.mustRunInside(['sh', '-c', CLONE, repository], 'Git clone failed');
    log('Repository cloned successfully.', 'success');
}

async function copyFonts({ fonts }: DockerProjectInfo, job: DockerJob): Promise<void> {
    const { log } = job;
    log(`Copying ${fonts.length} font(s) to container...`);
    for (const { localPath, targetPath } of fonts) {
        const name = basename(localPath);
        log(`Copying font: ${name}`);
        const target = `/project${targetPath}`;
        await job.runInside(['mkdir', '-p', posix.dirname(target)]);
        await job.mustRun(['cp', resolve(localPath), `${await job.getContainer()}:${target}`], `Failed to copy font file: ${name}`);
    }
    const manifest = fonts.map(({ targetPath }) => targetPath).join('\n');
    await job.mustRunInside(['sh', '-c', 'printf %s "$0" > /project/fonts.txt', manifest], 'Failed to write the list of fonts');
    log('Fonts manifest created: /project/fonts.txt', 'success');
}

type Manifest = DockerProjectInfo['fileManifest'];

function compareFiles(before: Manifest, now: Manifest) {
    const added = [...now.keys()].filter(file => !before.has(file));
    const modified = [...now.keys()].filter(file => before.has(file) && before.get(file) !== now.get(file));
    const deleted = [...before.keys()].filter(file => !now.has(file));
    return { added, modified, deleted, isNone: added.length + modified.length + deleted.length === 0 };
}

async function incrementalSetup(info: DockerProjectInfo, { info: lastProjectInfo, isConfigured }: Build, job: DockerJob): Promise<SetupResult> {
    const start = performance.now();
    const { log } = job;
    const { added, modified, deleted, isNone } = compareFiles(lastProjectInfo.fileManifest, info.fileManifest);
    const copied = [...added, ...modified];
    if (isNone) {
        log('No file changes detected, skipping setup.', 'success');
        return { skipEmcmakeCmake: isConfigured };
    }
    log(`Detected changes: ${added.length} added, ${modified.length} modified, ${deleted.length} deleted`);
    tellFiles('Added', added, log);
    tellFiles('Modified', modified, log);
    tellFiles('Deleted', deleted, log);
    if (deleted.length > 0) {
        log(`Removing ${deleted.length} deleted file(s)...`);
        await runWith(REMOVE, deleted, 'Failed to remove deleted files', job);
    }
    if (copied.length > 0) {
        log(`Copying ${copied.length} added/modified file(s)...`);
        await copyFiles(copied, info, job);
        log(`Updating timestamps on ${copied.length} file(s)...`);
        await runWith(REFRESH, copied, 'Failed to update timestamps', job);
    }
    log(`Incremental setup completed in ${secondsSince(start)}s!`, 'success');
    const skipEmcmakeCmake = isConfigured && added.length + deleted.length === 0;
    if (skipEmcmakeCmake) log('Only file modifications detected, build will skip CMake reconfiguration');
    return { skipEmcmakeCmake };
}

/** In one step: Docker takes a tenth of a second for each, and a project can have hundreds. */
async function copyFiles(files: readonly string[], { projectPath, uiDir }: DockerProjectInfo, job: DockerJob): Promise<void> {
    await withTransferFolder(projectPath, async folder => {
        for (const file of files) {
            await cp(join(uiDir, file), join(folder, file)).catch(error => {
                throw new Error(`Failed to copy file: ${file}`, { cause: error });
            });
        }
        await job.mustRun(['cp', `${folder}/.`, `${await job.getContainer()}:/project/src/`], 'Failed to copy files');
    });
}

function tellFiles(what: string, files: readonly string[], log: Log): void {
    if (files.length > 0) log(`${what} files: ${files.join(', ')}`);
}

/** Runs a script in the container that takes names of files. */
async function runWith(script: string, names: readonly string[], failure: string, job: DockerJob): Promise<void> {
    for (let start = 0; start < names.length; start += PORTION)
        await job.mustRunInside(['sh', '-c', script, ...names.slice(start, start + PORTION)], failure, 'silent');
}
