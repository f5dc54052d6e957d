import { makeObservable, observableRef, runInAction } from 'mobx';
import { getFileName, getValidFileNameFromFileName } from '../../base/common/file-names.ts';
import { mainProcess } from '../../platform/browser/messages/main-process.ts';
import { settingsController } from '../../ui/browser/settings/settings-controller.ts';
import { downloadsService, type ZarboAddresses } from '../common/downloads-service.ts';
import { findLatest, type ModuleRelease, readModuleReleases, readReleases, type Release } from '../common/releases.ts';
import { type CatalogScript, readScriptsCatalog } from '../common/scripts-catalog.ts';

const service = mainProcess.client(downloadsService);

type AddressName = Exclude<keyof ZarboAddresses, 'PINOUT_PAGES'>;

export interface DownloadedFile {
    fileName: string;
    fileData: Uint8Array<ArrayBuffer>;
}

/** What is offered online for the bench instruments of this window. What nobody tells is unknown. */
class Downloads {
    /** Absent until they are loaded. */
    addresses: ZarboAddresses | undefined = undefined;
    /** Absent until it is loaded. */
    scriptsCatalog: readonly CatalogScript[] | undefined = undefined;

    constructor() {
        makeObservable(this, { addresses: observableRef, scriptsCatalog: observableRef });
    }

    /** Whether the settings say where to look. */
    get isKnown(): boolean {
        return settingsController.zarboDownloads !== '';
    }

    addressOf(name: AddressName, model = ''): string | undefined {
        return this.addresses?.[name]?.replace('<model>', encodeURIComponent(model.toLowerCase()));
    }

    /** The releases that are meant for everybody; nothing when they can't be had. */
    async findFirmwareReleases(): Promise<{ releases: Release[]; latest: string } | undefined> {
        const list = await this.#fetchList('FIRMWARE_RELEASES_URL');
        if (list === undefined) return undefined;
        const releases = readReleases(list).filter(({ prerelease }) => !prerelease);
        const latest = findLatest(releases.map(({ tag_name: tag }) => tag));
        if (latest !== undefined) return { releases, latest };
        console.warn('not found latest release version');
        return undefined;
    }

    async findModuleReleases(model: string): Promise<ModuleRelease[]> {
        return readModuleReleases(await this.#fetchList('MODULE_FIRMWARE_RELEASES_URL', model));
    }

    /** Looks for all that isn't asked for by itself. */
    async load(): Promise<void> {
        try {
            const addresses = await service.findAddresses();
            runInAction(() => (this.addresses = addresses ?? undefined));
        } catch (error) {
            // Those of the last time lead to the same places.
            console.error('The downloads for the instrument are not known:', error);
        }
        const catalogAddress = this.addressOf('SCRIPTS_CATALOG_URL');
        const catalog = await this.#fetchList('SCRIPTS_CATALOG_URL');
        runInAction(() => (this.scriptsCatalog = catalog === undefined ? undefined : readScriptsCatalog(catalog, catalogAddress!)));
    }

    async #fetchList(name: AddressName, model?: string): Promise<unknown> {
        const address = this.addressOf(name, model);
        return address === undefined ? undefined : service.fetchJson(address).catch(error => void console.error(error));
    }
}

export const downloads = new Downloads();

/** The host of an address, as messages name it. */
export const hostOf = (address: string | undefined): string => (address && URL.canParse(address) ? new URL(address).host : 'the downloads');

/** The digest is one as hosts of releases tell it. The name can stand in commands to the instrument. */
export async function fetchFileUrl(address: string, digest?: string): Promise<DownloadedFile> {
    const sha256 = /^sha256:([0-9a-f]{64})$/i.exec(digest ?? '')?.[1] ?? null;
    const fileName = getValidFileNameFromFileName(getFileName(decodeURIComponent(new URL(address).pathname)));
    return { fileName, fileData: await service.fetchFile(address, sha256) };
}

export const readLocalFile = (path: string): Promise<Uint8Array<ArrayBuffer>> => service.readFile(path);
