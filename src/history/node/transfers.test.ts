/*
 * Puts file transfers under stress and then checks each stored row against the bytes its file must
 * have. A local server plays the instrument and answers whole, in pieces, twice or by half. Three
 * connections request files from it and are aborted or disconnected at random, while another loop
 * keeps replacing the newest row. All of them share one `ActivityLogWriter` and stop once more
 * than 20 rows have data. File names are unique and fill the content, so bytes in the wrong row
 * show up.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { delay } from '../../base/common/delay.ts';
import type { BlockAnswer } from '../../instrument/common/connection-service.ts';
import { ConnectionState } from '../../instrument/common/connection-state.ts';
import { instrumentStore } from '../../instrument/common/instrument-store.ts';
import { Connection } from '../../instrument/node/connection/connection.ts';
import { parametersOf } from '../../instrument/node/testing/connection-parameters.ts';
import { TRANSPORTS } from '../../instrument/node/transports/transports.ts';
import { setDatabaseBackend } from '../../platform/common/database/database-backend.ts';
import { ApplicationDatabase, openConnection } from '../../platform/node/database/application-database.ts';
import { createMainBackend } from '../../platform/node/database/main-backend.ts';
import { activityLogStore } from '../common/activity-log-store.ts';
import { historySessionsStore } from '../common/history-sessions-store.ts';
import { ActivityLogWriter } from './activity-log-writer.ts';
import { runHistoryService } from './testing/run-history-service.ts';

interface Row {
    id: string;
    type: string;
    message: string;
    data: Buffer;
}

const choose = <Value>(...values: Value[]): Value => values[Math.floor(Math.random() * values.length)]!;

/** Tells by each of its parts which one it is. */
const fileNamed = (name: number, length: number) => Buffer.alloc(length, `file ${name};`);

/** "FILE? 7 100 whole" gives file 7, which has 100 bytes. */
async function answer(socket: Socket, message: string): Promise<void> {
    if (message === '*IDN?') return void socket.write('Maker,Model,0,0\n');
    const [name, length, how] = message.split(' ').slice(1);
    // A block is "#8", eight digits for the length, the bytes and a line end: 100 bytes are
    // announced as "#800000100".
    const block = Buffer.concat([Buffer.from(`#8${length!.padStart(8, '0')}`), fileNamed(Number(name), Number(length)), Buffer.from('\n')]);
    if (how === 'whole') socket.write(block);
    else if (how === 'twice') socket.write(Buffer.concat([block, block]));
    else if (how === 'broken') socket.write(block.subarray(0, block.length / 2));
    else {
        // A file of 5,000,000 bytes makes a block of 5,000,011 with its header and line end, and
        // so takes 26 writes.
        for (let start = 0; start < block.length; start += 200_000) {
            socket.write(block.subarray(start, start + 200_000));
            await delay(Math.random() * 4);
        }
    }
}

const server = createServer(socket => {
    // Answers on one socket are chained, so a query that comes while a block is still being sent
    // in pieces can't put its answer into the middle of it.
    let last = Promise.resolve();
    // Clients disconnect in the middle of transfers. Without a listener, the resulting socket
    // error would be thrown and end the test run.
    socket.on('error', () => {}).on('data', data => {
        for (const message of data.toString().trim().split('\n')) last = last.then(() => answer(socket, message));
    });
});
let folder: string;
let database: ApplicationDatabase;
let worker: ReturnType<typeof openConnection>;

beforeEach(async () => {
    // Port 0 lets the system choose a free one, which the test reads from `server.address()`.
    await new Promise<void>(resolve => server.listen(0, '127.0.0.1', resolve));
    folder = mkdtempSync(join(tmpdir(), 'transfers-'));
    database = new ApplicationDatabase(join(folder, 'storage.db'), { stores: [instrumentStore, historySessionsStore, activityLogStore] });
    // The services get a connection of their own to the same file, apart from that of the main
    // database, though they run in this thread.
    worker = openConnection(database.path);
    const runService = async (name: string, input: unknown) => {
        // Lets other transfers and deletions come between a request to a service and its work.
        await delay(Math.random() * 20);
        return runHistoryService(name, input, { databasePath: database.path, database: worker, writer: worker });
    };
    setDatabaseBackend(createMainBackend(database, runService));
});

afterEach(() => {
    setDatabaseBackend(undefined);
    server.close();
    worker.close();
    database.close();
    // Comes after both connections are closed, because some systems refuse to remove files that
    // are open.
    rmSync(folder, { recursive: true });
});

