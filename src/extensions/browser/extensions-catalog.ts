import { makeObservable, observableRef, runInAction } from 'mobx';
import { mainProcess, mirror } from '../../platform/browser/messages/main-process.ts';
import { settingsMirror } from '../../platform/common/settings/settings-service.ts';
import * as toast from '../../ui/browser/toast/toast.tsx';
import { CATALOG_ADDRESS, type CatalogEntry, catalogService, type CatalogVersionFile } from '../common/catalog.ts';
import { followTransfer } from './transfer.ts';

const service = mainProcess.client(catalogService);
const settings = mirror(settingsMirror);

export interface CatalogVersion {
    lastModified: Date;
    [field: string]: unknown;
}

const toVersion = (file: CatalogVersionFile): CatalogVersion => ({ ...file, lastModified: new Date(file.lastModified) });
const toFile = (version: CatalogVersion): CatalogVersionFile => ({ ...version, lastModified: version.lastModified.toJSON() ?? '' });

/** What can be installed, in every published version. */
export class ExtensionsCatalog {
    /** Always replaced whole. */
    catalog: readonly CatalogEntry[] = [];
    /** Of the online catalog that is shown, if there is one. */
    catalogVersion: CatalogVersion | undefined = undefined;

    constructor() {
        makeObservable(this, { catalog: observableRef, catalogVersion: observableRef });
    }

    /** Shows what is known, then looks for a newer online catalog. */
    load(): void {
        void this.readCatalog();
        void this.readVersion().then(() => this.checkNewVersionOfCatalog());
    }

    /** True when a new catalog was asked for, or should have been: failures are shown as toasts. */
    async checkNewVersionOfCatalog(force = false): Promise<boolean> {
        if (!settings.catalogUrl) {
            if (force) toast.info('The catalog that comes with Brivon is in use. An online catalog can be chosen in the same menu.');
            return false;
        }
        let version: CatalogVersion;
        try {
            version = await this.downloadCatalogVersion();
        } catch (error) {
            console.error('Failed to download catalog-version.json for extensions', error);
            toast.error('Failed to download extensions catalog version');
            return true;
        }
        // A kept date that is none must not keep every later catalog away.
        const known = this.catalogVersion?.lastModified.getTime();
        const isNewer = !known || version.lastModified.getTime() > known;
        if (!isNewer && !force) return false;
        void this.downloadCatalog(version);
        return true;
    }

    async downloadCatalogVersion(): Promise<CatalogVersion> {
        return toVersion(await service.fetchVersion());
    }

    /** The version counts only once its catalog is there, so that the next start tries again after a failure. */
    async downloadCatalog(version: CatalogVersion): Promise<void> {
        const id = toast.info('Downloading extensions catalog ...', { autoClose: false, hideProgressBar: false, progress: 0 });
        try {
            await followTransfer(
                transfer => service.downloadCatalog(toFile(version), transfer),
                ({ received, total }) =>
                    toast.update(id, {
                        render: `Downloading extensions catalog: ${received}${total === undefined ? '' : ` of ${total}`}`,
                        progress: total === undefined ? 0 : received / total
                    })
            );
            await this.readCatalog();
            runInAction(() => (this.catalogVersion = version));
            toast.update(id, { render: 'The latest extensions catalog successfully downloaded.', type: 'success', autoClose: 5000, hideProgressBar: true });
        } catch (error) {
            console.error('ExtensionsCatalog download error', error);
            toast.update(id, { render: 'Failed to download extensions catalog.', type: 'error', autoClose: 5000, hideProgressBar: true });
        }
    }

    async readCatalog(): Promise<void> {
        try {
            const response = await fetch(CATALOG_ADDRESS);
            if (!response.ok) throw new Error(await response.text());
            const catalog = (await response.json()) as CatalogEntry[];
            runInAction(() => (this.catalog = catalog));
        } catch (error) {
            toast.error(`Failed to load extensions catalog (${(error as Error).message})`);
        }
    }

    private async readVersion(): Promise<void> {
        try {
            const version = await service.getKeptVersion();
            runInAction(() => (this.catalogVersion = version ? toVersion(version) : undefined));
        } catch (error) {
            console.error('The version of the extensions catalog is unknown:', error);
        }
    }
}

export const extensionsCatalog = new ExtensionsCatalog();
