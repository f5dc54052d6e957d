import * as v from 'valibot';
import { defineEvent, method } from '../messages/contract.ts';

/** When an online catalog last changed, as it is written in files. Other fields pass through. */
export interface CatalogVersionFile {
    lastModified: string;
    [field: string]: unknown;
}

const catalogVersionFile = v.looseObject({ lastModified: v.string() });

/** What the service of every catalog answers about its online part. */
export const catalogMethods = {
    /** The version of the online catalog that is kept here, if one is. */
    getKeptVersion: method<CatalogVersionFile | null>()(),
    fetchVersion: method<CatalogVersionFile>()(),
    /** Replaces the kept catalog, and then its version, by the online one. */
    downloadCatalog: method()(catalogVersionFile, v.string())
};

/** How far a download is that a page has begun under the name `transfer`. */
export interface TransferProgress {
    transfer: string;
    received: number;
    /** Absent when nobody knows. */
    total?: number;
}

export const transferProgress = defineEvent<TransferProgress>('catalogs/progress');
