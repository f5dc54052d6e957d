import { join } from 'node:path';
import { fetchUrlOrReadFromCache } from '../../base/node/fetch-url.ts';
import { fileExists, readJsObjectFromFile, removeFile, writeJsObjectToFile } from '../../base/node/files.ts';
import { readZipEntry } from '../../base/node/zip-reader.ts';
import type { CatalogEntry, CatalogVersionFile } from '../common/catalog.ts';
import { download } from './download.ts';

/**
 * The online catalog and the copy of it in the user-data folder. Online it is a folder with "catalog-version.json" and
 * "catalog.zip", whose first file holds the list of extensions.
 */
export class CatalogFiles {
    readonly catalogPath: string;
    readonly catalogVersionPath: string;
    #getUrl: () => string;
    #entries: CatalogEntry[] | undefined;

    constructor(userDataFolder: string, getUrl: () => string) {
        this.catalogPath = join(userDataFolder, 'catalog.json');
        this.catalogVersionPath = join(userDataFolder, 'catalog-version.json');
        this.#getUrl = getUrl;
    }

    /** The kept catalog; empty when there is none. */
    async read(): Promise<CatalogEntry[]> {
        this.#entries ??= (await fileExists(this.catalogPath)) ? toEntries(await readJsObjectFromFile(this.catalogPath)) : [];
        return this.#entries;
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
    async replace(version: CatalogVersionFile, onProgress: (received: number, total: number | undefined) => void): Promise<void> {
        const url = this.#getUrl();
        const { path } = await download(this.getAddress('catalog.zip'), onProgress);
        try {
            const list = await readZipEntry(path);
            if (!list) throw new Error('The archive of the catalog is empty');
            const entries = toEntries(JSON.parse(new TextDecoder().decode(list)));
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
}

function toVersion(value: unknown): CatalogVersionFile {
    const version = value as CatalogVersionFile | null;
    if (typeof version?.lastModified !== 'string') throw new Error('The version of the catalog is damaged');
    return version;
}

/** Entries that don't say what they are can't be shown or installed, and are left out. */
function toEntries(value: unknown): CatalogEntry[] {
    if (!Array.isArray(value)) throw new Error('The catalog is damaged: it holds no list of extensions');
    return value.filter(entry => {
        const texts = [entry?.id, entry?.name, entry?.version, entry?.extensionType];
        return texts.every(text => typeof text === 'string') && typeof entry.brivon === 'object' && entry.brivon !== null;
    });
}
