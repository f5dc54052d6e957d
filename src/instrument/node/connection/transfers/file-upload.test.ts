/*
 * Checks how a file goes to an instrument in steps, each of which has to be answered before the
 * next is written. The tests play the instrument, by answering what is written or by handing in
 * lines directly, while faked time passes only as far as they let it. Prompts, echoes, errors in
 * pieces and commands of somebody else get in the way. What counts is what was written, how the
 * upload ended and which answers were left for others.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import type { UploadInstructions } from '../../../common/upload-instructions.ts';
import { Bench, IDENTIFICATION, pass } from '../../testing/bench.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * Eight characters in chunks of three make `abc`, `def` and `gh`. With the start and the end, that
 * makes five steps.
 */
const INSTRUCTIONS: UploadInstructions = {
    sourceFilePath: '',
    sourceData: 'abcdefgh',
    destinationFileName: 'a.txt',
    destinationFolderPath: '/',
    shortFileName: false,
    startCommandTemplate: 'START <file>',
    fileSizeCommandTemplate: '',
    sendChunkCommandTemplate: 'DATA <chunk>',
    finishCommandTemplate: 'END',
    abortCommandTemplate: '',
    chunkSize: 3
};

it.each([
    ['1', ''],
    ['1;1', ''],
    ['ok;1', ''],
    ['0\n1', ''],
    ['1', '> '],
    ['1', '> ', true],
    ['1', 'DMM7> ', true],
    ['1', 'My scope> ', true],
    ['1', '=>\n']
])('sends every chunk once, in order, when each step is answered with %j and the prompt %j (late: %j)', async (answer, prompt, isLate = false) => {
    const bench = await new Bench().connect();
    bench.receive(prompt);
    const answers: Record<string, string> = { '*OPC?\n': '1', '*IDN?\n': IDENTIFICATION, 'BAD\n': '**ERROR: bad' };
    bench.onWrite = message => {
        // Timers of equal delay fire in the order in which they were set, so the prompt comes
        // right after the answer, or 1 ms later.
        setTimeout(() => bench.receive(`${answers[message] ?? answer}\n`), 1);
        setTimeout(() => bench.receive(prompt), isLate ? 2 : 1);
    };
    // Its error isn't that of the upload.
    void bench.connection.send('BAD');
    const upload = bench.connection.upload(INSTRUCTIONS);
    await pass(100);
    await upload;
    // Leaves out what isn't a step, such as a lone `*OPC?` or `*IDN?`. A step that was written
    // twice would still show.
    const steps = bench.written.filter(message => !(message in answers));
    expect(steps).toEqual(['START "/a.txt"', 'DATA #13abc', 'DATA #13def', 'DATA #12gh', 'END'].map(step => `${step};*OPC?\n`));
});

it('fails with its last step although the instrument says everything twice', async () => {
    const bench = await new Bench().connect();
    bench.repeatAnswers(message => (message.startsWith('END') ? '**ERROR: disk full' : '1'));
    await pass(10);
    // Caught at once, since the upload fails while time passes and nobody awaits it yet.
    const upload = bench.connection.upload(INSTRUCTIONS).catch((error: Error) => error.message);
    await pass(20_000);
    expect(await upload).toBe('disk full');
});

it('refuses another upload while one prepares itself', async () => {
    const bench = await new Bench().connect();
    bench.onWrite = message => message.includes('?') && setTimeout(() => bench.receive('1\n'), 1);
    void bench.connection.send('*CLS');
    const uploads = [1, 2].map(() => bench.connection.upload(INSTRUCTIONS).then(() => 'ok', (error: Error) => error.message));
    await pass(1000);
    expect(await Promise.all(uploads)).toEqual(['ok', 'file transfer in progress']);
});

it('takes no answer of a question that is asked in the same moment', async () => {
    const bench = await new Bench().connect();
    bench.onWrite = message => message.includes('?') && setTimeout(() => bench.receive(message === 'X?\n' ? '42\n' : '1\n'), 1);
    const upload = bench.connection.upload(INSTRUCTIONS);
    const query = bench.query('X?');
    await pass(100);
    await upload;
    expect(query.result).toEqual(new Error('file transfer in progress'));
});

it('begins although somebody else asks one question after the other', async () => {
    const bench = await new Bench().connect();
    bench.onWrite = message => message.includes('?') && setTimeout(() => bench.receive('1\n'), 1);
    let isRefused = false;
    // Asks again as soon as it's answered, so the upload can't wait for a pause; only a refusal
    // ends the chain.
    const ask = (): Promise<void> => bench.connection.send('X?', { isQuery: true }).then(ask, () => void (isRefused = true));
    void ask();
    const upload = bench.connection.upload(INSTRUCTIONS);
    await pass(1000);
    expect(isRefused).toBe(true);
    await upload;
});

// Two times nine cases move the failing command on by 1 ms each, across several lines that take 2
// ms.
it.each([true, false].flatMap(atOnce => [0, 1, 2, 3, 4, 5, 6, 7, 8].map(time => [atOnce, time] as const)))('is done only when its last step is, also when another command (at once: %s) fails in between, after %i ms', async (atOnce, time) => {
    const bench = await new Bench().connect();
    // Works on one line after the other.
    let free = 0;
    let hasEnded = false;
    const answers: Record<string, string> = { '*IDN?\n': IDENTIFICATION, 'BAD\n': '**ERROR: bad' };
    bench.onWrite = message => {
        // Each line takes 2 ms and waits for the one before: two that are written at 0 ms are
        // finished at 2 and 4 ms.
        free = Math.max(free, performance.now()) + 2;
        setTimeout(() => {
            // Set before the answer goes out, so an upload that ends with this answer finds it
            // true, and one that ends with an earlier answer finds it false.
            hasEnded ||= message.startsWith('END');
            const answer = answers[message] ?? (message.includes('?') ? '1' : undefined);
            if (answer) bench.receive(`${answer}\n`);
        }, free - performance.now());
    };
    void bench.connection.send('*CLS');
    const upload = bench.connection.upload(INSTRUCTIONS).then(() => hasEnded);
    await pass(time);
    await bench.connection.send('BAD', { atOnce }).catch(() => {});
    await pass(200);
    expect(await upload).toBe(true);
});

