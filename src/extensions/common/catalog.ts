import * as v from 'valibot';
import { catalogMethods } from '../../platform/common/catalogs/online-catalog.ts';
import type { ExtensionDescriptor } from '../../platform/common/extensions/extension-descriptor.ts';
import { defineService, method } from '../../platform/common/messages/contract.ts';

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

/** Where pages get the whole catalog, a list of `CatalogEntry`. */
export const CATALOG_ADDRESS = '/extensions/catalog/';

export const catalogService = defineService('extensions-catalog', {
    ...catalogMethods,
    /** Gives the path of the downloaded file, or null when its digest is another one than given. */
    downloadPackage: method<string | null>()(v.string(), v.string(), v.string()),
    discardPackage: method()(v.string())
});
