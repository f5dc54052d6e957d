import { makeObservable, observableRef, runInAction } from 'mobx';
import type { catalogMethods, CatalogVersionFile } from '../../../platform/common/catalogs/online-catalog.ts';
import type { ServiceClient, ServiceContract } from '../../../platform/common/messages/contract.ts';
import { mainProcess } from '../../../platform/browser/messages/main-process.ts';
import * as toast from '../toast/toast.tsx';
import { followTransfer } from './transfer.ts';

export interface CatalogVersion {
    lastModified: Date;
    [field: string]: unknown;
}

export interface CatalogSource {
    /** What it lists, as messages say it: "extensions". */
    name: string;
    /** Where pages get the whole list: what comes with the application, and what is kept of the online catalog. */
    address: string;
    service: ServiceClient<ServiceContract<typeof catalogMethods>>;
    /** Whether the user has chosen an online catalog. */
    isOnline: () => boolean;
}

const toVersion = (file: CatalogVersionFile): CatalogVersion => ({ ...file, lastModified: new Date(file.lastModified) });
const toFile = (version: CatalogVersion): CatalogVersionFile => ({ ...version, lastModified: version.lastModified.toJSON() ?? '' });

/** A list that comes with the application, and grows by an online catalog when the user has chosen one. */
export class OnlineCatalog<Entry> {
    /** Always replaced whole. */
    catalog: readonly Entry[] = [];
    /** Of the online catalog that is shown, if there is one. */
    catalogVersion: CatalogVersion | undefined = undefined;
    /** Called after a newer catalog has arrived. */
    onNewCatalog: (() => void) | undefined;
    #download: Promise<void> | undefined;

    constructor(private readonly source: CatalogSource) {
        makeObservable(this, { catalog: observableRef, catalogVersion: observableRef });
    }

    /** Shows what is known, then looks for a newer online catalog. */
    load(): void {
        void this.readCatalog();
        void this.readVersion().then(() => this.checkNewVersionOfCatalog());
    }

    /** True when a new catalog was asked for, or should have been: failures are shown as toasts. */
    async checkNewVersionOfCatalog(force = false): Promise<boolean> {
        if (!this.source.isOnline()) return false;
        let version: CatalogVersion;
        try {
            version = await this.downloadCatalogVersion();
        } catch (error) {
            console.error(`Failed to download catalog-version.json for ${this.source.name}`, error);
            toast.error(`Failed to download ${this.source.name} catalog version`);
            return true;
        }
        // A kept date that is none must not keep every later catalog away.
        const known = this.catalogVersion?.lastModified.getTime();
        const isNewer = !known || version.lastModified.getTime() > known;
        if (!isNewer && !force) return false;
        this.#download ??= this.downloadCatalog(version).finally(() => (this.#download = undefined));
        return true;
    }

    async downloadCatalogVersion(): Promise<CatalogVersion> {
        return toVersion(await this.source.service.fetchVersion());
    }

    /** The version counts only once its catalog is there, so that the next start tries again after a failure. */
    async downloadCatalog(version: CatalogVersion): Promise<void> {
        const { name, service } = this.source;
        const id = toast.info(`Downloading ${name} catalog ...`, { autoClose: false, hideProgressBar: false, progress: 0 });
        try {
            await followTransfer(
                transfer => service.downloadCatalog(toFile(version), transfer),
                ({ received, total }) =>
                    toast.update(id, {
                        render: `Downloading ${name} catalog: ${received}${total === undefined ? '' : ` of ${total}`}`,
                        progress: total === undefined ? 0 : received / total
                    })
            );
            await this.readCatalog();
            runInAction(() => (this.catalogVersion = version));
            this.onNewCatalog?.();
            toast.update(id, { render: `The latest ${name} catalog successfully downloaded.`, type: 'success', autoClose: 5000, hideProgressBar: true });
        } catch (error) {
            console.error(`The ${name} catalog can't be downloaded:`, error);
            toast.update(id, { render: `Failed to download ${name} catalog.`, type: 'error', autoClose: 5000, hideProgressBar: true });
        }
    }

    async readCatalog(): Promise<void> {
        try {
            const response = await mainProcess.fetch(this.source.address);
            if (!response.ok) throw new Error(await response.text());
            const catalog = (await response.json()) as Entry[];
            runInAction(() => (this.catalog = catalog));
        } catch (error) {
            toast.error(`Failed to load ${this.source.name} catalog (${(error as Error).message})`);
        }
    }

    private async readVersion(): Promise<void> {
        try {
            const version = await this.source.service.getKeptVersion();
            runInAction(() => (this.catalogVersion = version ? toVersion(version) : undefined));
        } catch (error) {
            console.error(`The version of the ${this.source.name} catalog is unknown:`, error);
        }
    }
}
