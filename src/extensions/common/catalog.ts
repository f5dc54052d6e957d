import * as v from 'valibot';
import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';
import { defineEvent, defineService, method } from '../../platform/common/messages/contract.ts';

/** One version of an extension that can be installed. */
export interface CatalogEntry extends ExtensionDescriptor {
    brivon: {
        /** The lowest version of the application that can use it. */
        minVersion?: string;
        /** The script of a measurement extension. */
        main?: string;
    };
    /** It lies in the application's own folder, so nothing has to be downloaded. */
    isShipped?: boolean;
}

/** When an online catalog last changed, as it is written in files. Other fields pass through. */
export interface CatalogVersionFile {
    lastModified: string;
    [field: string]: unknown;
}

const catalogVersionFile = v.looseObject({ lastModified: v.string() });

/** Where pages get the whole catalog, a list of `CatalogEntry`. */
export const CATALOG_ADDRESS = '/extensions/catalog/';

export const catalogService = defineService('extensions-catalog', {
    /** The version of the online catalog that is kept here, if one is. */
    getKeptVersion: method<CatalogVersionFile | null>()(),
    fetchVersion: method<CatalogVersionFile>()(),
    /** Replaces the kept catalog, and then its version, by the online one. */
    downloadCatalog: method()(catalogVersionFile, v.string()),
    /** Gives the path of the downloaded file, or null when its digest is another one than given. */
    downloadPackage: method<string | null>()(v.string(), v.string(), v.string()),
    discardPackage: method()(v.string())
});

/** How far a download is that a page has begun under the name `transfer`. */
export interface TransferProgress {
    transfer: string;
    received: number;
    /** Absent when nobody knows. */
    total?: number;
}

export const transferProgress = defineEvent<TransferProgress>('extensions-catalog/progress');
