import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { mkdir, open, readdir, readFile, rm, stat, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { readFileStart, renameFile } from '../../../base/node/files.ts';
import type { CopyOfFile } from '../../common/files/unsaved-copies-service.ts';
import type { PageConnection } from '../messages/pages.ts';

const ASIDE = '.aside';

/** In bytes. */
const LONGEST_HEAD = 1 << 16;

/** What `unsavedCopiesService` promises. A copy is a file, and beside it lies a note of what is about to be saved in its place. */
export class UnsavedCopies {
    readonly #folder: string;
    /** The pages that are writing copies, by their names. */
    #editors = new Map<string, { page: PageConnection; disown(): void }>();

    constructor(userDataFolder: string) {
        // Projects were the first of which there were copies.
        this.#folder = join(userDataFolder, 'unsaved-projects');
    }

    async find(page: PageConnection, name: string): Promise<string | undefined> {
        if ((this.#editors.get(name)?.page ?? page) !== page) return undefined;
        const { size } = await stat(this.#copyOf(name)).catch(() => ({ size: 0 }));
        if (size > 0) return this.#copyOf(name);
        // The application may have ended between the two.
        await this.#removeNote(name);
        return undefined;
    }

    async findOfRenamed(path: string, stamp: string): Promise<string | undefined> {
        for (const file of await readdir(this.#folder).catch(() => [])) {
            const copy = join(this.#folder, file);
            const { path: old, version } = /^\w+(\.aside)?$/.test(file) ? await readHead(copy) : {};
            if (old === undefined || version?.stamp !== stamp) continue;
            // Of one that was set aside another project has the old place, and may be edited there.
            const isAside = file.endsWith(ASIDE);
            if (!isAside && (this.#editors.has(old) || existsSync(old))) continue;
            await renameFile(copy, this.#copyOf(path));
            if (!isAside) await this.#removeNote(old);
            return this.#copyOf(path);
        }
        return undefined;
    }

    async setAside(path: string): Promise<void> {
        await renameFile(this.#copyOf(path), `${this.#copyOf(`${path} ${Date.now()}`)}${ASIDE}`);
        await this.#removeNote(path);
    }

    async prepare(page: PageConnection, name: string): Promise<string> {
        if (this.#editors.get(name)?.page !== page) {
            this.#release(name);
            this.#editors.set(name, { page, disown: page.own(() => this.#editors.delete(name)) });
        }
        await mkdir(this.#folder, { recursive: true, mode: 0o700 });
        // Whoever replaces a file gives the new one its permissions.
        await (await open(this.#copyOf(name), 'a', 0o600)).close();
        return this.#copyOf(name);
    }

    async noteSaving(name: string, note: string): Promise<void> {
        if (!existsSync(this.#copyOf(name))) return;
        await writeFile(this.#noteOf(name), note, { mode: 0o600 });
        // An earlier save may have dropped both meanwhile.
        if (!existsSync(this.#copyOf(name))) await this.#removeNote(name);
    }

    findSaving(name: string): Promise<string | undefined> {
        return readFile(this.#noteOf(name), 'utf8').catch(() => undefined);
    }

    async drop(page: PageConnection, name: string): Promise<void> {
        if (this.#editors.get(name)?.page === page) this.#release(name);
        await this.remove(name);
    }

    async remove(name: string): Promise<void> {
        await rm(this.#copyOf(name), { force: true });
        await this.#removeNote(name);
    }

    #release(name: string): void {
        this.#editors.get(name)?.disown();
        this.#editors.delete(name);
    }

    #removeNote(name: string): Promise<void> {
        return rm(this.#noteOf(name), { force: true });
    }

    #copyOf(name: string): string {
        return join(this.#folder, createHash('sha256').update(name).digest('hex').slice(0, 32));
    }

    #noteOf(name: string): string {
        return `${this.#copyOf(name)}.saving`;
    }
}

/** Nothing for the copy of something else than a file. */
async function readHead(copy: string): Promise<CopyOfFile> {
    try {
        const start = await readFileStart(copy, LONGEST_HEAD);
        return JSON.parse(start.toString().split('\n')[0]!) as CopyOfFile;
    } catch {
        return {};
    }
}
