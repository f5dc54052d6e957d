import { computed, makeObservable, observable, observableRef, reaction, runInAction } from 'mobx';
import { stringCompare } from '../../base/common/text.ts';
import { compareVersions } from '../../base/common/versions.ts';
import type { HistoryItem } from '../../history/browser/model/history-item.ts';
import { logGet } from '../../history/browser/model/history-rows.ts';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import type { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import type { InstrumentAppStore } from '../../instrument-tab/browser/instrument-app-store.ts';
import type { ScriptOnInstrument } from '../common/folder-listing.ts';
import { type ListOnInstrument, matchLists } from '../common/match-lists.ts';
import type { Release } from '../common/releases.ts';
import { settingsController } from '../../ui/browser/settings/settings-controller.ts';
import { downloads } from './downloads.ts';
import { CUSTOM_PROPERTY_NAME, type KeptState, readKeptState } from './kept-state.ts';
import { List, readLists } from './list.ts';
import { Module, type ModuleRecord, NO_FIRMWARE_MODULE_TYPE, readModules } from './module.ts';
import { Script, tidyScripts } from './script.ts';
import { ask, type Talker, useConnection, work } from './talk.ts';

/** The firmware of the instrument itself: what runs, and what there is. */
export interface MasterFirmware {
    firmwareVersion?: string | undefined;
    allReleases?: Release[] | undefined;
    latestFirmwareVersion?: string | undefined;
}

/** Older instruments can't tell their modules. */
export const hasSlots = (firmwareVersion: string): boolean => compareVersions(firmwareVersion, '1.0') > 0;

/** What others do at the connection goes first. */
const REFRESH_DELAY = 50;

/** Another kind of instrument may not know the first question. Who wants to ask something himself waits for no more than three seconds. */
const FIRST_PATIENCE = 2500;

/** All that the start page knows of its instrument. The main things are kept with the instrument, and there at once the next time. */
export class ZarboInstrument implements Talker {
    readonly appStore: Pick<InstrumentAppStore, 'instrument' | 'history' | 'instrumentLists'>;
    /** Absent until all was read once. */
    timeOfLastRefresh: Date | undefined = undefined;
    mcu: MasterFirmware = {};
    /** Absent when they couldn't be read. */
    moduleRecords: readonly ModuleRecord[] | undefined = undefined;
    scriptsOnInstrument: readonly ScriptOnInstrument[] = [];
    listsOnInstrument: readonly ListOnInstrument[] = [];
    scriptsOnInstrumentFetchError = false;
    listsOnInstrumentFetchError = false;
    refreshInProgress = false;
    /** Something is done with the whole instrument. */
    busy = false;
    /** What is offered online isn't known yet. */
    isLookingOnline = false;
    /** Until it runs, or has failed. */
    isUploadingMasterFirmware = false;
    latestHistoryItem: HistoryItem | undefined = undefined;
    /** By the keys of the rows. */
    readonly busyRows = observable.set<string>();
    /** By the names of the scripts. */
    readonly chosenVersions = observable.map<string, string>();
    isTerminated = false;
    #refreshing: Promise<void> | undefined;
    #releases: (() => void)[];

    constructor(appStore: ZarboInstrument['appStore']) {
        this.appStore = appStore;
        const { modules: moduleRecords, ...kept } = readKeptState(this.instrument.custom[CUSTOM_PROPERTY_NAME]);
        Object.assign(this, kept, { moduleRecords });
        makeObservable(this, {
            timeOfLastRefresh: observableRef,
            mcu: observableRef,
            moduleRecords: observableRef,
            scriptsOnInstrument: observableRef,
            listsOnInstrument: observableRef,
            scriptsOnInstrumentFetchError: observable,
            listsOnInstrumentFetchError: observable,
            refreshInProgress: observable,
            busy: observable,
            isLookingOnline: observable,
            isUploadingMasterFirmware: observable,
            latestHistoryItem: observableRef,
            modules: computed,
            scripts: computed,
            lists: computed
        });
        this.#releases = [
            reaction(() => JSON.stringify(this.#keptState), () => this.#keep()),
            reaction(() => this.instrument.isConnected, isConnected => void (isConnected && setTimeout(() => void this.refresh(), REFRESH_DELAY)), { fireImmediately: true }),
            reaction(() => settingsController.zarboDownloads, () => this.instrument.isConnected && void this.lookOnline()),
            reaction(() => this.appStore.history?.items.at(-1), item => void this.#showLatest(item), { fireImmediately: true })
        ];
    }

    get instrument(): InstrumentObject {
        return this.appStore.instrument;
    }

    /** In the order of their slots. */
    get modules(): Module[] | undefined {
        return this.moduleRecords?.map(record => new Module(this, record));
    }

    /** Those that are offered, on the instrument, or both, by their names. */
    get scripts(): Script[] {
        const offered = downloads.scriptsCatalog ?? [];
        const others = this.scriptsOnInstrument.filter(({ name }) => !offered.some(script => script.name === name));
        return [
            ...offered.map(script => new Script(this, script, this.scriptsOnInstrument.find(({ name }) => name === script.name))),
            ...others.map(script => new Script(this, undefined, script))
        ].sort((a, b) => stringCompare(a.name, b.name));
    }

    /** Those that are kept here, on the instrument, or both, by their names. */
    get lists(): List[] {
        return matchLists(this.appStore.instrumentLists, this.listsOnInstrument)
            .map(({ list, onInstrument }) => new List(this, list, onInstrument))
            .sort((a, b) => stringCompare(a.baseName, b.baseName));
    }

    setBusy = (isBusy: boolean): void => runInAction(() => void (this.busy = isBusy));

    setRowBusy(key: string, isBusy: boolean): void {
        runInAction(() => void (isBusy ? this.busyRows.add(key) : this.busyRows.delete(key)));
    }

    setScriptsOnInstrument(scripts: readonly ScriptOnInstrument[]): void {
        runInAction(() => (this.scriptsOnInstrument = scripts));
    }

    setListOnInstrument(list: ListOnInstrument): void {
        runInAction(() => (this.listsOnInstrument = [...this.listsOnInstrument.filter(({ name }) => name !== list.name), list]));
    }

    setModuleFirmware(slotIndex: number, firmwareVersion: string): void {
        const change = (module: ModuleRecord) => (module.slotIndex === slotIndex ? { ...module, firmwareVersion } : module);
        runInAction(() => (this.moduleRecords = this.moduleRecords?.map(change)));
    }

    /** Asks the instrument for everything, and looks online for what there is for it. Who asks meanwhile waits for the same. */
    refresh(): Promise<void> {
        return (this.#refreshing ??= this.#refresh().finally(() => (this.#refreshing = undefined)));
    }

    /** What is offered for the instrument: it is looked for without the instrument, which others may need. */
    async lookOnline(): Promise<void> {
        runInAction(() => (this.isLookingOnline = true));
        await downloads.load();
        const models = new Set(this.moduleRecords?.filter(({ moduleType }) => moduleType !== NO_FIRMWARE_MODULE_TYPE).map(({ moduleType }) => moduleType));
        const [firmware, ...modules] = await Promise.all([
            downloads.findFirmwareReleases(),
            ...[...models].map(async model => [model, await downloads.findModuleReleases(model)] as const)
        ]);
        const releasesOf = new Map(modules);
        runInAction(() => {
            // Where nobody answers, what was known stays true.
            if (firmware) this.mcu = { ...this.mcu, allReleases: firmware.releases, latestFirmwareVersion: firmware.latest };
            this.moduleRecords = this.moduleRecords?.map(module => ({ ...module, allReleases: releasesOf.get(module.moduleType) ?? [] }));
            this.isLookingOnline = false;
        });
    }

    terminate(): void {
        this.isTerminated = true;
        for (const release of this.#releases) release();
    }

    async #refresh(): Promise<void> {
        if (this.isTerminated) return;
        const { instrument } = this;
        const setBusy = (isBusy: boolean) =>
            runInAction(() => {
                this.refreshInProgress = this.busy = isBusy;
                this.isLookingOnline = instrument.isConnected;
            });
        await work({ instrument, setBusy }, 'Reading the instrument', () =>
            useConnection(instrument, { isRecorded: false, givesWay: true }, connection => this.#read(connection)).catch(error => {
                // That the connection has ended is told by others.
                if (instrument.isConnected) throw error;
            })
        );
        if (instrument.isConnected) void this.lookOnline();
    }

    /** What can't be read is missing, but doesn't keep back the rest, unless the connection has ended. */
    async #read(connection: IpcConnection): Promise<void> {
        const read = async <Result>(what: string, job: () => Promise<Result>): Promise<Result | undefined> => {
            try {
                return await job();
            } catch (error) {
                console.error(`failed to get ${what}`, error);
                if (!this.instrument.isConnected) throw error;
                return undefined;
            }
        };
        const firmwareVersion = await read('firmware version', () => ask(connection, 'SYST:CPU:FIRM?', { timeout: FIRST_PATIENCE }));
        const readIfKnown = async <Result>(what: string, job: () => Promise<Result>) => (firmwareVersion ? read(what, job) : undefined);
        const modules = await readIfKnown('slots info', async () => (hasSlots(firmwareVersion!) ? readModules(connection, this.moduleRecords ?? []) : []));
        const scripts = await readIfKnown('scripts on the instrument info', () => tidyScripts(connection, this.scriptsOnInstrument));
        const lists = await readIfKnown('lists on the instrument info', () => readLists(connection));
        runInAction(() => {
            this.timeOfLastRefresh = new Date();
            this.mcu = { ...this.mcu, firmwareVersion: firmwareVersion || undefined };
            this.moduleRecords = modules;
            this.scriptsOnInstrumentFetchError = scripts === undefined;
            this.listsOnInstrumentFetchError = lists === undefined;
            if (scripts) this.scriptsOnInstrument = scripts;
            if (lists) this.listsOnInstrument = lists;
            this.chosenVersions.clear();
        });
    }

    get #keptState(): KeptState {
        const { timeOfLastRefresh, mcu, moduleRecords: modules, scriptsOnInstrument, listsOnInstrument } = this;
        return { timeOfLastRefresh, mcu, modules: modules ?? [], scriptsOnInstrument, listsOnInstrument };
    }

    #keep(): void {
        this.instrument.setCustomProperty(CUSTOM_PROPERTY_NAME, this.#keptState).catch(error => console.error('The state of the instrument is not kept:', error));
    }

    /** The shown item stays when a filter or a look at the past hides it, but not when it was deleted. */
    async #showLatest(item: HistoryItem | undefined): Promise<void> {
        const shown = this.latestHistoryItem;
        const isNewest = !shown || shown.id === item?.id || (item !== undefined && item.date >= shown.date);
        if (!isNewest && !(await isDeleted(shown))) return;
        if (this.latestHistoryItem === shown) runInAction(() => (this.latestHistoryItem = item));
    }
}

async function isDeleted({ store, id }: HistoryItem): Promise<boolean> {
    return (await logGet(store, id))?.deleted ?? true;
}