test('every file gets its own row and its own bytes, whatever happens to others and to the rows meanwhile', async () => {
    const log = new ActivityLogWriter(database);
    const countStored = database.connection.prepare('SELECT count(*) FROM activityLog WHERE data IS NOT NULL').pluck();
    const isEnough = () => Number(countStored.get()) > 20;
    let files = 0;

    const receiveFiles = async () => {
        const lastConnection = parametersOf({ ethernetParameters: { address: '127.0.0.1', port: (server.address() as AddressInfo).port } });
        const connection = new Connection({
            instrument: () => ({ id: '1', commandsProtocol: 'SCPI', commandLineEnding: 'newline', lastConnection }),
            activityLog: log,
            transports: TRANSPORTS,
            onStatus: () => {},
            onIdentified: () => {}
        });
        while (!isEnough()) {
            // A connection that was dropped by one of the timers below is opened again here, so
            // the loop goes on until enough is stored.
            if (connection.status.state === ConnectionState.IDLE) connection.connect();
            await delay(2);
            if (!connection.isConnected) continue;
            // The counter is shared by the three loops, so no two requests use the same name.
            const name = ++files;
            const length = choose(20, 100_000, 1_100_000, 5_000_000);
            // About one request in ten is aborted, and as many lose their connection, up to 20 ms
            // after they were sent. A timer may also fire after its own request has ended and hit
            // the next one.
            if (Math.random() < 0.1) setTimeout(() => connection.abortLongOperation(), Math.random() * 20);
            if (Math.random() < 0.1) setTimeout(() => connection.isConnected && connection.disconnect(), Math.random() * 20);
            const how = choose('whole', 'in pieces', 'twice', 'broken');
            // A broken block doesn't complete by itself, so it gets the short timeout. Others
            // sometimes get it as well, so that complete files can run out of time too.
            const query = connection.send(`FILE? ${name} ${length} ${how}`, { isQuery: true, timeout: how === 'broken' ? 100 : choose(100, 2000) });
            // Failed queries are expected here and give undefined; an answer that does arrive must
            // be exactly the file that was asked for.
            const received = (await query.catch(() => undefined)) as BlockAnswer | undefined;
            if (received) expect(fileNamed(name, length).equals(received.data)).toBe(true);
        }
        if (connection.isConnected) connection.disconnect();
    };

    const notes = new Map<string, string>();
    // Deletes the newest row, which may belong to a file that is still being received, and logs a
    // note right after. If a late block were stored by position or under a reused id, it would end
    // up in that note.
    const replaceNewestRow = async () => {
        const newest = database.connection.prepare('SELECT CAST(max(id) AS TEXT) FROM activityLog').pluck();
        while (!isEnough()) {
            await delay(Math.random() * 30);
            await database.whenWritable(() => {
                const id = newest.get() as string | null;
                if (id !== null) log.logDelete({ id });
                // The newest row may be an earlier note, which then must no longer be expected.
                // `notes` thus holds just the notes that should be left at the end.
                notes.delete(id ?? '');
                const message = `Note ${notes.size}`;
                notes.set(log.log({ type: 'activity-log/note', message }, {}), message);
            });
        }
    };

    await Promise.all([receiveFiles(), receiveFiles(), receiveFiles(), replaceNewestRow()]);
    // Rows may still be waiting for their data when the loops end, so the checks have to come
    // after this.
    await log.finish();
    const read = (where: string) =>
        database.connection.prepare(`SELECT CAST(id AS TEXT) AS id, type, message, data FROM activityLog WHERE ${where}`).all() as Row[];
    const stored = read('data IS NOT NULL');
    for (const { type, message, data } of stored) {
        // Nobody can tell where a broken block ends: the answer to "*IDN?" may have filled it up.
        if (data.includes('Maker,Model')) continue;
        // The first 20 bytes are enough to hold the name, as in "file 123;", without decoding
        // megabytes.
        const name = Number(/^file (\d+);/.exec(data.toString('latin1', 0, 20))![1]);
        expect([type, JSON.parse(message)]).toMatchObject(['instrument/file-download', { state: 'success', dataLength: data.length }]);
        expect(fileNamed(name, data.length).equals(data)).toBe(true);
    }
    // A download row may lack data only if its message says that it timed out or was aborted.
    for (const { message } of read("data IS NULL AND type = 'instrument/file-download'")) expect(JSON.parse(message).state).toMatch(/timeout|abort/);
    // The notes that remain have their own ids and texts, so none was overwritten by a file or
    // lost.
    expect(read("type = 'activity-log/note'").map(({ id, message }) => [id, message])).toEqual([...notes]);
});
