/*
 * Checks in what order lines reach a simulated instrument when several owners give them, and what
 * becomes of those that are overtaken or withdrawn. `give` hands a line to the connection and
 * fills in its outcome later, while `answerAfter` makes the bench answer; it has to be called
 * before the lines whose answers matter. The tests move simulated time on between steps and then
 * compare `bench.written` with the outcomes, so the spacing of these steps decides what is still
 * waiting when a later line arrives.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Bench, IDENTIFICATION, pass, settle } from '../testing/bench.ts';
import { parametersOf } from '../testing/connection-parameters.ts';
import { createRandom } from '../testing/create-random.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

/**
 * The table of endings below refers to it while the tests are being defined, and `forget` has to
 * get the same object that the lines were given with, as an equal one would be another owner.
 */
const OWNER = {};

/** Gives a line as a terminal does, and tells what became of it. */
function give({ connection }: Bench, command: string, owner = {}): { outcome?: string } {
    // It is returned before the line is settled. A missing outcome therefore means that the line
    // still waits, which some tests check.
    const line: { outcome?: string } = {};
    const lock = { owner, traced: true, askedAt: performance.now() };
    // A question mark anywhere makes it a query, so "VOLT 12;VOLT?" is one although it also sets
    // something. Handling the rejection here keeps expected failures from surfacing as unhandled
    // ones.
    connection.give({ command, isQuery: command.includes('?'), lock }).then(
        () => (line.outcome = 'done'),
        (error: Error) => (line.outcome = error.message)
    );
    return line;
}

/** Answers after this time; what isn't a number of milliseconds stays without an answer. */
function answerAfter(bench: Bench, getTime: (message: string) => number | undefined): void {
    // When the last answer is due. Answers queue up behind each other: with 200 ms each, questions
    // written at 0 and 50 are answered at 200 and 400, not at 250.
    let end = 0;
    bench.onWrite = message => {
        if (!message.includes('?')) return;
        const time = message === '*IDN?\n' ? 1 : getTime(message.trim());
        // This returns before `end` moves, so a question without an answer doesn't delay the
        // answers to later ones.
        if (time === undefined) return;
        end = Math.max(end, performance.now()) + time;
        setTimeout(() => bench.receive(message === '*IDN?\n' ? `${IDENTIFICATION}\n` : '5\n'), end - performance.now());
    };
}

const TYPED = ['VOLT 1', 'VOLT?', 'VOLT 2', 'VOLT?', 'VOLT 12;VOLT?', 'VOLT 3', 'VOLT?'];

it.each([
    ['at once', 0, 0],
    ['after a while', 200, 0],
    ['and needs time between two lines, also after the question of somebody else', 20, 800]
])('lines reach an instrument in their order, however quickly they are given, when it answers %s', async (_, time, delay) => {
    const bench = await new Bench({ lastConnection: parametersOf({ delay, timeout: 5000 }) }).connect();
    answerAfter(bench, () => time);
    const lines: { outcome?: string }[] = [];
    // Without a lock and before the typed lines, this is the question of somebody else that they
    // have to wait behind.
    void bench.connection.send('*OPC?', { isQuery: true });
    for (const command of TYPED) {
        lines.push(give(bench, command));
        // The last line is given after 120 ms. With answers after 200 ms, or 800 ms between lines,
        // the typed lines pile up instead of finding the instrument free.
        await pass(20);
    }
    await pass(10_000);
    expect(bench.written).toEqual(['*OPC?', ...TYPED].map(command => `${command}\n`));
    expect(lines.map(({ outcome }) => outcome)).toEqual(TYPED.map(() => 'done'));
});

it('a command passes at once what an answer holds up, and what would undo it is not sent any more', async () => {
    const bench = await new Bench().connect();
    const silent = give(bench, 'SLOW?');
    await pass(300);
    // Only the first of these would be undone by "VOLT 0". The semicolon in the second is inside
    // quotes, so it remains a mere question and must survive.
    const [undoing, asking] = [give(bench, 'VOLT 12;VOLT?'), give(bench, 'DISP? "a;b"')];
    const refused = give(bench, 'DISP:TEXT "Ω"');
    await settle();
    expect([refused.outcome, undoing.outcome]).toEqual([expect.stringContaining('"Ω"'), undefined]);
    give(bench, 'VOLT 0');
    await settle();
    expect(bench.written).toEqual(['SLOW?\n', 'VOLT 0\n']);
    expect(undoing.outcome).toBe('Not sent: "VOLT 0" came later and has gone before it');
    bench.receive('1\n');
    await settle();
    expect([silent.outcome, bench.written.at(-1)]).toEqual(['done', 'DISP? "a;b"\n']);
    bench.receive('2\n');
    await settle();
    expect(asking.outcome).toBe('done');
});

