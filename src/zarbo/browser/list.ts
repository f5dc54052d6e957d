/*
 * Shows a list from the local store and its file in the instrument's folder as one row, which can
 * be copied either way. Which side is newer is decided by dates alone, so each copy ends with the
 * same date on both sides; otherwise one of them would go on looking newer. Both copies run inside
 * work, reach the instrument through useConnection and change the store in a transaction.
 */
import { getValidFileNameFromFileName } from '../../base/common/file-names.ts';
import { HistoryItem } from '../../history/browser/model/history-item.ts';
import { type BaseList, createTableListFromData } from '../../instrument-lists/browser/model/instrument-list.ts';
import { getTableListData } from '../../instrument-lists/browser/model/list-contents.ts';
import { getCsvDataColumnDefinitions } from '../../instrument-lists/browser/model/list-instrument.ts';
import { formatListFile, parseListFile } from '../../instrument-lists/common/list-file.ts';
import { listsStore } from '../../instrument-lists/common/lists-store.ts';
import type { IpcConnection } from '../../instrument/browser/ipc-connection.ts';
import { quoteText } from '../../instrument/common/scpi/command-line.ts';
import { transaction } from '../../platform/common/database/transaction.ts';
import { fileKeyOf, type ListOnInstrument } from '../common/match-lists.ts';
import { Row } from './row.ts';
import { ask, describeError, listFolder, upload, useConnection, work } from './talk.ts';
import type { ZarboInstrument } from './zarbo-instrument.ts';

const FOLDER = '/Lists';
/**
 * Files are recognized in whatever case their ending is written.
 */
const ENDING = /\.list$/i;

/** A list that is kept here, on the instrument, or both. */
export class List extends Row {
    readonly key: string;
    readonly brivonList: BaseList | undefined;
    readonly listOnInstrument: ListOnInstrument | undefined;

    /**
     * At least one of the two lists must be given, as the key and the names are taken from
     * whichever is there. The stored list goes first, so the key stays the same when its file
     * appears on the instrument or vanishes.
     */
    constructor(zarboInstrument: ZarboInstrument, brivonList: BaseList | undefined, listOnInstrument: ListOnInstrument | undefined) {
        super(zarboInstrument);
        this.key = brivonList ? `list ${brivonList.id}` : `list file ${listOnInstrument!.name}`;
        this.brivonList = brivonList;
        this.listOnInstrument = listOnInstrument;
    }

    /**
     * The name on the instrument wins over the stored one, even if the stored list has been
     * renamed since.
     */
    get baseName(): string {
        return this.listOnInstrument?.name ?? getValidFileNameFromFileName(this.brivonList!.name);
    }

    get path(): string {
        return `${FOLDER}/${this.fileName}`;
    }

    /**
     * An existing file keeps its exact name, such as "Ramp.LIST", so that an upload writes to that
     * file and not to a second one beside it.
     */
    get fileName(): string {
        return this.listOnInstrument?.fileName ?? `${this.baseName}.list`;
    }

    get description(): string {
        return this.brivonList?.description ?? '';
    }

    get instrumentDate(): Date | undefined {
        return this.listOnInstrument?.date;
    }

    get brivonDate(): Date | undefined {
        return this.brivonList?.modifiedAt ?? undefined;
    }

    /** Also when there is none here. */
    get instrumentVersionNewer(): boolean {
        // With equal dates neither side is newer.
        return isLater(this.instrumentDate, this.brivonDate);
    }

    /** Also when there is none on the instrument. */
    get brivonVersionNewer(): boolean {
        return isLater(this.brivonDate, this.instrumentDate);
    }

