import { createHash } from 'node:crypto';
import { createReadStream, existsSync, statSync } from 'node:fs';
import { readdir } from 'node:fs/promises';
import { basename, join, posix } from 'node:path';
import { pipeline } from 'node:stream/promises';
import { objectEqual } from '../../../base/common/objects.ts';
import type { SimulatorProject } from '../../common/full-simulator/full-simulator-service.ts';
import { BUILD_OUTPUT } from './build-output.ts';
import type { Log } from './docker-command.ts';

/** A project as the simulator is built for it. */
export interface DockerProjectInfo extends SimulatorProject {
    projectPath: string;
    /** Where the simulator's own sources come from. */
    repository: string;
    /** Of the contents of `fonts`, in their order. */
    fontDigests: string[];
    /** The digest of each generated file, by its path in `uiDir` with "/" between folders. */
    fileManifest: ReadonlyMap<string, string>;
}

/** What the simulator's sources know older projects as. */
const REPLACED_VERSIONS: Record<string, string> = { '8.3': '8.4.0', '8.3.0': '8.4.0', '9.0': '9.2.2', '9.0.0': '9.2.2' };

export async function buildProjectInfo(project: SimulatorProject, projectPath: string, repository: string, log: Log): Promise<DockerProjectInfo> {
    const { lvglVersion: version, uiDir } = project;
    if (!version) throw new Error('LVGL version not specified in project settings');
    const lvglVersion = REPLACED_VERSIONS[version] ?? version;
    if (lvglVersion !== version) log(`LVGL version ${version} mapped to ${lvglVersion}`);
    if (!existsSync(uiDir)) throw new Error(`Build destination directory not found at: ${uiDir}`);

    const [displayWidth, displayHeight] = [project.displayWidth || 800, project.displayHeight || 480];
    const fonts = findFonts(project, log);
    const fontDigests = await Promise.all(fonts.map(({ localPath }) => calculateFileHash(localPath)));
    const info = { ...project, projectPath, repository, lvglVersion, displayWidth, displayHeight, fonts, fontDigests };
    if (info.encoderGroup) log(`Encoder group: ${info.encoderGroup}`);
    if (info.keyboardGroup) log(`Keyboard group: ${info.keyboardGroup}`);
    log(`Detected project: LVGL ${lvglVersion} (${info.flowSupport ? 'with' : 'no'} flow support)`, 'success');
    log(`Display: ${info.displayWidth}x${info.displayHeight}`);
    log(`UI directory: ${uiDir}`);
    log('Building file manifest...');
    const fileManifest = await buildFileManifest(uiDir);
    log(`Tracked ${fileManifest.size} source file(s)`);
    return { ...info, fileManifest };
}

function findFonts({ fonts }: SimulatorProject, log: Log): SimulatorProject['fonts'] {
    const found = fonts.flatMap(({ localPath, targetPath }) => {
        // A folder would be copied whole.
        if (!statSync(localPath, { throwIfNoEntry: false })?.isFile()) {
            log(`Warning: Font file not found: ${localPath}`, 'warning');
            return [];
        }
        log(`Found FreeType font: ${basename(localPath)} -> ${targetPath}`);
        // What is relative there begins at the root, too, and nothing leads out of it.
        return [{ localPath, targetPath: posix.join('/', targetPath) }];
    });
    if (found.length > 0) log(`Total FreeType fonts to include: ${found.length}`, 'success');
    return found;
}

/** Whether two projects differ in nothing but the contents of their generated files. */
export function projectInfoMatches(last: DockerProjectInfo, current: DockerProjectInfo): boolean {
    const withoutFiles = ({ fileManifest: _, ...settings }: DockerProjectInfo) => settings;
    return objectEqual(withoutFiles(last), withoutFiles(current));
}

export async function buildFileManifest(folder: string): Promise<Map<string, string>> {
    const manifest = new Map<string, string>();
    const walk = async (path: string): Promise<void> => {
        for (const entry of await readdir(join(folder, path), { withFileTypes: true })) {
            const inside = posix.join(path, entry.name);
            // A project that is built into its own folder has it there.
            if (inside.startsWith(BUILD_OUTPUT)) continue;
            if (entry.isDirectory()) await walk(inside);
            else if (entry.isFile()) manifest.set(inside, await calculateFileHash(join(folder, inside)));
        }
    };
    await walk('');
    return manifest;
}

async function calculateFileHash(path: string): Promise<string> {
    const hash = createHash('md5');
    await pipeline(createReadStream(path), hash);
    return hash.digest('hex');
}
