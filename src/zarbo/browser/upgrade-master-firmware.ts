/*
 * Puts new main firmware on a connected instrument, from a file the user picks or from a published
 * release. The two entry points differ in how they prepare a `Source`; `upgrade` then does the
 * rest for both. The order matters: prepare and check, send under a temporary name, move into
 * place, restart, connect again, and only then read the version. An error thrown at any of these
 * steps ends the job, and `workInSteps` shows its text in the toast.
 */
import { runInAction, when } from 'mobx';
import { checkFirmwareFile } from '../../instrument/common/firmware-file.ts';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import type { UploadInstructions } from '../../instrument/common/upload-instructions.ts';
import { showOpenDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import type { ToastUpdate } from '../../ui/browser/toast/toast.tsx';
import { ALL_FILES } from '../../ui/common/file-dialog.ts';
import { isSameVersion } from '../common/releases.ts';
import { downloads, fetchFileUrl, hostOf, readLocalFile } from './downloads.ts';
import { ask, replaceFile, upload, useConnection, workInSteps } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

/** Where the firmware arrives, and from where the instrument takes it when it starts. */
const ARRIVED = '/_o.s';
const INSTALLED = '/o.s';

/** An instrument that still answers after this time has not ended the connection with its restart, in milliseconds. */
const RESTART_BEGINS = 15_000;
/** How long to wait before each attempt to reach it again. It needs a while to take its firmware over. */
const ATTEMPTS = [500, 1000, 2000, 4000, 8000, 15_000, 30_000, 60_000];

/**
 * A local file is given by its path alone; a download brings its bytes along and leaves the path
 * empty.
 */
type Source = Pick<UploadInstructions, 'sourceFilePath'> & Partial<Pick<UploadInstructions, 'sourceData' | 'sourceFileType'>>;

/** Installs a file of this computer. */
export async function upgradeMasterFirmwareWithLocalFile(zarboInstrument: ZarboInstrument): Promise<void> {
    const filters = [
        { name: 'SREC files', extensions: ['srec'] },
        ALL_FILES
    ];
    const { filePaths } = await showOpenDialog({ filters });
    const [sourceFilePath] = filePaths;
    // Without a chosen file the job ends here, before the page turns busy or a toast appears.
    if (sourceFilePath === undefined) return;
    // No version is known for a local file. The `undefined` makes `seeWhatRuns` report what runs
    // without comparing it.
    await upgrade(zarboInstrument, undefined, async () => {
        // The bytes read here serve the check only; the upload gets the path.
        checkFirmwareFile(await readLocalFile(sourceFilePath));
        return { sourceFilePath };
    });
}

/** Installs a published version, newer or older. */
export async function upgradeMasterFirmwareToVersion(zarboInstrument: ZarboInstrument, version: string): Promise<void> {
    const host = hostOf(downloads.addressOf('FIRMWARE_RELEASES_URL'));
    await upgrade(zarboInstrument, version, async tell => {
        const { allReleases } = zarboInstrument.mcu;
        if (!allReleases) throw new Error('Press Refresh button ...');
        // The tag has to match exactly here, while the comparison after the restart goes through
        // `isSameVersion`.
        const release = allReleases.find(({ tag_name: tag }) => tag === version);
        if (!release) throw new Error(`Failed to obtain release information from ${host} ...`);
        const asset = release.assets.find(({ name }) => name.endsWith('.srec'));
        if (!asset) throw new Error(`Failed to obtain release asset information from ${host} ...`);
        tell(`Downloading firmware file from the ${host}, please wait ...`);
        // The digest goes along so that a file other than the published one is refused. A release
        // may come without a digest, so the contents are checked in the next step too.
        const { fileData: sourceData } = await fetchFileUrl(asset.browser_download_url, asset.digest);
        checkFirmwareFile(sourceData);
        return { sourceFilePath: '', sourceData, sourceFileType: 'application/octet-stream' };
    });
}

/** The instrument keeps its firmware until a whole, sound file has arrived there. In the end it is asked what it runs. */
async function upgrade(zarboInstrument: ZarboInstrument, version: string | undefined, prepare: (tell: (step: string) => void) => Promise<Source>): Promise<void> {
    const { instrument } = zarboInstrument;
    // Both flags change in one action, so no observer sees one without the other.
    const setBusy = (isBusy: boolean) => runInAction(() => (zarboInstrument.isUploadingMasterFirmware = zarboInstrument.busy = isBusy));
    await workInSteps({ instrument, setBusy }, { render: 'Starting ...', isLoading: true }, async tell => {
        const tellStep = (render: string) => tell({ render });
        const source = await prepare(tellStep);
        // This catch covers `install` only. Once the connection is lost, the error of the
        // interrupted step can't tell whether the move took place, so another text replaces it.
        // Errors with the connection still up pass unchanged.
        await install(instrument, source, tellStep).catch(error => {
            throw instrument.isConnected ? error : new Error(`The connection has ended during the upgrade. Connect ${instrument.name} again to see which firmware runs.`);
        });
        tellStep('Loading continues on the Zarbo ...');
        return seeWhatRuns(zarboInstrument, version);
    });
}

/**
 * All steps share one turn of `useConnection`, so no other job of this page gets between the
 * upload, the move and the restart.
 */
function install(instrument: InstrumentObject, source: Source, tell: (step: string) => void): Promise<void> {
    return useConnection(instrument, { isRecorded: true }, async connection => {
        tell(`Sending firmware file to the ${instrument.name}, please wait ...`);
        // The upload wants folder and name apart: `/_o.s` becomes `_o.s` in `/`.
        await upload(connection, instrument, { ...source, destinationFileName: ARRIVED.slice(1), destinationFolderPath: '/' });
        // Comes only after the upload has completed. A transfer that breaks off leaves the file at
        // `INSTALLED` as it was.
        await replaceFile(connection, ARRIVED, INSTALLED);
        // Fails when the file isn't there.
        await ask(connection, `MMEM:DATE? "${INSTALLED}"`);
        tell('Restarting Zarbo...');
        // Unlike `order`, this asks for no `*OPC?`, so the job doesn't hang on an answer from an
        // instrument that is restarting.
        await connection.command(':SYST:DEL 1000; :SYST:RES');
    });
}

/**
 * The refresh has to follow the restart, as `mcu` would otherwise still hold the version read
 * before it.
 */
async function seeWhatRuns(zarboInstrument: ZarboInstrument, version: string | undefined): Promise<ToastUpdate> {
    const { instrument } = zarboInstrument;
    await waitForRestart(zarboInstrument);
    await zarboInstrument.refresh();
    const { firmwareVersion } = zarboInstrument.mcu;
    // A refresh completes without an error even if the connection ends meanwhile, and `mcu` then
    // keeps the old version. Hence the second look at `isConnected`.
    if (firmwareVersion === undefined || !instrument.isConnected) throw new Error(`${instrument.name} doesn't tell which firmware runs now.`);
    // If 1.8.0 was sent and the instrument comes back with 1.7.3, the upgrade counts as failed.
    if (version !== undefined && !isSameVersion(firmwareVersion, version)) throw new Error(`${instrument.name} did not take version ${version} over: it runs ${firmwareVersion}.`);
    return { render: `${instrument.name} runs firmware ${firmwareVersion}.`, type: 'success', autoClose: 5000 };
}

/** Connects again. Fails when the instrument doesn't come back, or the user doesn't want it to. */
async function waitForRestart(zarboInstrument: ZarboInstrument): Promise<void> {
    const { instrument } = zarboInstrument;
    const { connection, name } = instrument;
    // `when` rejects on its timeout. The connection is then ended from this side, so that the loop
    // starts from an ended one in either case.
    await when(() => !instrument.isConnected, { timeout: RESTART_BEGINS }).catch(() => connection.disconnect());
    // Eight attempts, whose pauses add up to 120.5 seconds, not counting the time each attempt to
    // connect takes.
    for (const pause of ATTEMPTS) {
        // That it has ended is no news.
        await connection.dismissError();
        // The pause ends early if the instrument gets connected in another way meanwhile. Its
        // timeout is the normal case and no failure.
        await when(() => instrument.isConnected, { timeout: pause }).catch(() => {});
        if (!instrument.isConnected && !zarboInstrument.isTerminated) {
            await connection.connect();
            // The state decides, not the return of `connect()`: the checks below need an attempt
            // that is over.
            await when(() => !connection.isTransitionState);
        }
        if (instrument.isConnected) return;
        // An attempt that neither connected nor left an error counts as called off, and so does a
        // page that is closed. After an attempt with an error the next, longer pause follows.
        const isGivenUp = zarboInstrument.isTerminated || connection.error === undefined;
        if (isGivenUp) break;
    }
    throw new Error(`${name} has been restarted. Connect it to see which firmware runs.`);
}
