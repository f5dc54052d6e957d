import { isSafePicture } from '../../../base/common/safe-pictures.ts';
import { type Check, fetchChecked, readBytes } from '../../../base/node/fetch-url.ts';
import { isInOwnNetwork } from '../../../base/node/own-addresses.ts';
import { type catalogMethods, transferProgress } from '../../common/catalogs/online-catalog.ts';
import type { ServiceContract, ServiceImplementation } from '../../common/messages/contract.ts';
import type { PageConnection } from '../messages/pages.ts';
import type { HttpAnswer } from '../server/routes.ts';
import type { CatalogFiles } from './catalog-files.ts';
import type { OnProgress } from './download.ts';

const PICTURE_LIMIT = 8 << 20;

/** Tells the page that began a download how far it is. */
export const progressOf =
    (page: PageConnection, transfer: string): OnProgress =>
    (received, total) =>
        page.emit(transferProgress, { transfer, received, ...(total !== undefined && { total }) });

/** What the service of every catalog does with the files of its online part. */
export const catalogImplementation = (files: CatalogFiles<any>): ServiceImplementation<ServiceContract<typeof catalogMethods>, PageConnection> => ({
    getKeptVersion: () => files.readVersion(),
    fetchVersion: () => files.fetchVersion(),
    downloadCatalog: (page, version, transfer) => files.replace(version, progressOf(page, transfer))
});

/**
 * A picture that an online catalog names; pages show those of the application's own address only. Anybody's entries may stand in a catalog:
 * they reach no device of the user's own network, other than the one that has the catalog.
 */
export async function fetchPicture(url: string, catalogUrl: string): Promise<HttpAnswer | undefined> {
    const check: Check = async ({ host }, addresses) => {
        if (host !== new URL(catalogUrl).host && addresses.some(isInOwnNetwork)) throw new Error(`The catalog names a picture in the own network: ${url}`);
    };
    const response = await fetchChecked(url, check);
    const type = response.headers.get('content-type') ?? '';
    if (!response.ok || !isSafePicture(type)) return;
    const body = await readBytes(response, PICTURE_LIMIT).catch(() => undefined);
    if (!body) return;
    return { type, body, headers: { 'cache-control': 'private, max-age=86400' } };
}
