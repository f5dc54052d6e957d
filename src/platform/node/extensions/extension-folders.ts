import { existsSync } from 'node:fs';
import { mkdir, readdir } from 'node:fs/promises';
import { basename, dirname, join } from 'node:path';
import { guid } from '../../../base/common/guid.ts';
import { readJsObjectFromFile, removeFolder, renameFile, writeJsObjectToFile } from '../../../base/node/files.ts';

/** A folder of this name takes no part any more, and is removed at the next start at the latest. */
const LEFTOVER = '.gone-';
/** Put aside while a new version takes the place of the folder named after it. */
const ASIDE = '.old-';

/** The folders of extensions: the user's own, and those that come with the application and are only read. */
export class ExtensionFolders {
    /** The user's, each named by the id of its extension. */
    readonly own: string;
    readonly #shipped: string;
    readonly #hiddenPath: string;

    constructor(own: string, shipped: string) {
        this.own = own;
        this.#shipped = shipped;
        this.#hiddenPath = join(own, '.uninstalled.json');
    }

    isOwn(folder: string): boolean {
        return dirname(folder) === this.own;
    }

    /** The extensions to load, the user's last. */
    async list(): Promise<string[]> {
        const hidden = await this.#readHidden();
        const shipped = (await this.listShipped()).filter(folder => !hidden.includes(basename(folder)));
        const isExtension = (name: string) => !name.startsWith('.') && name !== 'node_modules' && name !== 'cache';
        const entries = (await readdir(this.own, { withFileTypes: true }).catch(() => [])).filter(entry => !entry.isFile() && isExtension(entry.name));
        return [...shipped, ...entries.map(({ name }) => join(this.own, name))];
    }

    /** What comes with the application, uninstalled or not. */
    async listShipped(): Promise<string[]> {
        return (await readdir(this.#shipped).catch(() => [])).map(id => join(this.#shipped, id));
    }

    findShipped(id: string): string | undefined {
        const folder = join(this.#shipped, id);
        return basename(folder) === id && existsSync(folder) ? folder : undefined;
    }

    /** Remembers whether the user has uninstalled an extension that comes with the application. */
    async hideShipped(id: string, isHidden: boolean): Promise<void> {
        const others = (await this.#readHidden()).filter(other => other !== id);
        await writeJsObjectToFile(this.#hiddenPath, isHidden ? [...others, id] : others);
    }

    /** A place for files that are not installed yet. */
    getTemporary(): string {
        return join(this.own, LEFTOVER + guid());
    }

    /** Takes a folder away at once; its files go as far as the system lets them, the rest at the next start. */
    async discard(folder: string): Promise<void> {
        const gone = this.getTemporary();
        await renameFile(folder, gone);
        await removeFolder(gone).catch(error => console.error(`Removing what was in ${folder} failed:`, error));
    }

    /** Makes way for a new folder; `restore` brings the old one back. */
    async putAside(folder: string): Promise<{ restore(): Promise<void>; discard(): Promise<void> }> {
        const aside = join(this.own, ASIDE + basename(folder));
        await removeFolder(aside);
        await renameFile(folder, aside);
        return { restore: () => renameFile(aside, folder), discard: () => this.discard(aside) };
    }

    /** Makes the user's folder ready. A process that was killed left folders behind: what it had put aside comes back. */
    async prepare(): Promise<void> {
        await mkdir(this.own, { recursive: true, mode: 0o700 });
        for (const name of await readdir(this.own)) {
            const path = join(this.own, name);
            const place = name.startsWith(ASIDE) ? join(this.own, name.slice(ASIDE.length)) : undefined;
            const isNeeded = place !== undefined && !existsSync(place);
            if (!isNeeded && !place && !name.startsWith(LEFTOVER)) continue;
            await (isNeeded ? renameFile(path, place) : removeFolder(path)).catch(error => console.error(`Tidying up ${path} failed:`, error));
        }
    }

    async #readHidden(): Promise<string[]> {
        if (!existsSync(this.#hiddenPath)) return [];
        const ids = await readJsObjectFromFile(this.#hiddenPath).catch(error => console.error('The uninstalled extensions are unknown:', error));
        return Array.isArray(ids) ? ids.filter(id => typeof id === 'string') : [];
    }
}
