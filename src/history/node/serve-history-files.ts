/*
 * Connects pages and charts to the bytes stored with history rows, which come from
 * `activityLog.readData`. Saving fetches them directly and writes them to a path. Descriptions and
 * charts use the loader registered at the end instead: it splits an address into store name and
 * id, and hands out the bytes in shared memory.
 */
import { loadBytes, registerWaveformLoader } from '../../charts/node/waveforms.ts';
import { writeFileSafely } from '../../base/node/safe-write.ts';
import type { Pages } from '../../platform/node/messages/pages.ts';
import { decodeDlog } from '../common/dlog/decode-dlog.ts';
import '../common/dlog/recognise-dlog.ts';
import { HISTORY_SAMPLES, historyFilesService, readSamplesAddress } from '../common/history-files-service.ts';
import type { ActivityLogWriter } from './activity-log-writer.ts';

/** Bytes that are copied before others get their turn. */
const PIECE = 8 << 20;

/** Lets pages save the files of the history, and charts draw their samples. Answers the way to end it. */
export function serveHistoryFiles(pages: Pages, activityLog: Pick<ActivityLogWriter, 'readData'>): () => void {
    pages.serve(historyFilesService, {
        save: async (_page, { storeName, id }, path) => {
            const data = await activityLog.readData(storeName, id);
            if (!data) throw new Error('This history item has no file');
            await writeFileSafely(path, data);
        },
        describeDlog: async (_page, address) => {
            const bytes = await loadBytes(HISTORY_SAMPLES, address);
            return (bytes && decodeDlog(new Uint8Array(bytes))) ?? null;
        }
    });
    return registerWaveformLoader(HISTORY_SAMPLES, async address => {
        const { storeName, id } = readSamplesAddress(address);
        const data = await activityLog.readData(storeName, id);
        return data ? share(data) : undefined;
    });
}

/**
 * Copies in pieces with a turn of the event loop between them: 20 MiB go as 8, 8 and 4 MiB with
 * two pauses. Empty data gives an empty buffer without entering the loop.
 */
async function share(data: Uint8Array): Promise<SharedArrayBuffer> {
    const shared = new Uint8Array(new SharedArrayBuffer(data.length));
    for (let start = 0; start < data.length; start += PIECE) {
        if (start > 0) await new Promise(setImmediate);
        // `subarray` stops at the end of the data, so the last piece may be shorter.
        shared.set(data.subarray(start, start + PIECE), start);
    }
    return shared.buffer as SharedArrayBuffer;
}