it('goes on after the error of a command that somebody else has sent, and leaves no answers of its own', async () => {
    const bench = await new Bench().connect();
    const answers: Record<string, string> = { '*IDN?\n': IDENTIFICATION, 'BAD\n': '**ERROR: bad' };
    bench.onWrite = message => setTimeout(() => bench.receive(`${answers[message] ?? 1}\n`), 5);
    for (const command of ['BAD', 'BAD']) {
        const upload = bench.connection.upload(INSTRUCTIONS);
        // Five steps of 5 ms take at least 25 ms, so the command falls among them.
        await pass(12);
        await bench.connection.send(command, { atOnce: true });
        await pass(200);
        await upload;
    }
    expect(bench.answers).toEqual(['**ERROR: bad', '**ERROR: bad']);
});

// An error in a later step than the command is the step's own. Within the same step it can't be
// told whose it is, so the message names the command too.
it.each([
    ['DATA #12gh', 'START', 'no room'],
    ['END', 'END', 'no room (perhaps because of "OUTP 1", which was sent meanwhile)']
])('fails with an error at its step %j, though somebody else has sent a command during %j', async (failing, during, expected) => {
    const bench = await new Bench().connect();
    bench.onWrite = message => {
        if (message.startsWith(during)) void bench.connection.send('OUTP 1', { atOnce: true });
        if (message.includes('?')) setTimeout(() => bench.receive(message.startsWith(failing) ? '**ERROR: no room\n1\n' : '1\n'), 1);
    };
    const upload = bench.connection.upload(INSTRUCTIONS).catch((error: Error) => error.message);
    await pass(100);
    expect(await upload).toBe(expected);
});

it('gives up an instrument that never says that it is done', async () => {
    const bench = await new Bench().connect();
    // The instrument does answer, so it isn't silence that must end the upload but the time it
    // takes altogether.
    bench.onWrite = () => setTimeout(() => bench.receive('0\n'), 500);
    const upload = bench.connection.upload(INSTRUCTIONS).catch((error: Error) => error.message);
    await pass(61_000);
    expect(await upload).toBe('timeout');
    const { length } = bench.written;
    await pass(5000);
    expect(bench.written.length - length).toBeLessThan(2);
});

it('gives up an instrument whose answer never ends', async () => {
    const bench = await new Bench().connect();
    const upload = bench.connection.upload(INSTRUCTIONS).catch((error: Error) => error.message);
    await pass(0);
    // 20 pieces of 65536 characters make 1310720 without a line end. No time passes here, so the
    // amount alone must make it fail.
    for (let piece = 0; piece < 20; piece++) bench.receive('x'.repeat(1 << 16));
    expect(await upload).toMatch('has not ended');
});

it('leaves no answer behind for the next query', async () => {
    const bench = await new Bench().connect();
    const upload = bench.connection.upload({ ...INSTRUCTIONS, sourceData: 'a', finishCommandTemplate: '' });
    await pass(0);
    bench.receive('ok;1\n');
    await pass(0);
    bench.receive('1\n');
    await upload;
    const query = bench.query('X?');
    // Two lines come before the query's own answer, one like that of a step and one with the
    // identification; neither may be taken for it.
    bench.receive('ok;1\n', `${IDENTIFICATION}\n`, '42\n');
    await pass(0);
    expect(query.result).toBe(42);
});

it('fails with an error that comes in pieces', async () => {
    const bench = await new Bench().connect();
    const upload = bench.connection.upload({ ...INSTRUCTIONS, fileSizeCommandTemplate: 'SIZE <filesize>' }).catch((error: Error) => error.message);
    await pass(0);
    // The first `1` ends the first step, so the error meets the second. It is cut within its mark,
    // and the `1` after it must not count as success.
    bench.receive('1\n**ERR', 'OR: no room\n1\n');
    expect(await upload).toBe('no room');
});

it('takes nothing of an echo for an answer', async () => {
    const bench = await new Bench().connect();
    let working = 0;
    bench.onWrite = message => {
        bench.receive(message.slice(0, 9), `${message.slice(9, -1)}\r\n`);
        if (message === 'OFF\n') return;
        // Fails when a step is written before the last one was answered, as would happen if an
        // echo counted as an answer.
        expect(++working).toBe(1);
        setTimeout(() => {
            working--;
            bench.receive('1\r\n');
        }, 10);
    };
    // Twelve characters in chunks of six make two chunks. Each holds a line that is just `1`, so
    // its echo looks like an answer.
    const upload = bench.connection.upload({ ...INSTRUCTIONS, sourceData: 'a\n1\nb;1;c\n1\n', chunkSize: 6 });
    await pass(15);
    await bench.connection.send('OFF', { atOnce: true });
    await pass(100);
    await upload;
    expect(bench.written.filter(message => message.startsWith('DATA'))).toHaveLength(2);
    expect(bench.answers).toEqual([]);
});
