import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ConnectionErrorCode, ConnectionState } from '../../common/connection-state.ts';
import { Bench, IDENTIFICATION, pass, settle } from '../testing/bench.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('answers', () => {
    it.each([
        ['in one piece', ['12.5\n'], 12.5],
        ['with both line ends', ['12.5\r\n'], 12.5],
        ['with a carriage return', ['12.5\r', '\n'], 12.5],
        ['in many pieces', ['1', '2', '.', '5\r', '\n'], 12.5],
        ['after an empty line', ['\r\n', '\n\0', 'text\n'], 'text'],
        ['with an error', ['**ERROR: -113,"Undefined header"\n'], { error: '**ERROR: -113,"Undefined header"' }],
        ['as a number in another base', ['#H1F\n'], '#H1F'],
        ['as such a number in pieces', ['#', 'H1', 'F\n'], '#H1F'],
        ['with any bytes', ['\x80\xff µ\n'], '\x80\xff µ']
    ])('come %s', async (_, chunks, answer) => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        bench.receive(...chunks);
        await settle();
        expect(query.result).toEqual(answer);
        expect(bench.log.messages('instrument/request')).toEqual(['X?']);
        expect(bench.answers).toHaveLength(1);
    });

    it('keep the start of a line for as long as the query waits', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?', { timeout: 1e10 });
        bench.receive('12');
        await pass(4000);
        expect(query.result).toBeUndefined();
        bench.receive('34.5\n');
        await settle();
        expect(query.result).toBe(1234.5);
        expect(bench.answers).toEqual(['1234.5\n']);
    });

    it('go to their own query when the instrument says more than it was asked', async () => {
        const bench = await new Bench().connect();
        const first = bench.query('HELP?');
        bench.receive('one\ntwo\nth');
        await settle();
        const second = bench.query('B?');
        expect(bench.written).toEqual(['HELP?\n', '*IDN?\n']);
        bench.receive('ree\n', 'four\n', `${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe('B?\n');
        bench.receive('2\n');
        await settle();
        expect([first.result, second.result]).toEqual(['one', 2]);
        expect(bench.answers.join('')).toBe('one\ntwo\nthree\nfour\n2\n');
    });

    it('never go to another query when they come too late', async () => {
        const bench = await new Bench().connect();
        const late = bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        expect(late.result).toEqual(new Error('Timeout while executing query: SLOW?'));

        const next = bench.query('X?');
        expect(bench.written).toEqual(['SLOW?\n', '*IDN?\n']);
        await pass(1000);
        bench.receive('late', `\n${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe('X?\n');
        bench.receive('42\n');
        await settle();
        expect(next.result).toBe(42);
        expect(bench.answers).toEqual(['late\n', '42\n']);

        bench.query('Y?');
        expect(bench.written.at(-1)).toBe('Y?\n');
    });

    it('never go to a query that still has to keep its distance from the one before', async () => {
        const bench = await new Bench().connect();
        const first = bench.query('A?', { delay: 100 });
        await pass(100);
        bench.receive('1\n');
        const second = bench.query('B?', { delay: 100 });
        const third = bench.query('C?', { delay: 100, timeout: 10 });
        await pass(50);
        bench.receive('and more\n');
        await pass(50);
        expect(bench.written).toEqual(['A?\n', '*IDN?\n']);
        bench.receive(`${IDENTIFICATION}\n`);
        await pass(100);
        bench.receive('2\n');
        await pass(50);
        expect([first.result, second.result]).toEqual([1, 2]);
        expect(third.result).toEqual(new Error('Timeout while executing query: C?'));
        await pass(100);
        expect(bench.written).toEqual(['A?\n', '*IDN?\n', 'B?\n']);
    });

    it('never go to a query when they belong to a command line with a question in it', async () => {
        const bench = await new Bench().connect();
        void bench.connection.send('VOLT 5;VOLT?');
        const query = bench.query('CURR?');
        bench.receive('5\n', `${IDENTIFICATION}\n`);
        void bench.connection.send('VOLT 6;VOLT?');
        expect(bench.written.at(-1)).toBe('CURR?\n');
        bench.receive('1\n');
        expect(bench.written.at(-1)).toBe('VOLT 6;VOLT?\n');
        await settle();
        expect(query.result).toBe(1);
    });

    it('never go to another query when only their rest comes too late', async () => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        bench.receive('12');
        await pass(100);
        const next = bench.query('X?');
        await pass(1000);
        bench.receive('34');
        await pass(1000);
        bench.receive('.5\n', `${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it('stay with their query while an instrument is silent again and again', async () => {
        const bench = await new Bench().connect();
        const silent = [bench.query('A?', { timeout: 100 }), bench.query('B?', { timeout: 100 }), bench.query('C?', { timeout: 100 })];
        await pass(300);
        expect(silent.map(({ result }) => (result as Error).message)).toEqual(
            ['A?', 'B?', 'C?'].map(command => `Timeout while executing query: ${command}`)
        );
        await pass(5);
        expect(bench.log.messages('instrument/request')).toEqual(['A?', 'B?', 'C?']);
        const next = bench.query('X?');
        void bench.connection.send('ABORT');
        expect(bench.written).toEqual(['A?\n', '*IDN?\n', 'ABORT\n']);
        // It may have heard nothing while it was busy.
        await pass(2000);
        expect(bench.written.at(-1)).toBe('*IDN?\n');
        bench.receive(`a\n${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe('X?\n');
        bench.receive(`${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
        expect(bench.answers).toEqual(['a\n', '42\n']);
    });

    it('never go to another query when the instrument has caught up with half a line', async () => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?');
        await pass(2000);
        expect(bench.written).toEqual(['SLOW?\n', '*IDN?\n', '*IDN?\n']);
        bench.receive(`late\n${IDENTIFICATION}\n${IDENTIFICATION.slice(0, 6)}`, `${IDENTIFICATION.slice(6)}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it.each([
        ['> ', 0],
        ['=>\r\n', 0],
        ['=>\r\n', 50]
    ])('come from an instrument that ends everything with the prompt %j, at a distance of %i ms', async (prompt, delay) => {
        const bench = await new Bench().connect();
        const answers: Record<string, string> = { '*IDN?\n': `${IDENTIFICATION}\r\n`, 'X?\n': '42\r\n' };
        bench.onWrite = message => setTimeout(() => bench.receive((answers[message] ?? '') + prompt), 1);
        for (let round = 0; round < 3; round++) {
            const query = bench.query('X?', { delay });
            await pass(200);
            expect(query.result).toBe(42);
            void bench.connection.send('SET', { delay });
            await pass(100);
        }
    });

    it('come again soon after an instrument was away for long', async () => {
        const bench = await new Bench().connect();
        for (let minute = 0; minute < 20; minute++) {
            bench.query('X?', { timeout: 60_000 });
            await pass(60_000);
        }
        bench.onWrite = message => setTimeout(() => bench.receive(message === '*IDN?\n' ? `${IDENTIFICATION}\n` : '42\n'), 10);
        const query = bench.query('X?', { timeout: 60_000 });
        await pass(31_000);
        expect(query.result).toBe(42);
    });

    it.each([`*IDN?`, '*OPC?;*idn?'])('come when the identification is asked for: %s', async command => {
        const bench = await new Bench().connect();
        bench.query('*IDN?', { timeout: 100 });
        await pass(100);
        const query = bench.query(command);
        bench.receive(`${IDENTIFICATION}\n`);
        expect(bench.written).toEqual(['*IDN?\n', '*IDN?\n']);
        bench.receive(`${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe(`${command}\n`);
        bench.receive('this\n');
        await settle();
        expect(query.result).toBe('this');
    });

    it('go on when the instrument calls itself by another name', async () => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?', { timeout: 10_000 });
        bench.receive('late\n', 'Somebody,else,0,0\n');
        await pass(2000);
        bench.receive('Somebody,else,0,0\n');
        expect(bench.written.at(-1)).toBe('X?\n');
        bench.receive('42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it.each(['0.00', '**ERROR: bad'])('are told apart from what comes again and again: %s', async text => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?', { timeout: 10_000 });
        bench.receive(`${text}\n`);
        await pass(2000);
        bench.receive(`${text}\n`);
        expect(bench.written.at(-1)).toBe('*IDN?\n');
        bench.receive(`${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it('are told apart from errors of the commands before the query', async () => {
        const bench = await new Bench().connect();
        void bench.connection.send('BAD');
        const first = bench.query('X?');
        bench.receive('**ERROR: bad\n');
        await settle();
        expect(first.result).toEqual({ error: '**ERROR: bad' });
        const second = bench.query('Y?');
        bench.receive('1\n', `${IDENTIFICATION}\n`, '2\n');
        await settle();
        expect(second.result).toBe(2);
    });

    it('belong to one query at a time; nothing overtakes a waiting one', async () => {
        const bench = await new Bench().connect();
        const first = bench.query('A?');
        void bench.connection.send('ABORT');
        const second = bench.query('B?');
        void bench.connection.send('LAST');
        expect(bench.written).toEqual(['A?\n', 'ABORT\n']);
        bench.receive('1\n');
        expect(bench.written).toEqual(['A?\n', 'ABORT\n', 'B?\n', 'LAST\n']);
        bench.receive('2\n');
        await settle();
        expect([first.result, second.result]).toEqual([1, 2]);
    });

    it('that nobody asked for are recorded, unfinished ones after a silence', async () => {
        const bench = await new Bench().connect();
        bench.receive('a\nb\nc', 'd');
        await settle();
        expect(bench.answers).toEqual(['a\nb\n']);
        await pass(251);
        expect(bench.answers).toEqual(['a\nb\n', 'cd']);
    });
});

describe('blocks', () => {
    const block = (bench: Bench, index = 0) => JSON.parse(bench.log.messages('instrument/file-download')[index]);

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
        bench.receive('#15hello', '\n', '#15world', '\r\n', '\n\0raw');
        await pass(2500);
        expect(queries.map(({ result }) => Buffer.from((result as any).data).toString())).toEqual(['hello', 'world', '\n\0raw']);
        expect(bench.answers).toEqual([]);
    });

    it('that break off end the query within its time, and their rest answers nobody', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?', { timeout: 1000 });
        bench.receive('#3100abc');
        await pass(1000);
        expect(query.result).toEqual(new Error('Timeout while executing query: X?'));
        expect(block(bench).state).toBe('timeout');
        bench.receive('de\nf\n');
        const next = bench.query('Y?');
        bench.receive('#1\n\n', `${IDENTIFICATION}\n`, '1\n');
        await settle();
        expect(next.result).toBe(1);
        expect(bench.answers).toEqual(['1\n']);
    });

    it('without a header end with a silence, and what comes after it answers nobody', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?', { queryResponseType: 'non-standard-data-block' });
        const next = bench.query('Y?');
        bench.receive('ab\n', 'cd');
        await pass(2499);
        expect(query.result).toBeUndefined();
        await pass(1);
        expect(Buffer.from((query.result as any).data).toString()).toBe('ab\ncd');
        expect(bench.written).toEqual(['X?\n', '*IDN?\n']);
        bench.receive('ef\n', `${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it.each([
        ['#x', 'Expected the number of decimal digits'],
        ['#0abc', 'Expected the number of data bytes to follow'],
        ['#3-12abcdef', 'Expected the number of data bytes to follow']
    ])('with a malformed header fail: %s', async (header, error) => {
        const bench = await new Bench().connect();
        const first = bench.query('X?');
        bench.receive(header);
        await settle();
        expect(first.result).toEqual(new Error(error));
        expect(block(bench)).toEqual({ state: 'error', error });
    });

    it('refuse other commands while they come, and can be aborted', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        bench.receive('#3100abc');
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

describe('connecting', () => {
    const last = ({ statuses }: Bench) => statuses.at(-1);

    it('identifies the instrument', async () => {
        const bench = new Bench();
        bench.connection.connect();
        bench.host.connected();
        expect(last(bench)?.state).toBe(ConnectionState.TESTING);
        expect(bench.written).toEqual(['*IDN?\n']);
        bench.receive(`${IDENTIFICATION}\r\n`);
        await settle();
        expect(last(bench)?.state).toBe(ConnectionState.CONNECTED);
        expect(bench.identification).toBe(IDENTIFICATION);
        expect(bench.log.rows.map(({ type }) => type)).toEqual(['instrument/connected', 'instrument/request', 'instrument/answer']);
    });

    it.each([
        ['does not answer', undefined, 'Timeout (no response to IDN query).'],
        ['answers with a number', '5\n', 'Invalid IDN value.'],
        ['answers with an error', '**ERROR: no\n', 'Invalid IDN value.']
    ])('ends when the instrument %s', async (_, answer, error) => {
        const bench = new Bench();
        bench.connection.connect();
        bench.host.connected();
        if (answer) bench.receive(answer);
        else await pass(2000);
        await settle();
        expect(last(bench)).toMatchObject({ state: ConnectionState.IDLE, errorCode: ConnectionErrorCode.NONE, error });
        expect(JSON.parse(bench.log.rows.at(-1)!.message)).toMatchObject({ duration: expect.any(Number), error });
    });

    it('fails without parameters', () => {
        const bench = new Bench({ lastConnection: undefined });
        bench.connection.connect();
        expect(last(bench)).toMatchObject({ state: ConnectionState.IDLE, errorCode: ConnectionErrorCode.NOT_FOUND });
        expect(bench.log.messages('instrument/connect-failed')).toEqual(['{"error":"No connection interface defined"}']);
    });

    it('tells everyone who waits when it ends', async () => {
        const bench = await new Bench().connect();
        const lock = await bench.connection.acquire({}, true);
        const waiting = expect(bench.connection.acquire({}, true)).rejects.toThrow('not connected');
        const queries = [bench.query('A?'), bench.query('B?')];
        bench.receive('12');
        bench.host.disconnected();
        await settle();
        await waiting;
        for (const { result } of queries) expect(result).toEqual(new Error('connection is diconnected'));
        expect(bench.connection.holds(lock)).toBe(false);
        await expect(bench.connection.send('X')).rejects.toThrow('not connected');
        bench.receive('ghost\n');
        await settle();
        expect(bench.answers).toEqual(['12', '**ERROR: not connected\n']);
    });

    it('talks to instruments without a common protocol as they want it', async () => {
        const bench = new Bench({ commandsProtocol: 'PROPRIETARY', commandLineEnding: 'both-nl-and-cr' });
        bench.connection.connect();
        bench.host.connected();
        expect(last(bench)?.state).toBe(ConnectionState.CONNECTED);
        await bench.connection.send('GO');
        bench.receive('a', 'b\n');
        await bench.connection.send('GO');
        bench.receive('c');
        expect(bench.written).toEqual(['GO\r\n', 'GO\r\n']);
        expect(bench.answers).toEqual(['ab\n', 'c']);
        // It would not understand "*IDN?".
        bench.query('A', { timeout: 100 });
        await pass(100);
        bench.query('B');
        expect(bench.written.slice(2)).toEqual(['A\r\n', 'B\r\n']);
    });
});

describe('the lock', () => {
    it('has one holder; the others wait 3 seconds in line', async () => {
        const { connection } = await new Bench().connect();
        const [first, second, third] = [{}, {}, {}];
        const lock = await connection.acquire(first, true);
        const granted = connection.acquire(second, true);
        const refused = expect(connection.acquire(third, true)).rejects.toThrow('timeout');
        await pass(2000);
        connection.release({ ...lock });
        expect(connection.holds(lock)).toBe(true);
        connection.release(lock);
        expect(connection.holds(await granted)).toBe(true);
        connection.release(lock);
        expect(connection.holds(await granted)).toBe(true);
        await pass(1000);
        await refused;
    });

    it('falls with its owner, and with it all that the owner asked', async () => {
        const bench = await new Bench().connect();
        const page = {};
        await bench.connection.acquire(page, true);
        const mine = bench.connection.acquire(page, true).catch((error: Error) => error.message);
        const next = bench.connection.acquire({}, false);
        const query = bench.connection.send('SLOW?', { isQuery: true }, page).catch((error: Error) => error.message);
        bench.connection.forget(page);
        expect(bench.connection.holds(await next)).toBe(true);
        expect(await mine).toBe('not connected');
        expect(await query).toBe('The window has closed');
        bench.query('X?');
        await pass(5);
        expect(bench.log.messages('instrument/request')).toEqual(['SLOW?']);
    });
});

it('keeps the least time between two writes', async () => {
    const bench = await new Bench().connect();
    await pass(100);
    for (const command of ['A', 'B', 'C']) void bench.connection.send(command, { delay: 100 });
    void bench.connection.send('D', { delay: 0 });
    expect(bench.written).toEqual(['A\n']);
    await pass(99);
    expect(bench.written).toEqual(['A\n']);
    await pass(1);
    expect(bench.written).toEqual(['A\n', 'B\n']);
    await pass(100);
    expect(bench.written).toEqual(['A\n', 'B\n', 'C\n', 'D\n']);
});

it('gives all that comes to a reader of raw data', async () => {
    const bench = await new Bench().connect();
    const first: unknown[] = [];
    const second: unknown[] = [];
    bench.connection.onRead(bytes => first.push(bytes?.length));
    bench.receive('abc\n');
    bench.connection.onRead(bytes => second.push(bytes?.length));
    bench.receive('#');
    bench.host.disconnected();
    expect([first, second]).toEqual([[4, undefined], [1, undefined]]);
    expect(bench.answers).toEqual([]);
});

it('takes the rest of what a reader of raw data has left for no answer', async () => {
    const bench = await new Bench().connect();
    bench.connection.onRead(() => {});
    bench.receive('1\n2');
    bench.connection.offRead();
    const query = bench.query('X?');
    bench.receive('3\n', `${IDENTIFICATION}\n`, '42\n');
    await settle();
    expect(query.result).toBe(42);
});

it('goes on when the history can not be written, and tells so', async () => {
    const bench = await new Bench().connect();
    vi.spyOn(console, 'error').mockReturnValue();
    vi.spyOn(bench.log, 'log').mockImplementation(() => {
        throw new Error('disk full');
    });
    const query = bench.query('X?');
    bench.receive('1\n');
    await settle();
    expect(query.result).toBe(1);
    expect(bench.statuses.at(-1)).toMatchObject({ state: ConnectionState.CONNECTED, error: "The history can't be written: disk full" });
});
