/*
 * Plays both the instrument and the host for a connection and checks what the connection writes,
 * answers, records in the history and reports as its status. A test builds a `Bench`, connects it,
 * feeds it text with `receive` and lets time go by with `pass`. The clock is fake, so timeouts and
 * delays run out just when a test says so, while `settle` lets pending promises go on. Much
 * depends on the order of calls: a check made before `pass` or `settle` sees what the connection
 * does at once. The tests go from identifying the instrument to the lock, the pace of writing,
 * readers of raw data and a history that fails.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { ConnectionErrorCode, ConnectionState } from '../../common/connection-state.ts';
import { Bench, IDENTIFICATION, pass, settle } from '../testing/bench.ts';
import { parametersOf } from '../testing/connection-parameters.ts';

// The clock has to be fake before a bench exists, or its timers would run in real time. `void`
// keeps the hook from returning anything to Vitest, which would take a returned function for a
// cleanup.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('connecting', () => {
    const last = ({ statuses }: Bench) => statuses.at(-1);

    it('identifies the instrument', async () => {
        const bench = new Bench();
        bench.connection.connect();
        bench.host.connected();
        // An open line isn't enough for an SCPI instrument: the state stays at TESTING until the
        // identification has come.
        expect(last(bench)?.state).toBe(ConnectionState.TESTING);
        expect(bench.written).toEqual(['*IDN?\n']);
        // The line ends with "\r\n" here, yet the identification is expected without either
        // character.
        bench.receive(`${IDENTIFICATION}\r\n`);
        await settle();
        expect(last(bench)?.state).toBe(ConnectionState.CONNECTED);
        expect(bench.identification).toBe(IDENTIFICATION);
        expect(bench.log.rows.map(({ type }) => type)).toEqual(['instrument/connected', 'instrument/request', 'instrument/answer']);
    });

    // An `undefined` answer stands for silence. A number or an error is a complete line, but it
    // can't be a name, so both end with the same message.
    it.each([
        ['does not answer', undefined, 'Timeout (no response to IDN query).'],
        ['answers with a number', '5\n', 'Invalid IDN value.'],
        ['answers with an error', '**ERROR: no\n', 'Invalid IDN value.']
    ])('ends when the instrument %s', async (_, answer, error) => {
        const bench = new Bench();
        bench.connection.connect();
        bench.host.connected();
        if (answer) bench.receive(answer);
        // This covers the first query and its three repetitions, 500 ms apart: at 0, 500, 1000 and
        // 1500 ms, with the last wait ending at 2000.
        await pass(2000);
        await settle();
        expect(last(bench)).toMatchObject({ state: ConnectionState.IDLE, errorCode: ConnectionErrorCode.NONE, error });
        expect(JSON.parse(bench.log.rows.at(-1)!.message)).toMatchObject({ duration: expect.any(Number), error });
    });

    // The columns after the title are the name known from last time, the events, the name to be
    // found, and how often the query is repeated. An event is a received line, or `undefined` for
    // 500 ms of silence.
    it.each([
        ['after a greeting', undefined, ['Welcome to the lab\n', 'ACME,M,1,2\n'], 'ACME,M,1,2', 0],
        ['after an old reading', undefined, ['12.5\n', 'ACME,M,1,2\n'], 'ACME,M,1,2', 0],
        ['after an old text, by the name known from last time', 'PSU 1.0', ['a,b,c,d\n', 'PSU 1.0\n'], 'PSU 1.0', 0],
        ['by a short name that it repeats', undefined, ['Welcome\n', 'PSU 1.0\n', undefined, 'PSU 1.0\n'], 'PSU 1.0', 1],
        ['by a name that speaks for nothing, when nothing else comes', undefined, ['PSU 1.0\n', undefined, undefined, undefined, undefined], 'PSU 1.0', 3],
        ['that was deaf at first', undefined, [undefined, undefined, 'ACME,M,1,2\n'], 'ACME,M,1,2', 2]
    ])('finds the identification %s', async (_, idn, events, found, repetitions) => {
        const bench = new Bench({ idn });
        bench.connection.connect();
        bench.host.connected();
        for (const event of events) {
            if (event === undefined) await pass(500);
            else bench.receive(event);
        }
        await settle();
        expect(bench.identification).toBe(found);
        expect(bench.answers.join('')).not.toContain('ERROR');
        // The first query counts too: an instrument that is deaf for two waits of 500 ms has been
        // asked three times.
        expect(bench.written).toEqual(Array(repetitions + 1).fill('*IDN?\n'));
        const query = bench.query('X?');
        // What was asked more than once may still be answered.
        bench.receive(...Array(repetitions).fill(`${found}\n`));
        // From here on each write gets its answer by a timer, as from a real instrument: 42 for
        // "X?", the name for anything else, such as another "*IDN?" by which the connection finds
        // its place among late answers.
        bench.onWrite = message => setTimeout(() => bench.receive(message === 'X?\n' ? '42\n' : `${found}\n`));
        // What was written before `onWrite` was set has no answer yet, so it's given by hand,
        // depending on whether the query itself or something else went out last.
        if (bench.written.at(-1) === 'X?\n') bench.receive('42\n');
        else bench.receive(`${found}\n`);
        await pass(3000);
        expect(query.result).toBe(42);
        // The history has a question for each answer, and none of those that nobody heard.
        const wasDeaf = events[0] === undefined;
        // With two deaf waits "*IDN?" was written three times but is recorded once. The name that
        // came at first and was asked for three more times is recorded four times.
        expect(bench.log.messages('instrument/request')).toEqual([...Array(wasDeaf ? 1 : repetitions + 1).fill('*IDN?'), 'X?']);
    });

    it('takes repeated identifications for no answers when they come all at once', async () => {
        const bench = new Bench();
        bench.connection.connect();
        bench.host.connected();
        // By now the query has gone out at 0, 500 and 1000 ms, so three identifications are due.
        await pass(1200);
        // The empty last element gives the last identification its line ending. All of it arrives
        // as one piece, before the connection can react to the first name.
        bench.receive(['late', IDENTIFICATION, IDENTIFICATION, IDENTIFICATION, ''].join('\n'));
        await settle();
        const query = bench.query('X?');
        bench.receive('42\n');
        await pass(10);
        expect(query.result).toBe(42);
        // The second and third identification are neither the answer to "X?" nor shown; the line
        // that came before the first one is.
        expect(bench.answers).toEqual(['late\n', `${IDENTIFICATION}\n`, '42\n']);
    });

    it('fails without parameters', () => {
        const bench = new Bench({ lastConnection: undefined });
        bench.connection.connect();
        // Nothing is awaited here: without parameters the attempt fails within `connect()`, before
        // the host has a part in it.
        expect(last(bench)).toMatchObject({ state: ConnectionState.IDLE, errorCode: ConnectionErrorCode.NOT_FOUND });
        expect(bench.log.messages('instrument/connect-failed')).toEqual(['{"error":"No connection interface defined"}']);
    });

    // In the first case the host never gets through. In the second it does, but nobody answers
    // "*IDN?", so the failure takes four rows instead of one.
    it.each([
        [
            'is off',
            (bench: Bench) => {
                bench.host.setError(ConnectionErrorCode.NOT_FOUND, 'refused');
                bench.host.disconnected();
            },
            ['connect-failed']
        ],
        ['is off behind an adapter', (bench: Bench) => bench.host.connected(), ['connected', 'request', 'answer', 'disconnected']]
    ])('fills the history with one failure an hour, however often it is tried, while the instrument %s', async (_, fail, failure) => {
        const bench = new Bench();
        // `splice(0)` empties the rows as it reads them, so each call returns what was added since
        // the one before.
        const takeTypes = () => bench.log.rows.splice(0).map(({ type }) => type.replace('instrument/', ''));
        const start = Date.now();
        const attempt = async () => {
            bench.connection.connect();
            fail(bench);
            // Long enough for the silent instrument to be given up, which takes 2 seconds, before
            // the next attempt begins.
            await pass(3000);
        };
        for (let i = 0; i < 10; i++) await attempt();
        const { count, until } = JSON.parse(bench.log.rows.at(-1)!.message);
        // Ten attempts of 3 seconds begin at 0 to 27 seconds. They share one entry, whose last row
        // is updated with their number and the time up to which they went on.
        expect([count, until > start + 20_000]).toEqual([10, true]);
        // 3,700 seconds are a little more than an hour, so the failure is recorded a second time,
        // but not a third.
        while (Date.now() < start + 3_700_000) await attempt();
        expect(takeTypes()).toEqual([...failure, ...failure]);

        // Who comes later and tries it himself sees his own.
        await pass(100_000);
        // The pause of 100 seconds makes this failure a new one, although the hour of the last
        // entry isn't over.
        await attempt();
        expect(takeTypes()).toEqual(failure);

        // It is back, which is recorded at once and with its time.
        bench.connection.connect();
        const since = Date.now();
        bench.host.connected();
        await pass(100);
        bench.receive(`${IDENTIFICATION}\n`);
        await settle();
        // The rows carry the time of the event itself: connected and asked at 0 ms, answered at
        // 100. This has to be checked before `takeTypes` empties the rows.
        expect(bench.log.rows.map(({ date }) => date!.getTime() - since)).toEqual([0, 0, 100]);
        expect(takeTypes()).toEqual(['connected', 'request', 'answer']);
        bench.host.disconnected();
        // A success ends the series, so the very next failure is recorded again in full.
        await attempt();
        expect(takeTypes()).toEqual(['disconnected', ...failure]);
    });

    it('shows at once what somebody says to an instrument that others try to reach', async () => {
        const bench = new Bench();
        for (let i = 0; i < 3; i++) {
            bench.connection.connect();
            // The third attempt is under way but the host hasn't reported yet, so the command is
            // refused. It's still recorded at once, before the attempt has failed.
            if (i === 2) await expect(bench.connection.send('OUTP OFF', { atOnce: true })).rejects.toThrow('not connected');
            await pass(10);
            expect(bench.log.messages('instrument/request')).toEqual(i === 2 ? ['OUTP OFF'] : []);
            bench.host.setError(ConnectionErrorCode.NOT_FOUND, 'refused');
            bench.host.disconnected();
        }
        // The first two failures share one row. The command and its refusal come between, so the
        // third failure gets a row of its own instead of being counted in one above them.
        expect(bench.log.rows.map(({ type }) => type)).toEqual(['connect-failed', 'request', 'answer', 'connect-failed'].map(type => `instrument/${type}`));
    });

    it('sends no characters that would arrive as others', async () => {
        const bench = await new Bench().connect();
        await expect(bench.connection.send('DISP:TEXT "10 kΩ"')).rejects.toThrow('the character "Ω"');
        // The battery is one character made of two UTF-16 units; the message has to name it whole,
        // not half of it. `as never` allows for giving no more than the two names.
        await expect(bench.connection.upload({ destinationFileName: '🔋.app', destinationFolderPath: '/' } as never)).rejects.toThrow('the character "🔋"');
        expect(bench.written).toEqual([]);
        await pass(1000);
        // The refused command is in the history although nothing was written.
        expect(bench.log.messages('instrument/request')).toEqual(['DISP:TEXT "10 kΩ"']);
        await bench.connection.send('DISP:TEXT "10 µV"');
        expect(bench.written).toEqual(['DISP:TEXT "10 µV"\n']);
    });

    it('tells everyone who waits when it ends', async () => {
        const bench = await new Bench().connect();
        const lock = await bench.connection.acquire({}, true);
        // The expectation is attached before the connection ends, so that the rejection is handled
        // when it comes; it's awaited further down.
        const waiting = expect(bench.connection.acquire({}, true)).rejects.toThrow('not connected');
        const queries = [bench.query('A?'), bench.query('B?')];
        bench.receive('12');
        bench.host.disconnected();
        await settle();
        await waiting;
        for (const { result } of queries) expect(result).toEqual(new Error('connection is disconnected'));
        expect(bench.connection.holds(lock)).toBe(false);
        await expect(bench.connection.send('X')).rejects.toThrow('not connected');
        bench.receive('ghost\n');
        await settle();
        // The piece "12" is kept and followed by the reason why it is incomplete. "B?" adds no
        // row, the last error belongs to "X", and "ghost" came after the end and isn't heard.
        expect(bench.answers).toEqual(['12', '**ERROR: the connection ended before the whole answer had come\n', '**ERROR: not connected\n']);
    });

    it('talks to instruments without a common protocol as they want it', async () => {
        const bench = new Bench({ commandsProtocol: 'PROPRIETARY', commandLineEnding: 'both-nl-and-cr' });
        bench.connection.connect();
        bench.host.connected();
        // Without SCPI there's no "*IDN?" to wait for: the open line is enough.
        expect(last(bench)?.state).toBe(ConnectionState.CONNECTED);
        await bench.connection.send('GO');
        bench.receive('a', 'b\n');
        await bench.connection.send('GO');
        bench.receive('c');
        expect(bench.written).toEqual(['GO\r\n', 'GO\r\n']);
        // Pieces are joined up to the line ending, but "c" is shown without one, as such an
        // instrument may never send it.
        expect(bench.answers).toEqual(['ab\n', 'c']);
        // It would not understand "*IDN?".
        bench.query('A', { timeout: 100 });
        bench.receive('> ');
        await pass(100);
        bench.receive('d');
        bench.query('B');
        expect(bench.written.slice(2)).toEqual(['A\r\n', 'B\r\n']);
        expect(bench.answers.slice(2)).toEqual(['> ', '**ERROR: Timeout while executing query: A\n', 'd']);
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
        // A copy has the same content but isn't the holder: locks are compared by identity.
        connection.release({ ...lock });
        expect(connection.holds(lock)).toBe(true);
        connection.release(lock);
        expect(connection.holds(await granted)).toBe(true);
        // This lock has been released already. A second release must not take the right from its
        // new holder.
        connection.release(lock);
        expect(connection.holds(await granted)).toBe(true);
        // The third has waited 2 seconds before and 1 second now, which makes the 3 seconds after
        // which it's refused.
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
        // The page's own request was made before the other one. It has to be cancelled before the
        // lock is released, or the lock would go back to the page that is gone.
        bench.connection.forget(page);
        expect(bench.connection.holds(await next)).toBe(true);
        expect(await mine).toBe('not connected');
        expect(await query).toBe('The window has closed');
        bench.query('X?');
        await pass(5);
        expect(bench.log.messages('instrument/request')).toEqual(['SLOW?']);
    });

    it('falls with its owner, whose last commands still keep their distance, but not a flood of them', async () => {
        const bench = await new Bench({ lastConnection: parametersOf({ delay: 200 }) }).connect();
        const page = {};
        const commands = ['VOLT 0', 'OUTP OFF', ...Array.from({ length: 100 }, (_, index) => `VOLT ${index}`)];
        for (const command of commands) await bench.connection.send(command, {}, page);
        bench.connection.forget(page);
        // At 200 ms each, all 102 commands would take about 20 seconds. Less than 12 writes after
        // 30 seconds therefore means that the rest was dropped, not that it's still waiting.
        await pass(30_000);
        expect(bench.written.slice(0, 2)).toEqual(['VOLT 0\n', 'OUTP OFF\n']);
        expect(bench.written.length).toBeLessThan(12);
    });

    it('ends after the last commands', async () => {
        for (const isEndOfApplication of [false, true]) {
            const bench = await new Bench({ lastConnection: parametersOf({ delay: 200 }) }).connect();
            await pass(200);
            for (const command of ['VOLT 0', 'OUTP OFF']) await bench.connection.send(command);
            if (isEndOfApplication) {
                // This lock is made by hand and never acquired; the commands given with it must
                // still be written before the end.
                const lock = { owner: {}, traced: true, askedAt: performance.now() };
                for (const command of ['CURR 0', 'OUTP2 OFF']) void bench.connection.give({ command, lock });
                void bench.connection.end();
            } else bench.connection.disconnect();
            // Four commands 200 ms apart fit into this second, so the count shows whether any was
            // lost.
            await pass(1000);
            expect([bench.written.length, bench.connection.status.state]).toEqual([isEndOfApplication ? 4 : 2, ConnectionState.IDLE]);
        }
    });

    it('hides what is asked unrecorded, but nothing that the instrument says by itself', async () => {
        const bench = await new Bench().connect();
        const before = bench.query('0?', { log: false });
        await pass(1);
        bench.receive('0\n');
        await pass(1);
        expect([before.result, bench.answers]).toEqual([0, []]);
        const lock = await bench.connection.acquire({}, false);
        const answer = bench.query('A?');
        await pass(1);
        // The first line answers "A?" and is hidden. Nobody asked for the other two, so they are
        // shown in spite of the unrecorded lock.
        bench.receive('1\n', 'Alarm\n', 'Ready\n');
        await pass(1);
        const late = bench.query('B?;C?', { timeout: 100 });
        await pass(1);
        // This identification is neither shown nor taken for the answer to "B?;C?", whose result
        // is the 2 that follows.
        bench.receive(`${IDENTIFICATION}\n`);
        await pass(1);
        bench.receive('2\n');
        await pass(1);
        // The second half of the answer comes after the query has its result, and it must stay
        // hidden as well.
        bench.receive('3\n');
        expect([answer.result, late.result]).toEqual([1, 2]);
        expect(bench.answers).toEqual(['Alarm\n', 'Ready\n']);
        bench.connection.release(lock);
        expect(bench.log.messages('instrument/request')).toEqual([]);
    });
});

it('keeps the least time between two writes', async () => {
    const bench = await new Bench().connect();
    await pass(100);
    for (const command of ['A', 'B', 'C']) void bench.connection.send(command, { delay: 100 });
    // The delay is the distance a command keeps from the write before it: C waits 100 ms after B,
    // while D follows C at once.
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
    // A call without bytes tells a reader that no more will come. The first gets nothing of "#",
    // because the second has taken its place.
    expect([first, second]).toEqual([[4, undefined], [1, undefined]]);
    expect(bench.answers).toEqual([]);
});

it('reads no more until the reader has taken what came', async () => {
    const bench = await new Bench().connect();
    let take = () => {};
    bench.connection.onRead(() => new Promise<void>(resolve => (take = resolve)));
    bench.receive('1');
    expect(bench.isPaused).toBe(true);
    take();
    await settle();
    expect(bench.isPaused).toBe(false);
    bench.receive('2');
    // The second piece is never taken, since `take` isn't called again. Without its reader the
    // connection must read on all the same, or it would stay paused for good.
    bench.connection.offRead();
    expect(bench.isPaused).toBe(false);
});

it('reads no more until there is room in the history for what came', async () => {
    const bench = await new Bench().connect();
    let write = () => {};
    const room = new Promise<void>(resolve => (write = resolve));
    // The history has no room until `write` is called, so the pause is due to the history here and
    // not to a reader.
    Object.assign(bench.log, { whenRoom: () => room });
    bench.receive('1\n');
    expect(bench.isPaused).toBe(true);
    write();
    await settle();
    expect(bench.isPaused).toBe(false);
});

it('takes the rest of what a reader of raw data has left for no answer', async () => {
    const bench = await new Bench().connect();
    bench.connection.onRead(() => {});
    bench.receive('1\n2');
    bench.connection.offRead();
    const query = bench.query('X?');
    // The "3" ends the line whose beginning, "2", went to the reader, so it's no answer. The
    // identification isn't one either; 42 is the first line that belongs to "X?".
    bench.receive('3\n', `${IDENTIFICATION}\n`, '42\n');
    await settle();
    expect(query.result).toBe(42);
});

it('fails what was asked when a reader of raw data takes all that comes', async () => {
    const bench = await new Bench().connect();
    const [asked, waiting] = [bench.query('BLK?'), bench.query('X?')];
    bench.connection.onRead(() => {});
    // "#15" announces a block of five bytes, "a\nb\nc". The reader gets two of them and leaves,
    // and the other three arrive as if they were lines.
    bench.receive('#15a\n');
    bench.connection.offRead();
    bench.receive('b\nc\n', `${IDENTIFICATION}\n`);
    await settle();
    for (const { result } of [asked, waiting]) expect(result).toEqual(new Error('Its answer goes to somebody who reads all that comes'));
});

it('goes on when the history can not be written, and tells so', async () => {
    const bench = await new Bench().connect();
    vi.spyOn(console, 'error').mockReturnValue();
    // The spy is set after connecting, so that what fails is the recording of the query and its
    // answer.
    vi.spyOn(bench.log, 'log').mockImplementation(() => {
        throw new Error('disk full');
    });
    const query = bench.query('X?');
    bench.receive('1\n');
    await settle();
    expect(query.result).toBe(1);
    expect(bench.statuses.at(-1)).toMatchObject({ state: ConnectionState.CONNECTED, error: "The history can't be written: disk full" });

    vi.mocked(bench.log.log).mockRestore();
    bench.receive('2\n');
    // The error goes from the status once a row can be written again; the connection itself was
    // never interrupted.
    await pass(300);
    expect(bench.statuses.at(-1)).toMatchObject({ error: null });
});