it('a command passes whoever has the lock, also one who sends without an end', async () => {
    const bench = await new Bench({ lastConnection: parametersOf({ delay: 100, timeout: 5000 }) }).connect();
    const lock = await bench.connection.acquire({}, true, { user: 'the script "Ramp"' });
    await pass(1);
    // At 100 ms each these take about ten seconds, far longer than the test waits, so "OUTP 0" can
    // only be written in time by overtaking them.
    for (let i = 0; i < 100; i++) void bench.connection.send(`LIST ${i}`, {}, undefined, lock);
    const [asking, undoing] = [give(bench, 'VOLT?'), give(bench, 'OUTP 1;*OPC?')];
    give(bench, 'OUTP 0');
    await pass(500);
    expect(bench.written).toContain('OUTP 0\n');
    expect(undoing.outcome).toContain('"OUTP 0" came later');
    // The lock was acquired before "OUTP 0" was given, so a command sent under it with
    // `unlessPassed` counts as the older one, even though it's sent afterwards.
    await expect(bench.connection.send('OUTP 1', { unlessPassed: true }, undefined, lock)).rejects.toThrow('"OUTP 0" came later');
    await pass(3000);
    expect(asking.outcome).toBe('The instrument is busy: the script "Ramp" is talking to it');
});

it('a dashboard with many questions holds up what is typed by one of them', async () => {
    const bench = await new Bench().connect();
    answerAfter(bench, () => 100);
    const ask = async () => {
        const lock = await bench.connection.acquire({}, false);
        await bench.connection.send('DASH?', { isQuery: true }, undefined, lock);
        bench.connection.release(lock);
    };
    for (let i = 0; i < 10; i++) void ask();
    const line = give(bench, 'VOLT 12;VOLT?');
    give(bench, 'VOLT 0');
    // Ten dashboard questions would take 1000 ms. One of them and the typed query take 200 ms
    // together, so this is enough only if the line needn't wait for all.
    await pass(300);
    expect(bench.written.filter(message => message !== 'DASH?\n')).toEqual(['VOLT 12;VOLT?\n', 'VOLT 0\n']);
    expect(line.outcome).toBe('done');
});

it('a dashboard gets its turn between many slow questions', async () => {
    const bench = await new Bench().connect();
    answerAfter(bench, () => 800);
    for (let i = 0; i < 10; i++) give(bench, `MEAS? ${i}`);
    const isGranted = vi.fn();
    void bench.connection.acquire({}, false).then(isGranted);
    // Ten answers take 8000 ms, and the third would only come at 2400 ms. The lock must therefore
    // be granted between the questions.
    await pass(2000);
    expect(isGranted).toHaveBeenCalled();
});

it('quick answers hold up a command for a second at most, however many questions are before it', async () => {
    const bench = await new Bench().connect();
    answerAfter(bench, () => 200);
    for (let i = 0; i < 20; i++) give(bench, `MEAS? ${i}`);
    give(bench, 'OUTP 0');
    await pass(1000);
    expect(bench.written).toContain('OUTP 0\n');
    await pass(5000);
    // Twenty questions and one command: the command has passed questions, but none of them was
    // dropped or sent twice.
    expect(bench.written).toHaveLength(21);
});

it('a line of a shortcut comes after what was given before it, and before what is given later', async () => {
    const bench = new Bench({ commandsProtocol: 'PROPRIETARY', lastConnection: parametersOf({ delay: 500 }) });
    bench.connection.connect();
    bench.host.connected();
    for (const command of ['MODE 1', 'OUT 1']) give(bench, command);
    await pass(1);
    const lock = await bench.connection.acquire({}, true);
    await pass(1);
    const send = (command: string) => bench.connection.send(command, { unlessPassed: true }, undefined, lock);
    void send('OUT 12');
    // This comes after "OUT 12" was sent under the lock, so both are written in that order. Only
    // "OUT 13", sent under the same lock later on, is refused.
    give(bench, 'OUT 0');
    await pass(2000);
    expect(bench.written).toEqual(['MODE 1\n', 'OUT 1\n', 'OUT 12\n', 'OUT 0\n']);
    await expect(send('OUT 13')).rejects.toThrow('"OUT 0" came later');
});

it('a command is taken back as long as it has not been written, but not because its window closes', async () => {
    const bench = await new Bench({ lastConnection: parametersOf({ delay: 100, timeout: 5000 }) }).connect();
    await pass(100);
    const commands = ['A', 'B', 'C', 'D'].map(command => ({ command, lock: { owner: {}, traced: true, askedAt: performance.now() } }));
    const given = commands.map(line => bench.connection.give(line).catch((error: Error) => error.message));
    // Locks are compared by identity, and the slice takes B and C. D only loses its owner in the
    // next step, which must not stop a mere command.
    for (const { lock } of commands.slice(1, 3)) bench.connection.giveUp(other => other === lock);
    bench.connection.forget(commands[3]!.lock.owner);
    await pass(1000);
    expect(bench.written).toEqual(['A\n', 'D\n']);
    expect(await Promise.all(given)).toEqual([undefined, 'Given up', 'Given up', undefined]);
});

