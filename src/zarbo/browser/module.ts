import { delay } from '../../base/common/delay.ts';
import type { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import { findLatest, isSameVersion, type ModuleRelease } from '../common/releases.ts';
import { fetchFileUrl } from './downloads.ts';
import { Row } from './row.ts';
import { ask, order, RefusedQuestion, upload, useConnection, work } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

/** The one kind of module whose firmware comes with that of the instrument. */
export const NO_FIRMWARE_MODULE_TYPE = 'QS10';

/** What the page shows of a module that has no firmware of its own. */
const NO_FIRMWARE = 'n/a';

/** Modules begin again after they got their firmware: until then they tell the old version. In milliseconds. */
const PATIENCE = 30_000;
const PAUSE = 1000;

/** What is in a slot. */
export interface ModuleRecord {
    /** Counted from 1. */
    slotIndex: number;
    moduleType: string;
    moduleRevision: string;
    firmwareVersion: string;
    allReleases: ModuleRelease[];
}

export class Module extends Row {
    readonly record: ModuleRecord;
    readonly key: string;

    constructor(zarboInstrument: ZarboInstrument, record: ModuleRecord) {
        super(zarboInstrument);
        this.record = record;
        this.key = `slot ${record.slotIndex}`;
    }

    get hasFirmware(): boolean {
        return this.record.firmwareVersion !== NO_FIRMWARE;
    }

    get latestVersion(): string | undefined {
        return findLatest(this.record.allReleases.map(({ version }) => version));
    }

    /** Gives the module another firmware, and asks it what it runs then. */
    async updateModuleFirmware(version: string): Promise<void> {
        const { slotIndex, allReleases } = this.record;
        const release = allReleases.find(release => release.version === version);
        if (!release) return;
        await work(this, `The upgrade of the module in slot ${slotIndex}`, async () => {
            const { fileName, fileData } = await fetchFileUrl(release.url, release.digest);
            const running = await useConnection(this.instrument, { isRecorded: true }, async connection => {
                await upload(connection, this.instrument, {
                    sourceData: fileData,
                    sourceFileType: 'application/octet-stream',
                    destinationFileName: fileName,
                    destinationFolderPath: '/Updates'
                });
                await order(connection, `DEBUG:DOWN:FIRM ${slotIndex},"/Updates/${fileName}"`);
                return waitForVersion(connection, slotIndex, version);
            });
            this.zarboInstrument.setModuleFirmware(slotIndex, running);
            if (!isSameVersion(running, version)) throw new Error(`it still runs firmware ${running}.`);
        });
    }
}

const askVersion = (connection: IpcConnection, slot: number) => ask(connection, `SYST:SLOT:FIRM? ${slot}`);

function withoutFirmware(error: Error): string {
    if (error instanceof RefusedQuestion) return NO_FIRMWARE;
    throw error;
}

/** Answers the version that runs in the end. */
async function waitForVersion(connection: IpcConnection, slot: number, version: string): Promise<string> {
    const end = performance.now() + PATIENCE;
    for (;;) {
        const running = await askVersion(connection, slot);
        if (isSameVersion(running, version) || performance.now() > end) return running;
        await delay(PAUSE);
    }
}

/** The modules in the occupied slots. What was offered for them before is kept. */
export async function readModules(connection: IpcConnection, previous: readonly ModuleRecord[]): Promise<ModuleRecord[]> {
    const modules: ModuleRecord[] = [];
    const slots = Number(await ask(connection, 'SYST:SLOT?'));
    for (let slotIndex = 1; slotIndex <= slots; slotIndex++) {
        const moduleType = await ask(connection, `SYST:SLOT:MOD? ${slotIndex}`);
        if (moduleType === '') continue;
        const moduleRevision = await ask(connection, `SYST:SLOT:VERS? ${slotIndex}`);
        const firmwareVersion = moduleType === NO_FIRMWARE_MODULE_TYPE ? NO_FIRMWARE : await askVersion(connection, slotIndex).catch(withoutFirmware);
        const allReleases = previous.find(module => module.moduleType === moduleType)?.allReleases ?? [];
        modules.push({ slotIndex, moduleType, moduleRevision, firmwareVersion, allReleases });
    }
    return modules;
}
