/*
 * Keeps files and folders in memory, in two separate collections, so an empty folder can exist and
 * be listed. The content starts with the recordings and lasts as long as the object. Lookups that
 * fail throw CommandError, which tells the sender why; only get returns undefined instead.
 */
import { makeRecordings } from './recordings.ts';
import { CommandError } from './simulated-command.ts';

interface StoredFile {
    data: Buffer;
    date: Date;
}

const NOT_FOUND = [-256, 'File name not found'] as const;

/**
 * "/Lists/soak.list" gives "/Lists". For "/Lists" the cut leaves nothing, so "/" stands in, and
 * top-level entries are found under it.
 */
const folderOf = (path: string) => path.slice(0, path.lastIndexOf('/')) || '/';
const nameOf = (path: string) => path.slice(path.lastIndexOf('/') + 1);

/** The instrument's memory card. Paths begin with "/". */
export class InstrumentFiles {
    #files = new Map<string, StoredFile>();
    #folders = new Set(['/Scripts', '/Lists', '/Recordings', '/Updates']);

    constructor() {
        for (const [path, data] of Object.entries(makeRecordings())) this.write(path, data);
    }

    get(path: string): Buffer | undefined {
        return this.#files.get(path)?.data;
    }

    read(path: string): StoredFile {
        const file = this.#files.get(path);
        if (!file) throw new CommandError(...NOT_FOUND);
        return file;
    }

    write(path: string, data: Buffer): void {
        // Replaces an existing file and dates it now. The buffer is kept, not copied.
        this.#files.set(path, { data, date: new Date() });
    }

    delete(path: string): void {
        if (!this.#files.delete(path)) throw new CommandError(...NOT_FOUND);
    }

    move(from: string, to: string): void {
        // Reading first makes a missing source throw before anything changes. The entry keeps its
        // date and replaces any file at the target.
        const file = this.read(from);
        this.#files.delete(from);
        this.#files.set(to, file);
    }

    makeFolder(path: string): void {
        if (this.#folders.has(path)) throw new CommandError(-257, 'File name error');
        this.#folders.add(path);
    }

    /** One text per entry: name, type and size. */
    list(folder: string): string[] {
        if (folder !== '/' && !this.#folders.has(folder)) throw new CommandError(...NOT_FOUND);
        const folders = [...this.#folders].filter(path => folderOf(path) === folder).map(path => `${nameOf(path)},FOLD,0`);
        const files = [...this.#files].filter(([path]) => folderOf(path) === folder).map(([path, { data }]) => `${nameOf(path)},BIN,${data.length}`);
        return [...folders, ...files];
    }
}
