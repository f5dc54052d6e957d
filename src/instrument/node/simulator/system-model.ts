import { checkFirmwareFile } from '../../common/firmware-file.ts';
import type { InstrumentFiles } from './instrument-files.ts';

export interface Module {
    model: string;
    revision: string;
    /** Absent for a module that has none of its own. */
    firmware?: string | undefined;
}

/** Where the firmware for the next start lies. */
const NEXT_FIRMWARE = '/o.s';

/** The modules of the instrument, and what runs on it. */
export class SystemModel {
    firmware = '1.7.3';
    /** By their slots; some are empty. */
    readonly modules: (Module | undefined)[] = [
        { model: 'QP40', revision: 'R3B4', firmware: '1.2.0' },
        { model: 'QP40', revision: 'R3B2', firmware: '1.1.4' },
        undefined,
        { model: 'QM08', revision: 'R1B2', firmware: '0.9.1' },
        { model: 'QS10', revision: 'R1B1' }
    ];
    runningScript = '';
    readonly #files: InstrumentFiles;

    constructor(files: InstrumentFiles) {
        this.#files = files;
    }

    /** Begins with the firmware that lies ready. A damaged one is left alone. */
    restart(): void {
        this.runningScript = '';
        const file = this.#files.get(NEXT_FIRMWARE);
        if (file) this.firmware = readTitle(file)?.version ?? this.firmware;
    }

    /** Answers whether the file is one for the module. */
    installModuleFirmware(module: Module, file: Uint8Array): boolean {
        const title = readTitle(file);
        if (title?.model !== module.model || module.firmware === undefined) return false;
        module.firmware = title.version;
        return true;
    }
}

/** Firmware files for this instrument are titled by model and version. */
function readTitle(file: Uint8Array): { model: string; version: string } | undefined {
    try {
        const [model = '', version] = checkFirmwareFile(file).split(' ');
        return version === undefined ? undefined : { model, version };
    } catch {
        return undefined;
    }
}
