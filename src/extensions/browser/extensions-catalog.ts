/*
 * Sets up the one catalog of extensions that this window shares, fetched through a service of the
 * main process.
 */
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import { OnlineCatalog } from '../../ui/browser/online-catalog/online-catalog.ts';
import { CATALOG_ADDRESS, type CatalogEntry, catalogService } from '../common/catalog.ts';

const settings = mirror(settingsMirror);

/** What can be installed, in every published version. */
export const extensionsCatalog = new OnlineCatalog<CatalogEntry>({
    name: 'extensions',
    address: CATALOG_ADDRESS,
    service: mainProcess.client(catalogService),
    // A function, so the address in the settings is looked at when asked and not once at loading.
    isOnline: () => settings.catalogUrl !== ''
});