// Each row has the way it ends, what is written in all, and the outcomes of the last three lines.
// Mere commands are still sent unless the link is lost; the line that also asks something fails in
// each case.
it.each([
    ['its connection is ended', ({ connection }: Bench) => connection.disconnect(), ['SLOW?', 'A', 'B'], ['done', 'done', 'not connected']],
    ['its window closes', ({ connection }: Bench) => connection.forget(OWNER), ['SLOW?', 'A', 'B', 'OUTP 0;*OPC?'], ['done', 'done', 'The window has closed']],
    ['the link is lost', ({ host }: Bench) => host.disconnected(), ['SLOW?'], ['not connected', 'not connected', 'not connected']]
])('what was given to an instrument that needs time between two lines is sent, or fails, when %s', async (_, end, written, outcomes) => {
    const bench = await new Bench({ lastConnection: parametersOf({ delay: 1500, timeout: 5000 }) }).connect();
    await pass(1500);
    const lines = ['SLOW?', 'A', 'B', 'OUTP 0;*OPC?'].map(command => give(bench, command, OWNER));
    // Shorter than the distance of 1500 ms, so only "SLOW?" has been written when the end comes.
    await pass(300);
    end(bench);
    await pass(6000);
    expect(bench.written).toEqual(written.map(command => `${command}\n`));
    expect(lines.slice(1).map(({ outcome }) => outcome)).toEqual(outcomes);
});

it('the last word of a page that closes comes after what it has sent before, but not after what others send', async () => {
    const bench = await new Bench({ lastConnection: parametersOf({ delay: 300, timeout: 5000 }) }).connect();
    const { connection } = bench;
    for (let i = 0; i < 3; i++) void connection.send(`LIST ${i}`, {}, {});
    for (const command of ['OUTP ON', 'VOLT 12']) void connection.send(command, {}, OWNER);
    for (let i = 3; i < 100; i++) void connection.send(`LIST ${i}`, {}, {});
    void connection.give({ command: 'OUTP OFF', followsOwn: true, lock: { owner: OWNER, traced: true, askedAt: performance.now() } });
    connection.forget(OWNER);
    await pass(2500);
    // The first three are the lists sent before the page's own commands. "OUTP OFF" must follow
    // directly, although 97 other lists were sent before it was given.
    expect(bench.written.slice(3, 6)).toEqual(['OUTP ON\n', 'VOLT 12\n', 'OUTP OFF\n']);
});

/** Gives random lines at random times to an instrument that answers when it likes, and lets nobody undo what came later. */
it('the last command counts, whatever happens', async () => {
    for (let seed = 1; seed <= 100; seed++) {
        const random = createRandom(seed);
        const pick = <Value>(...values: Value[]): Value => values[Math.floor(random() * values.length)]!;
        const delay = pick(0, 0, 30, 400);
        const bench = await new Bench({ lastConnection: parametersOf({ delay, timeout: 3000 }) }).connect();
        answerAfter(bench, () => pick(0, 5, 100, 600, 2000, undefined));
        // The index makes each line unique, which lets `indexOf` below find the place where a
        // written message was given. "SCRIPT?" isn't among them, gives -1 and is filtered out.
        const commands = Array.from({ length: 15 }, (_, index) => pick(`SET ${index}`, `ASK? ${index}`, `SET ${index};ASK? ${index}`));
        const lines: { outcome?: string }[] = [];
        for (const command of commands) {
            lines.push(give(bench, command));
            if (random() < 0.2) void bench.connection.send('SCRIPT?', { isQuery: true }).catch(() => {});
            if (random() < 0.1) bench.connection.onRead(() => {});
            else if (random() < 0.2) bench.connection.offRead();
            await pass(pick(0, 0, 1, 50, 300, 1500));
        }
        await pass(100_000);
        const written = bench.written.map(message => commands.indexOf(message.trim())).filter(index => index >= 0);
        // A line that sets something counts as undone if a later mere command was written before
        // it. With "SET 3" and "SET 4" written as 4, 3, it's 3 that is undone; had "ASK? 4" gone
        // first, nothing would be.
        const undone = written.filter((index, place) => commands[index]!.includes('SET') && written.slice(0, place).some(before => before > index && !commands[before]!.includes('ASK')));
        // A line may stay unwritten only for one of these reasons. One that has no outcome even
        // now matches none of them and counts as lost.
        const lost = commands.filter((command, index) => !written.includes(index) && !/^Not sent: "SET|^Timeout|^Its answer goes to/.test(lines[index]!.outcome ?? ''));
        const questions = written.filter(index => commands[index]!.includes('ASK'));
        // The seed is on both sides so that a failure shows which run to repeat. Questions are
        // compared with a sorted copy, since they must never overtake each other.
        expect({ seed, undone, lost, questions }).toEqual({ seed, undone: [], lost: [], questions: questions.toSorted((a, b) => a - b) });
        bench.connection.disconnect();
    }
});