    /** Takes the instrument's list over, in place of the one that is kept here. */
    download = async (): Promise<void> => {
        const { listOnInstrument, brivonList, instrument, path } = this;
        if (!listOnInstrument) return;
        await work(this, `Downloading "${path}"`, async () => {
            const file = await useConnection(instrument, { isRecorded: false }, connection => readFile(connection, path));
            const data = parseListFile(file);
            // Nothing has been stored up to here, so a file that can't be parsed leaves the kept
            // list untouched.
            if (!data) throw new Error('this is no list.');
            // The date of the file becomes the date of the stored list, which makes both sides
            // equally new.
            const { name, date: modifiedAt } = listOnInstrument;
            const table = createTableListFromData(data).toJS();
            if (!brivonList) {
                await transaction('Import instrument list', writer => writer.create(listsStore, { ...table, name, modifiedAt, oid: instrument.id }));
                return;
            }
            // The view options belong to the list kept here and outlive the replaced data; its
            // name isn't changed either.
            const { id, viewOptions } = brivonList;
            // What was drawn as curves is steps now; undo brings the curves back.
            const changes = { id, type: table.type, data: { ...table.data, viewOptions }, modifiedAt };
            await transaction('Update instrument list', writer => writer.update(listsStore, changes));
        });
    };

    /** Gives the list to the instrument. Both then have the date of the file there. */
    upload = async (): Promise<void> => {
        const { brivonList, instrument, zarboInstrument, baseName, fileName, path } = this;
        if (!brivonList) return;
        await work(this, `Uploading "${brivonList.name}"`, async () => {
            // Two stored names can lead to the same file name, and the second upload would then
            // overwrite the first. Rows for the same stored list are no rivals, while a file
            // without a stored list can be one.
            const rival = zarboInstrument.lists.find(list => list !== this && list.brivonList?.id !== brivonList.id && fileKeyOf(list.baseName) === fileKeyOf(baseName));
            if (rival) throw new Error(`"${brivonList.name}" and "${rival.brivonList?.name ?? rival.baseName}" would be the same file on the instrument. Give one of them another name.`);
            const sourceData = formatListFile(getTableListData(brivonList, instrument), getCsvDataColumnDefinitions(instrument));
            const date = await useConnection(instrument, { isRecorded: true }, async connection => {
                await upload(connection, instrument, { sourceData, destinationFileName: fileName, destinationFolderPath: FOLDER });
                // The date is asked for only after the upload, because it is the instrument that
                // dates the file.
                return readDate(connection, path);
            });
            // The row's file and the stored list get the same date, so neither counts as newer
            // afterwards.
            zarboInstrument.setListOnInstrument({ name: baseName, fileName, date });
            await transaction('Update instrument list modified date', writer => writer.update(listsStore, { id: brivonList.id, modifiedAt: date }));
        });
    };
}

/** A date that isn't known is neither earlier nor later. */
const isLater = (date: Date | undefined, other: Date | undefined): boolean => date !== undefined && (other === undefined || date > other);

/**
 * Only a history item carries the contents of a file; any other answer becomes an error, with its
 * own description if it has one.
 */
async function readFile(connection: IpcConnection, path: string): Promise<string> {
    const answer = await connection.query(`MMEMory:UPLoad? ${quoteText(path)}`);
    if (!(answer instanceof HistoryItem)) throw new Error(describeError(answer) ?? `The instrument doesn't send "${path}".`);
    return new TextDecoder().decode(await answer.loadData());
}

export async function readLists(connection: IpcConnection): Promise<ListOnInstrument[]> {
    const files = (await listFolder(connection, FOLDER)).filter(name => ENDING.test(name));
    const lists: ListOnInstrument[] = [];
    // The files are asked about one after another over the one connection. "Ramp.LIST" gives the
    // name "Ramp" and keeps its full file name for later paths.
    for (const file of files) lists.push({ name: file.replace(ENDING, ''), fileName: file, date: await readDate(connection, `${FOLDER}/${file}`) });
    return lists;
}

/** When a file was written, by the clock of the instrument. */
export async function readDate(connection: IpcConnection, path: string): Promise<Date> {
    // An answer such as "2024,3,9" becomes the numbers 2024, 3 and 9; parts that are missing turn
    // into NaN below and make the date invalid.
    const read = async (part: string) => (await ask(connection, `MMEMory:${part}? ${quoteText(path)}`)).split(',').map(Number);
    const [year = NaN, month = NaN, day = NaN] = await read('DATE');
    const [hours = NaN, minutes = NaN, seconds = NaN] = await read('TIME');
    // Date counts months from 0, so March, 3 on the instrument, is passed as 2. The parts are
    // taken as local time of this computer, whatever zone the instrument's clock is set to.
    return new Date(year, month - 1, day, hours, minutes, seconds);
}
