import { compareVersions } from '../../base/common/versions.ts';
import type { InstrumentObject } from '../../instrument/browser/instrument-object.ts';
import type { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import { findScripts, type ScriptOnInstrument } from '../common/folder-listing.ts';
import type { CatalogScript, ScriptVersion } from '../common/scripts-catalog.ts';
import { type DownloadedFile, fetchFileUrl } from './downloads.ts';
import { Row } from './row.ts';
import { deleteFiles, listFolder, replaceFile, upload, useConnection, work } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

const FOLDER = '/Scripts';

/** Ends the names of files that have come but don't stand in their places yet. */
const NEW = '.new';

/** A MicroPython script that is offered online, on the instrument, or both. */
export class Script extends Row {
    readonly name: string;
    readonly key: string;
    readonly catalogScriptItem: CatalogScript | undefined;
    readonly scriptOnInstrument: ScriptOnInstrument | undefined;

    constructor(zarboInstrument: ZarboInstrument, catalogScriptItem: CatalogScript | undefined, scriptOnInstrument: ScriptOnInstrument | undefined) {
        super(zarboInstrument);
        this.name = (catalogScriptItem ?? scriptOnInstrument)!.name;
        this.key = `script ${this.name}`;
        this.catalogScriptItem = catalogScriptItem;
        this.scriptOnInstrument = scriptOnInstrument;
    }

    get description(): string {
        return this.catalogScriptItem?.description ?? '';
    }

    /** Those that are offered, the newest first. */
    get versions(): ScriptVersion[] {
        return this.catalogScriptItem?.versions.toReversed() ?? [];
    }

    get latestVersion(): string | undefined {
        return this.versions[0]?.version;
    }

    /** Known only of scripts that were installed from here. */
    get installedVersion(): string | undefined {
        return this.scriptOnInstrument?.version;
    }

    /** What the user has chosen, as long as it is offered. */
    get selectedVersion(): string | undefined {
        const chosen = this.zarboInstrument.chosenVersions.get(this.name);
        return this.versions.some(({ version }) => version === chosen) ? chosen : (this.latestVersion ?? this.installedVersion);
    }

    get canInstall(): boolean {
        return this.scriptOnInstrument === undefined && this.latestVersion !== undefined;
    }

    get canUninstall(): boolean {
        return this.scriptOnInstrument !== undefined;
    }

    get canUpdate(): boolean {
        return this.#compareSelected() > 0;
    }

    get canReplace(): boolean {
        return this.#compareSelected() < 0;
    }

    /** Puts the selected version on the instrument, in place of the one that is there. If that fails, the old one stays. */
    install = async (): Promise<void> => {
        const { name, instrument, selectedVersion, scriptOnInstrument, zarboInstrument } = this;
        const version = this.versions.find(({ version }) => version === selectedVersion);
        if (!version) return;
        await work(this, `Installing "${name}"`, async () => {
            const files = await Promise.all(version.files.map(file => fetchFileUrl(file)));
            const scripts = await useConnection(instrument, { isRecorded: true }, async connection => {
                await putFiles(connection, instrument, files, scriptOnInstrument?.files ?? []);
                return readScripts(connection, [{ name, version: version.version, files: [] }, ...zarboInstrument.scriptsOnInstrument]);
            });
            zarboInstrument.setScriptsOnInstrument(scripts);
            const installed = scripts.find(script => script.name === name)?.files ?? [];
            const missing = files.find(({ fileName }) => !installed.includes(fileName) || installed.includes(fileName + NEW));
            if (missing) throw new Error(`"${missing.fileName}" did not get to its place.`);
        });
    };

    uninstall = async (): Promise<void> => {
        const { name, instrument, scriptOnInstrument, zarboInstrument } = this;
        if (!scriptOnInstrument) return;
        await work(this, `Uninstalling "${name}"`, async () => {
            const scripts = await useConnection(instrument, { isRecorded: true }, async connection => {
                await deleteFiles(connection, FOLDER, scriptOnInstrument.files);
                return readScripts(connection, zarboInstrument.scriptsOnInstrument);
            });
            zarboInstrument.setScriptsOnInstrument(scripts);
            if (scripts.some(script => script.name === name)) throw new Error('it is still on the instrument.');
        });
    };

    /** How the selected version stands to the installed one; 0 when one of them isn't known. */
    #compareSelected(): number {
        const { installedVersion, selectedVersion } = this;
        return installedVersion === undefined || selectedVersion === undefined ? 0 : compareVersions(selectedVersion, installedVersion);
    }
}

export async function readScripts(connection: IpcConnection, previous: readonly ScriptOnInstrument[]): Promise<ScriptOnInstrument[]> {
    return findScripts(await listFolder(connection, FOLDER), previous);
}

/** The same while nothing is being installed. Removes what has come to an instrument that went off before it had all of a script. */
export async function tidyScripts(connection: IpcConnection, previous: readonly ScriptOnInstrument[]): Promise<ScriptOnInstrument[]> {
    const files = await listFolder(connection, FOLDER);
    await deleteFiles(connection, FOLDER, files.filter(isLeftover));
    return findScripts(files.filter(file => !isLeftover(file)), previous);
}

/** What scripts consist of. A script may write "values.csv.new" itself, and that isn't ours. */
const isLeftover = (file: string): boolean => /\.(py|res)\.new$/i.test(file);

/** All files are on the instrument before the first old one goes. */
async function putFiles(connection: IpcConnection, instrument: InstrumentObject, files: readonly DownloadedFile[], old: readonly string[]): Promise<void> {
    const sent: string[] = [];
    try {
        for (const { fileName, fileData } of files) {
            await upload(connection, instrument, {
                sourceData: fileData,
                sourceFileType: /\.py$/i.test(fileName) ? 'text/x-python' : 'application/octet-stream',
                destinationFileName: fileName + NEW,
                destinationFolderPath: FOLDER
            });
            sent.push(fileName + NEW);
        }
    } catch (error) {
        if (instrument.isConnected) await deleteFiles(connection, FOLDER, sent).catch(() => {});
        throw error;
    }
    for (const { fileName } of files) await replaceFile(connection, `${FOLDER}/${fileName}${NEW}`, `${FOLDER}/${fileName}`);
    const names = files.map(({ fileName }) => fileName);
    await deleteFiles(connection, FOLDER, old.filter(file => !names.includes(file)));
}
