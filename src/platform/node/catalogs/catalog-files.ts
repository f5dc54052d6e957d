import { join } from 'node:path';
import { fetchUrlOrReadFromCache } from '../../../base/node/fetch-url.ts';
import { fileExists, readJsObjectFromFile, removeFile, writeJsObjectToFile } from '../../../base/node/files.ts';
import { readZipEntry } from '../../../base/node/zip-reader.ts';
import type { CatalogVersionFile } from '../../common/catalogs/online-catalog.ts';
import { download, type OnProgress } from './download.ts';

export interface CatalogPlace<Entry> {
    /** Where the copy is kept. */
    folder: string;
    /** The copy is NAME.json, its version NAME-version.json. */
    name: string;
    /** The online folder; "" for none. */
    getUrl: () => string;
    /** Nothing for what doesn't say what it is: that can't be shown, and is left out. */
    toEntry: (value: unknown) => Entry | undefined;
}

/**
 * An online catalog and the copy of it in the user-data folder. Online it is a folder with "catalog-version.json" and
 * "catalog.zip", whose first file holds the list of entries.
 */
export class CatalogFiles<Entry> {
    readonly catalogPath: string;
    readonly catalogVersionPath: string;
    readonly #getUrl: () => string;
    readonly #toEntry: (value: unknown) => Entry | undefined;
    #entries: Entry[] | undefined;

    constructor({ folder, name, getUrl, toEntry }: CatalogPlace<Entry>) {
        this.catalogPath = join(folder, `${name}.json`);
        this.catalogVersionPath = join(folder, `${name}-version.json`);
        this.#getUrl = getUrl;
        this.#toEntry = toEntry;
    }

    /** The kept catalog; empty when there is none. */
    async read(): Promise<Entry[]> {
        this.#entries ??= (await fileExists(this.catalogPath)) ? this.#toEntries(await readJsObjectFromFile(this.catalogPath)) : [];
        return this.#entries;
    }

    /** For lists that hold more than the kept catalog: a damaged one must not take the rest along. */
    readSound(): Promise<Entry[]> {
        return this.read().catch(error => {
            console.error('A kept catalog is left out:', error);
            return [];
        });
    }

    /** Without a readable catalog its version is worth nothing. */
    async readVersion(): Promise<CatalogVersionFile | null> {
        const isUsable = (await fileExists(this.catalogPath)) && (await fileExists(this.catalogVersionPath));
        if (!isUsable || !(await this.read().catch(() => undefined))) return null;
        return toVersion(await readJsObjectFromFile(this.catalogVersionPath));
    }

    async fetchVersion(): Promise<CatalogVersionFile> {
        return toVersion(await fetchUrlOrReadFromCache(this.getAddress('catalog-version.json'), 'json'));
    }

    /** The catalog is written first: a version without its catalog would keep the old one until the next release. */
    async replace(version: CatalogVersionFile, onProgress: OnProgress): Promise<void> {
        const url = this.#getUrl();
        const { path } = await download(this.getAddress('catalog.zip'), onProgress);
        try {
            const list = await readZipEntry(path);
            if (!list) throw new Error('The archive of the catalog is empty');
            const entries = this.#toEntries(JSON.parse(new TextDecoder().decode(list)));
            if (url !== this.#getUrl()) throw new Error('Another catalog was chosen meanwhile');
            await writeJsObjectToFile(this.catalogPath, entries);
            this.#entries = entries;
            await writeJsObjectToFile(this.catalogVersionPath, version);
        } finally {
            await removeFile(path);
        }
    }

    /** Forgets the kept catalog, which is that of another address. */
    async clear(): Promise<void> {
        this.#entries = [];
        for (const path of [this.catalogVersionPath, this.catalogPath]) await removeFile(path).catch(() => {});
    }

    /** The address of a file of the catalog's folder; whole addresses stay. */
    getAddress(file: string): string {
        const url = this.#getUrl();
        if (!url) throw new Error('There is no online catalog');
        return new URL(file, url.endsWith('/') ? url : `${url}/`).href;
    }

    #toEntries(value: unknown): Entry[] {
        if (!Array.isArray(value)) throw new Error('The catalog is damaged: it holds no list');
        return value.flatMap(each => this.#toEntry(each) ?? []);
    }
}

function toVersion(value: unknown): CatalogVersionFile {
    const version = value as CatalogVersionFile | null;
    if (typeof version?.lastModified !== 'string') throw new Error('The version of the catalog is damaged');
    return version;
}
