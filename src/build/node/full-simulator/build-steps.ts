/*
 * Does the last two of the three steps that make a project's page with Docker: it compiles in the
 * volume, then copies the result out of /project/build to a folder beside the project. The
 * compiling must have succeeded before anything is extracted. The extraction also notes which
 * project the page is for, and hasBuildOutput compares that note before a page is shown.
 */
import { existsSync, lstatSync } from 'node:fs';
import { stat, writeFile } from 'node:fs/promises';
import { basename, join } from 'node:path';
import { secondsSince } from '../../../base/common/durations.ts';
import { readForeignFile, removeFolder, renameFile } from '../../../base/node/files.ts';
import { getBuildOutputPath, withTransferFolder } from './build-output.ts';
import type { DockerJob } from './docker-job.ts';
import type { DockerProjectInfo } from './project-info.ts';
import type { SetupResult } from './setup-volume.ts';

const REQUIRED_FILES = ['index.html', 'index.js', 'index.wasm'];
const OPTIONAL_FILE = 'index.data';

/** Names the project file whose page it is: others may stand beside it. */
const OWNER_FILE = 'project.txt';
const LONGEST_NAME = 4096;

/** Whether a folder holds a page of this project that can be shown. */
export async function hasBuildOutput(folder: string, projectPath: string): Promise<boolean> {
    // It may have come with a stranger's project, and lead anywhere: the page could read what is there.
    if (lstatSync(folder, { throwIfNoEntry: false })?.isSymbolicLink()) return false;
    if (!REQUIRED_FILES.every(name => existsSync(join(folder, name)))) return false;
    // Only the file name is compared, not the folder, so a project can be moved together with its
    // page. An owner file that can't be read counts as empty and fits no project.
    const owner = join(folder, OWNER_FILE);
    // Older pages don't say it.
    return !existsSync(owner) || (await readForeignFile(owner, LONGEST_NAME).catch(() => '')).toString() === basename(projectPath);
}

/** Compiles all in the volume. */
export async function buildProject(info: DockerProjectInfo, { skipEmcmakeCmake }: SetupResult, job: DockerJob): Promise<void> {
    const start = performance.now();
    const { log } = job;
    const { lvglVersion, displayWidth, displayHeight, fonts, encoderGroup, keyboardGroup } = info;
    log('=== Step 2/3: Build ===');
    job.throwIfAborted();
    log(`Starting build (LVGL ${lvglVersion}, ${displayWidth}x${displayHeight})...`);
    if (skipEmcmakeCmake) log('Build will skip CMake reconfiguration (incremental build)');
    // What isn't set gives no option at all: an encoderGroup "main" becomes
    // --encoder-group=groups.main, and none leaves it out. fonts.txt is only named here, so it
    // must be in the volume already.
    const options = [
        `--lvgl=${lvglVersion}`,
        `--display-width=${displayWidth}`,
        `--display-height=${displayHeight}`,
        ...(skipEmcmakeCmake ? ['--skip-emcmake-cmake'] : []),
        ...(fonts.length > 0 ? ['--fonts=/project/fonts.txt'] : []),
        ...(encoderGroup ? [`--encoder-group=groups.${encoderGroup}`] : []),
        ...(keyboardGroup ? [`--keyboard-group=groups.${keyboardGroup}`] : [])
    ];
    await job.mustRunInside(['./build.sh', ...options], 'Build failed');
    log(`Build completed successfully in ${secondsSince(start)}s!`, 'success');
}

/** Copies the page out of the volume. The one before stays until the new one is whole. */
export async function extractBuild(projectPath: string, job: DockerJob): Promise<void> {
    const start = performance.now();
    const { log } = job;
    const folder = getBuildOutputPath(projectPath);
    log('=== Step 3/3: Extract ===');
    job.throwIfAborted();
    log(`Output path: ${folder}`);
    await withTransferFolder(projectPath, async arriving => {
        log('Extracting build files from Docker volume...');
        for (const name of [...REQUIRED_FILES, OPTIONAL_FILE]) await extractFile(name, arriving, job);
        await writeFile(join(arriving, OWNER_FILE), basename(projectPath));
        log('Cleaning output directory...');
        // The old page goes only now, when every file has arrived. It has to go first, as a folder
        // can't be renamed onto one that holds files. The clean-up of withTransferFolder then
        // finds nothing to remove, which it allows.
        await removeFolder(folder);
        await renameFile(arriving, folder);
    });
    log(`Build files extracted successfully in ${secondsSince(start)}s!`, 'success');
}

async function extractFile(name: string, folder: string, job: DockerJob): Promise<void> {
    const path = `/project/build/${name}`;
    if (name === OPTIONAL_FILE && !(await job.runInside(['test', '-f', path], 'silent')).success) {
        // An aborted job also answers without success. Unless it throws here, the log would call
        // the file missing.
        job.throwIfAborted();
        job.log(`${name} not found (optional file, skipping)`);
        return;
    }
    const target = join(folder, name);
    await job.mustRun(['cp', `${await job.getContainer()}:${path}`, target], `Failed to extract ${name}`);
    job.log(`Extracted ${name}: ${(await stat(target)).size} bytes`);
}
