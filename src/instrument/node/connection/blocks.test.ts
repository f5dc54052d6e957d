/*
 * Checks answers that come as data blocks: '#', the number of digits, the length in those digits,
 * then the bytes. The query receives the data with its history entry, while the row's JSON message
 * tells how far the transfer got, from progress to success, timeout, error or abort. The tests
 * follow a block from its header to its conversion, and through the ways it can break off. The
 * bytes left over from a broken block must reach neither the next query nor, as garbage, the
 * history.
 */
import { afterEach, beforeEach, describe, expect, it, onTestFinished, vi } from 'vitest';
import { type DatabaseBackend, setDatabaseBackend } from '../../../platform/common/database/database-backend.ts';
import { detectFileType } from '../../common/files/file-type.ts';
import { Bench, IDENTIFICATION, pass, settle } from '../testing/bench.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/** As much of a file as tells what it is. */
const BMP = `BM${'\0'.repeat(12)}\x28\0\0\0`;

describe('blocks', () => {
    // The row of a block is changed in place as it proceeds, so index 0 stays the first block in
    // whatever state it is.
    const block = (bench: Bench, index = 0) => JSON.parse(bench.log.messages('instrument/file-download')[index]);

    // In '#15hello' the 1 announces one digit and the 5 five bytes. What ends the line is optional
    // and belongs to the block, so it must not count as an answer to the query after it.
    it.each([
        ['at once', ['#15hello\n']],
        ['without a line end', ['#15hello']],
        ['with a zero byte', ['#15hello\0']],
        ['in pieces', ['#', '1', '5h', 'el', 'lo', '\r\n']],
        ['behind the end of the line before', ['\n#15hello\n']]
    ])('answer a query %s', async (_, chunks) => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        bench.receive(...chunks);
        await settle();
        const { logEntry, data } = query.result as any;
        expect(Buffer.from(data).toString()).toBe('hello');
        expect(logEntry).toMatchObject({ id: '2', oid: '7', type: 'instrument/file-download' });
        expect(block(bench)).toEqual({ state: 'success', dataLength: 5, fileType: { mime: 'application/octet-stream' } });
        expect(bench.answers).toEqual([]);
        const next = bench.query('Y?');
        bench.receive('1\n');
        await settle();
        expect(next.result).toBe(1);
    });

    it('come one after the other, even when the end of the first one comes late', async () => {
        const bench = await new Bench().connect();
        const queries = [bench.query('X?'), bench.query('Y?'), bench.query('Z?', { queryResponseType: 'non-standard-data-block' })];
        // The line end of 'hello' comes when Y? may already be waiting, and is skipped. Z? has no
        // header to look for, so its own line end and zero byte are part of the data.
        bench.receive('#15hello', '\n', '#15world', '\r\n', '\n\0raw');
        await pass(2500);
        expect(queries.map(({ result }) => Buffer.from((result as any).data).toString())).toEqual(['hello', 'world', '\n\0raw']);
        expect(bench.answers).toEqual([]);
    });

    it.each([
        ['as a PNG file', async () => Buffer.from('png'), 'png', 'image/png'],
        ['as it is when it can not be converted', async () => Promise.reject(new Error('image load failed')), BMP, { ext: 'bmp', mime: 'image/bmp' }],
        ['as it is when that takes too long', () => new Promise(() => {}), BMP, { ext: 'bmp', mime: 'image/bmp' }]
    ])('with a BMP picture keep it %s', async (_, runService, content, fileType) => {
        setDatabaseBackend({ runService } as unknown as DatabaseBackend);
        // The backend is shared by the whole module, so it has to be removed again even when the
        // test fails.
        onTestFinished(() => setDatabaseBackend(undefined));
        vi.spyOn(console, 'error').mockReturnValue();
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        const next = bench.query('Y?', { timeout: 10_000 });
        bench.receive(`#218${BMP}`, '\n');
        // The picture is complete but not yet converted. Y? is held back until that is done or
        // given up, which is why it has a timeout beyond the 5000 ms.
        expect(bench.written).toEqual(['X?\n']);
        await pass(5000);
        expect(Buffer.from((query.result as any).data).toString('latin1')).toBe(content);
        expect(block(bench)).toEqual({ state: 'success', dataLength: content.length, fileType });
        bench.receive('1\n');
        await settle();
        expect(next.result).toBe(1);
    });

    it('with a large BMP picture keep all of the PNG file', async () => {
        const png = Buffer.alloc(2 << 20, 'png');
        setDatabaseBackend({ runService: async () => png } as unknown as DatabaseBackend);
        onTestFinished(() => setDatabaseBackend(undefined));
        const bench = await new Bench().connect();
        bench.query('X?');
        // 3 << 20 is 3145728, which has seven digits. The three pieces fill that length exactly,
        // but the PNG file has only 2 MB: its own length has to count, not that of the block.
        bench.receive(`#7${3 << 20}${BMP}`, '.'.repeat(1 << 20), '.'.repeat((2 << 20) - BMP.length));
        await settle();
        expect(png.equals(bench.log.rows.at(-1)!.data!)).toBe(true);
    });

    it('that break off end the query within its time, and their rest answers nobody', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?', { timeout: 1000 });
        // 100 bytes are announced and three come. Data that has begun to arrive does not extend
        // the timeout of 1000 ms.
        bench.receive('#3100ab', 'c');
        await pass(100);
        expect(block(bench)).toMatchObject({ state: 'progress', dataLength: 3 });
        await pass(900);
        expect(query.result).toEqual(new Error('Timeout while executing query: X?'));
        expect(block(bench).state).toBe('timeout');
        bench.receive('de\nf\n');
        const next = bench.query('Y?');
        // '#1' looks like the start of another block, but is still among the 100 announced bytes
        // or their remains. Everything up to the identification is dropped, and the history keeps
        // just the 1.
        bench.receive('#1\n\n', `${IDENTIFICATION}\n`, '1\n');
        await pass(1);
        expect(next.result).toBe(1);
        expect(bench.answers).toEqual(['1\n']);
    });

    it('that were aborted leave no garbage in the history, though the instrument pauses', async () => {
        const bench = await new Bench().connect();
        bench.query('X?');
        bench.receive('#3100abc');
        bench.connection.abortLongOperation();
        await settle();
        for (const piece of ['de\nf', 'gh', '\nij']) {
            bench.receive(piece);
            await pass(1000);
        }
        // The identification follows the rest of the block without a line end between them, so it
        // must be found at the end of a line too. From there on lines count again, and 'news' is
        // recorded.
        bench.receive(`k${IDENTIFICATION}\n`, 'news\n');
        await pass(10);
        expect(bench.answers).toEqual(['news\n']);
    });

    it('without a header end with a silence, and what comes after it answers nobody', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?', { queryResponseType: 'non-standard-data-block' });
        const next = bench.query('Y?');
        bench.receive('ab\n', 'cd');
        // Without a length, 2500 ms of silence after the last byte are the only sign of the end.
        // The line end after 'ab' is data.
        await pass(2499);
        expect(query.result).toBeUndefined();
        await pass(1);
        expect(Buffer.from((query.result as any).data).toString()).toBe('ab\ncd');
        // The silence may have been a mere pause, so Y? isn't sent without a check. The 'ef' that
        // follows shows why.
        expect(bench.written).toEqual(['X?\n', '*IDN?\n']);
        bench.receive('ef\n', `${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    // '-12' has the three characters announced and could be read as a number, but a length
    // consists of digits. The bytes of a failed header still appear in the history.
    it.each([
        ['#N/A\n', 'Expected the number of decimal digits'],
        ['#0abc', 'Expected the number of data bytes to follow'],
        ['#3-12abcdef', 'Expected the number of data bytes to follow']
    ])('with a malformed header fail: %s', async (header, error) => {
        const bench = await new Bench().connect();
        const first = bench.query('X?');
        bench.receive(header);
        await settle();
        expect(first.result).toEqual(new Error(error));
        expect(block(bench)).toEqual({ state: 'error', error });
        expect(bench.answers.join('')).toContain(header);
    });

    it.each([
        ['as what they are', async (_: string, bytes: Uint8Array) => detectFileType(bytes), 'application/octet-stream'],
        ['as what they begin with when that takes too long', () => new Promise(() => {}), 'text/csv']
    ])('with long tables are read elsewhere and kept %s', async (_, runService, mime) => {
        setDatabaseBackend({ runService } as unknown as DatabaseBackend);
        onTestFinished(() => setDatabaseBackend(undefined));
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        // 10,000 lines of eight characters and five more make 80,005 bytes, hence '#5'. The x in
        // the last line spoils the table: the whole is no CSV, while its beginning looks like one.
        const table = `${'1.5,2.5\n'.repeat(10_000)}1,2,x`;
        bench.receive(`#5${table.length}${table}\n`);
        await pass(5000);
        expect((query.result as any).data).toHaveLength(table.length);
        expect(block(bench)).toMatchObject({ state: 'success', fileType: { mime } });
    });

    it('begin nowhere in a quoted text, however long it is and in however many pieces it comes', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        // '#12' would be a header outside the quotes. A piece has 65,000 characters, so whether a
        // quote is open must be remembered across all 300 of them.
        const piece = `${'x'.repeat(1000)}${',#12'.repeat(16_000)}`;
        bench.receive('1,"', ...Array<string>(300).fill(piece), '",#', '12ab\n');
        await settle();
        // The 5 are the characters around the pieces: three in '1,"' and two in '",'. The block
        // then begins with the '#' and ends with 'ab'.
        expect(bench.answers.join('')).toHaveLength(5 + 300 * piece.length);
        expect(Buffer.from((query.result as any).data).toString()).toBe('ab');
    });

    it('that are too large for the memory fail', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        bench.receive('#9999999999abc');
        vi.spyOn(Buffer, 'allocUnsafeSlow').mockImplementation(() => {
            throw new RangeError('Array buffer allocation failed');
        });
        onTestFinished(() => void vi.restoreAllMocks());
        // With no memory for the announced 999,999,999 bytes there is no place to offer the host.
        // The failure must reach the query as an error and not be thrown here.
        expect(bench.host.destination!()).toBeUndefined();
        bench.receive('abc');
        await settle();
        expect(query.result).toEqual(new Error('Array buffer allocation failed'));
        expect(block(bench).state).toBe('error');
    });

    it('that end with the connection change nothing in the next one', async () => {
        const bench = await new Bench().connect();
        bench.receive('#3100abc');
        bench.host.disconnected();
        await bench.connect();
        // The unfinished block of the former connection must not block this operation. The message
        // below names another operation, not a file transfer, so the old block is gone.
        bench.connection.startLongOperation(() => ({ kind: 'plotter', isDone: false, isListening: true, receive: () => undefined, abort: () => {} }));
        await expect(bench.connection.send('Y')).rejects.toThrow('another operation in progress');
    });

    it('refuse other commands while they come, and can be aborted', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        bench.receive('#3100abc');
        // The command is refused at once instead of waiting. It is not written, but the history
        // gets the error.
        await expect(bench.connection.send('Y')).rejects.toThrow('file transfer in progress');
        expect(bench.written).toEqual(['X?\n']);
        await settle();
        expect(bench.answers).toEqual(['**ERROR: file transfer in progress\n']);
        bench.connection.abortLongOperation();
        await settle();
        expect(query.result).toEqual(new Error('Aborted'));
        expect(block(bench)).toEqual({ state: 'abort' });
    });
});
