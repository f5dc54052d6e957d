import { mkdir, readdir, readFile, stat } from 'node:fs/promises';
import { homedir } from 'node:os';
import { dirname, join, resolve } from 'node:path';
import { getFileName } from '../../../base/common/file-names.ts';
import { fileExists, getTempDirPath } from '../../../base/node/files.ts';
import { writeFileSafely } from '../../../base/node/safe-write.ts';
import { type FolderEntry, type FolderListing, type FolderPlace, filesService, SAVE_FILE } from '../../common/files/files-service.ts';
import type { PageConnection, Pages } from '../messages/pages.ts';
import type { HttpRoutes } from '../server/routes.ts';
import { findWindowsPlaces } from './windows-places.ts';

/** In bytes. */
const MAX_TEXT_LENGTH = 16 << 20;

/** Lets the application's own file dialogs see the folders of this machine, and pages save there. */
export function serveFiles(pages: Pages, routes: HttpRoutes): void {
    pages.serve(filesService, {
        list: (_, path) => listFolder(path),
        createFolder: (_, path) => createFolder(path),
        exists: (_, path) => fileExists(path),
        places: () => listPlaces(),
        readText: (_, path) => readText(path),
        placeForCopy
    });
    routes.post(SAVE_FILE, async ({ query, body }) => {
        try {
            await writeFileSafely(query.get('path') ?? '', body.iterator({ destroyOnReturn: false }), { replacesLink: query.has('replacesLink') });
        } finally {
            // When it can't be written, the page gets to know why after it has sent the rest.
            body.resume();
        }
        return { type: 'text/plain', body: '' };
    });
}

async function readText(path: string): Promise<string> {
    const { size } = await stat(path);
    if (size > MAX_TEXT_LENGTH) throw new Error(`"${path}" is too long to be a text that was written by hand.`);
    return readFile(path, 'utf8');
}

async function placeForCopy(page: PageConnection, name: string): Promise<string> {
    const { path: folder, remove } = await getTempDirPath();
    page.own(() => void remove().catch(error => console.error(`The copy of "${name}" is still there:`, error)));
    return join(folder, getFileName(name));
}

async function createFolder(path: string): Promise<void> {
    const noRight = `You have no right to make a folder in "${dirname(path)}".`;
    await mkdir(path).catch(explain(`The folder "${path}" can't be made`, { EEXIST: `"${path}" exists already.`, EACCES: noRight, EPERM: noRight }));
}

async function listFolder(path: string): Promise<FolderListing> {
    const folder = resolve(path || homedir());
    const noRight = `You have no right to see the folder "${folder}".`;
    const reasons = { ENOENT: `The folder "${folder}" doesn't exist.`, ENOTDIR: `"${folder}" is not a folder.`, EACCES: noRight, EPERM: noRight };
    const names = await readdir(folder).catch(explain(`The folder "${folder}" can't be read`, reasons));
    const entries = await Promise.all(names.map(name => toEntry(folder, name)));
    const parent = dirname(folder);
    return { path: folder, ...(parent !== folder && { parent }), entries: entries.filter(entry => entry !== undefined) };
}

/** Links are shown as what they lead to; a broken one is left out, and so is a pipe or device, whose reading may never end. */
async function toEntry(folder: string, name: string): Promise<FolderEntry | undefined> {
    try {
        const info = await stat(join(folder, name));
        if (!info.isDirectory() && !info.isFile()) return;
        return { name, isFolder: info.isDirectory(), size: info.size, modified: info.mtimeMs };
    } catch {
        return;
    }
}

async function listPlaces(): Promise<FolderPlace[]> {
    const home = homedir();
    const windows = process.platform === 'win32' ? findWindowsPlaces() : undefined;
    const places: FolderPlace[] = [
        { name: 'Home', path: home, icon: 'material:home' },
        { name: 'Desktop', path: windows?.desktop ?? join(home, 'Desktop'), icon: 'material:desktop_windows' },
        { name: 'Documents', path: windows?.documents ?? join(home, 'Documents'), icon: 'material:description' },
        { name: 'Downloads', path: join(home, 'Downloads'), icon: 'material:download' }
    ];
    if (windows) return [...places, ...windows.drives.map(path => ({ name: path.slice(0, 2), path, icon: 'material:storage' }))];
    const present = await Promise.all(places.map(({ path }) => fileExists(path)));
    return [...places.filter((_, i) => present[i]), { name: 'Computer', path: '/', icon: 'material:storage' }];
}

/** Fails with what the user can make something of: one of the reasons, by the code of the error, or the usual text and the error's own. */
const explain =
    (usual: string, reasons: Record<string, string>) =>
    (error: NodeJS.ErrnoException): never => {
        throw new Error(reasons[error.code ?? ''] ?? `${usual}: ${error.message}`);
    };
