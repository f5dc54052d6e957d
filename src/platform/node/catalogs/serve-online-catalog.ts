import { isSafePicture } from '../../../base/common/safe-pictures.ts';
import { readBytes } from '../../../base/node/fetch-url.ts';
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

/** A picture that an online catalog names; pages show those of the application's own address only. */
export async function fetchPicture(url: string): Promise<HttpAnswer | undefined> {
    const response = await fetch(url);
    const type = response.headers.get('content-type') ?? '';
    if (!response.ok || !isSafePicture(type)) return;
    const body = await readBytes(response, PICTURE_LIMIT).catch(() => undefined);
    if (!body) return;
    return { type, body, headers: { 'cache-control': 'private, max-age=86400' } };
}
