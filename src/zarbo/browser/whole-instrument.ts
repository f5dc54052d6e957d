/*
 * Decides which scripts and lists can be handled in one go, and does so row by row. Each `can...`
 * function uses the same filter as its action, so a button is on just when there is a row to work
 * on and the page isn't busy.
 */
import type { ZarboInstrument } from './zarbo-instrument.ts';

/** One row after the other, while the page is busy. A row that fails says so, and keeps no other back. */
async function forEach<Row>({ setBusy }: ZarboInstrument, rows: readonly Row[], act: (row: Row) => Promise<void>): Promise<void> {
    setBusy(true);
    try {
        // The next row gets its turn only if `act` resolves. The rows have to tell their own
        // failures, as a rejection would end the loop.
        for (const row of rows) await act(row);
    } finally {
        setBusy(false);
    }
}

const scriptsToInstall = ({ scripts }: ZarboInstrument) => scripts.filter(({ canInstall }) => canInstall);
const listsToDownload = ({ lists }: ZarboInstrument) => lists.filter(({ instrumentVersionNewer }) => instrumentVersionNewer);
/**
 * A list goes up if the page has the newer version, or if the instrument has none at all.
 */
const listsToUpload = ({ lists }: ZarboInstrument) => lists.filter(({ brivonList, listOnInstrument, brivonVersionNewer }) => brivonVersionNewer || (brivonList && !listOnInstrument));

export const canInstallAllScripts = (zarboInstrument: ZarboInstrument): boolean => !zarboInstrument.busy && scriptsToInstall(zarboInstrument).length > 0;
export const canDownloadAllLists = (zarboInstrument: ZarboInstrument): boolean => !zarboInstrument.busy && listsToDownload(zarboInstrument).length > 0;
export const canUploadAllLists = (zarboInstrument: ZarboInstrument): boolean => !zarboInstrument.busy && listsToUpload(zarboInstrument).length > 0;

/**
 * The rows are picked once, before the first one runs. What an installation changes doesn't alter
 * the selection.
 */
export const installAllScripts = (zarboInstrument: ZarboInstrument): Promise<void> => forEach(zarboInstrument, scriptsToInstall(zarboInstrument), row => row.install());
export const downloadAllLists = (zarboInstrument: ZarboInstrument): Promise<void> => forEach(zarboInstrument, listsToDownload(zarboInstrument), row => row.download());
export const uploadAllLists = (zarboInstrument: ZarboInstrument): Promise<void> => forEach(zarboInstrument, listsToUpload(zarboInstrument), row => row.upload());
