import { readFile, realpath, stat, unlink } from 'node:fs/promises';
import { dirname, isAbsolute, join, relative, sep } from 'node:path';
import { takeExclusively } from '../../base/node/exclusive.ts';
import { makeFolder, writeBinaryData, writeTextFile } from '../../base/node/files.ts';
import type { BuildFolder, BuildFolders } from '../common/build-folder.ts';

/** Lists what the last build has written. */
const MANIFEST = '.qel-project-build';

export const buildFolders: BuildFolders = {
    async open(path) {
        await makeFolder(path);
        const folder = await realpath(path);
        const release = await takeExclusively(`build ${folder}`);
        return new LocalBuildFolder(folder, release);
    }
};

class LocalBuildFolder implements BuildFolder {
    /** Paths from the folder, in the form of the manifest. */
    private readonly written = new Set<string>();
    private work: Promise<unknown> = Promise.resolve();

    constructor(
        private readonly folder: string,
        private readonly giveBack: () => Promise<void>
    ) {}

    /** Whoever builds can go at any time. What it has begun comes to its end before the next build begins. */
    async release(): Promise<void> {
        await this.work.catch(() => {});
        await this.giveBack();
    }

    write(path: string, content: string | Uint8Array): Promise<void> {
        const work = this.writeFile(path, content);
        this.work = work;
        return work;
    }

    finish(): Promise<string[]> {
        const work = this.deleteOrphans();
        this.work = work;
        return work;
    }

    private async writeFile(path: string, content: string | Uint8Array): Promise<void> {
        const target = join(this.folder, path);
        await writeIfChanged(target, content);
        this.written.add(relative(this.folder, target).replaceAll(sep, '/'));
    }

    private async deleteOrphans(): Promise<string[]> {
        const deleted: string[] = [];
        for (const entry of await this.readManifest()) if (!this.written.has(entry) && (await this.deleteOrphan(entry))) deleted.push(entry);
        const files = [...this.written].sort();
        await writeIfChanged(join(this.folder, MANIFEST), JSON.stringify({ files }, undefined, 2));
        return deleted;
    }

    /** One that can't be read lists nothing: then nothing is deleted. */
    private async readManifest(): Promise<string[]> {
        try {
            const { files } = JSON.parse(await readFile(join(this.folder, MANIFEST), 'utf8'));
            return Array.isArray(files) ? files.filter(file => typeof file === 'string') : [];
        } catch {
            return [];
        }
    }

    /** Only a file of this folder, and none that was just written under another name, as where letter case doesn't count. */
    private async deleteOrphan(entry: string): Promise<boolean> {
        const path = join(this.folder, entry);
        try {
            if (isAbsolute(entry) || !isInside(this.folder, path) || !isInside(this.folder, await realpath(dirname(path)))) return false;
            const identity = await identify(path);
            for (const other of this.written) if ((await identify(join(this.folder, other))) === identity) return false;
            await unlink(path);
            return true;
        } catch {
            // It has gone already, or the user has put something else there.
            return false;
        }
    }
}

function isInside(folder: string, path: string): boolean {
    const way = relative(folder, path);
    return way !== '..' && !way.startsWith(`..${sep}`) && !isAbsolute(way);
}

async function identify(path: string): Promise<string> {
    const { dev, ino } = await stat(path, { bigint: true });
    return `${dev} ${ino}`;
}

/** What depends on a file is not to be built again for nothing. */
async function writeIfChanged(path: string, content: string | Uint8Array): Promise<void> {
    const bytes = typeof content === 'string' ? Buffer.from(content) : content;
    const existing = await readOfSize(path, bytes.length);
    if (existing?.equals(bytes)) return;
    await (typeof content === 'string' ? writeTextFile(path, content) : writeBinaryData(path, content));
}

/** The content of a file that has this size. */
async function readOfSize(path: string, size: number): Promise<Buffer | undefined> {
    try {
        return (await stat(path)).size === size ? await readFile(path) : undefined;
    } catch {
        return undefined;
    }
}
