import { rmSync } from 'node:fs';
import { mkdir, readdir } from 'node:fs/promises';
import { basename, dirname, join, relative } from 'node:path';
import { fileExists, makeFolder, removeFolder, renameFile } from '../../base/node/files.ts';
import { randomText } from '../../base/node/random-text.ts';

const siblingOf = (target: string, mark: string) => join(dirname(target), `.${basename(target).slice(0, 40)}-${mark}-${randomText(6, 'hex')}`);

/** Those that are not in their place yet. Who ends the application meanwhile doesn't find them later. */
const growing = new Set<string>();
process.on('exit', () => {
    for (const path of growing) {
        try {
            rmSync(path, { recursive: true, force: true, maxRetries: 5 });
        } catch (error) {
            console.error(`"${path}" is still there:`, error);
        }
    }
});

/** A folder that grows beside its place, so that nothing in that place changes before everything is there. */
export class NewFolder {
    private constructor(
        readonly path: string,
        readonly target: string
    ) {
        growing.add(path);
    }

    /** For a whole folder: it will stand alone in its place. */
    static async beside(target: string): Promise<NewFolder> {
        await makeFolder(dirname(target));
        const folder = new NewFolder(siblingOf(target, 'new'), target);
        await mkdir(folder.path);
        return folder;
    }

    /** For files that may join others. The folder above an existing one may belong to somebody else. */
    static async forFiles(target: string): Promise<NewFolder> {
        if (!(await fileExists(target))) return NewFolder.beside(target);
        const folder = new NewFolder(siblingOf(join(target, 'files'), 'new'), target);
        await mkdir(folder.path);
        return folder;
    }

    /** Brings the files to the target. What stands there under their names is replaced. */
    async moveFiles(): Promise<void> {
        if (!(await fileExists(this.target))) return this.#takePlace();
        for (const entry of await readdir(this.path, { recursive: true, withFileTypes: true })) {
            if (entry.isDirectory()) continue;
            const file = relative(this.path, join(entry.parentPath, entry.name));
            await makeFolder(dirname(join(this.target, file)));
            await renameFile(join(this.path, file), join(this.target, file));
        }
        await this.remove();
    }

    /** Takes the place of whatever is there, which is back when that fails. */
    async replaceTarget(): Promise<void> {
        if (!(await fileExists(this.target))) return this.#takePlace();
        const old = siblingOf(this.target, 'old');
        await renameFile(this.target, old);
        try {
            await this.#takePlace();
        } catch (error) {
            await renameFile(old, this.target);
            throw error;
        }
        // The new one is there; what can't be removed of the old one is no failure.
        await removeFolder(old).catch(error => console.error(`"${old}" is still there:`, error));
    }

    async remove(): Promise<void> {
        await removeFolder(this.path);
        growing.delete(this.path);
    }

    async #takePlace(): Promise<void> {
        await renameFile(this.path, this.target);
        growing.delete(this.path);
    }
}
