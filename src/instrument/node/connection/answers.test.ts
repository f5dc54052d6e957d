/*
 * Checks that answers reach the query they belong to, however late, broken or surplus the lines of
 * the instrument are. A new Bench plays the instrument in each test: receive() hands over its
 * bytes, written holds what was sent to it, and answers holds the text the history recorded. Many
 * tests turn on one mechanism: while a line may still be outstanding, the connection writes *IDN?
 * before the next question, and whatever arrives ahead of the identification is not given to that
 * question. Time moves with pass(), while settle() lets finished work reach the results.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { Bench, IDENTIFICATION, pass, settle } from '../testing/bench.ts';
import { parametersOf } from '../testing/connection-parameters.ts';

// Timeouts here reach 1e10 ms and one test waits twenty minutes, so the clock has to be a fake
// one. Tests that calculate with performance.now() also need it to follow the same clock as
// setTimeout.
beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

describe('answers', () => {
    // Decimal text becomes a number, so '12.5' gives 12.5, but '#H1F' stays text. A lone '#' could
    // also begin a data block, so the case in pieces can be decided only with the next character.
    // Empty lines and zero bytes ahead of the text are no answers.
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
        // Pieces and empty lines make no rows of their own: one answer is one row.
        expect(bench.answers).toHaveLength(1);
    });

    it('keep the start of a line for as long as the query waits', async () => {
        const bench = await new Bench().connect();
        // A timer of more than 2^31 - 1 ms, about 2.1e9, fires after 1 ms in Node. A timeout of
        // 1e10 must therefore not reach setTimeout as it is, or the query would fail at once.
        const query = bench.query('X?', { timeout: 1e10 });
        bench.receive('12');
        // An unfinished line that nobody asked for is recorded after a short silence, as the last
        // test shows. Here a query waits, so '12' has to stay until '34.5' completes it to 1234.5.
        await pass(4000);
        expect(query.result).toBeUndefined();
        bench.receive('34.5\n');
        await settle();
        expect(query.result).toBe(1234.5);
        expect(bench.answers).toEqual(['1234.5\n']);
    });

    it('fail when they never end, and the rest is thrown away', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('X?');
        // A piece has 16 MB. Eight of them make exactly 128 MB, and the ninth goes beyond the
        // limit.
        const piece = 'x'.repeat(1 << 24);
        for (let i = 0; i < 9; i++) bench.receive(piece);
        await settle();
        expect(query.result).toEqual(new Error('The answer is longer than 128 MB and has not ended'));
        const next = bench.query('Y?');
        // Another 320 MB of the same line follow. They must be dropped as they come, up to the
        // line end behind the last x. The identification then shows that Y? can be asked, and 5 is
        // its answer.
        for (let i = 0; i < 20; i++) bench.receive(piece);
        bench.receive('x\n', `${IDENTIFICATION}\n`, '5\n');
        await settle();
        expect(next.result).toBe(5);
        expect(bench.answers).toEqual(['**ERROR: The answer is longer than 128 MB and has not ended\n', '5\n']);
    });

    it('go to their own query when the instrument says more than it was asked', async () => {
        const bench = await new Bench().connect();
        const first = bench.query('HELP?');
        // 'one' answers HELP?. 'two' is surplus and 'th' is the start of a further line, so B?
        // can't be sent yet: 'three' would become its answer.
        bench.receive('one\ntwo\nth');
        await settle();
        const second = bench.query('B?');
        expect(bench.written).toEqual(['HELP?\n', '*IDN?\n']);
        bench.receive('ree\n', 'four\n', `${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe('B?\n');
        bench.receive('2\n');
        await settle();
        expect([first.result, second.result]).toEqual(['one', 2]);
        // Surplus lines are kept in the history in the order they came. The identification is left
        // out, because the connection asked for it on its own account.
        expect(bench.answers.join('')).toBe('one\ntwo\nthree\nfour\n2\n');
    });

    it('never go to another query when they come too late', async () => {
        const bench = await new Bench().connect();
        const late = bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        expect(late.result).toEqual(new Error('Timeout while executing query: SLOW?'));

        const next = bench.query('X?');
        // The answer to SLOW? may still come, so *IDN? is written in place of X?. An instrument
        // that answers in order sends 'late' before its identification, and that is how the two
        // are told apart.
        expect(bench.written).toEqual(['SLOW?\n', '*IDN?\n']);
        await pass(1000);
        bench.receive('late', `\n${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe('X?\n');
        bench.receive('42\n');
        await settle();
        expect(next.result).toBe(42);
        expect(bench.answers).toEqual(['**ERROR: Timeout while executing query: SLOW?\n', 'late\n', '42\n']);

        // One identification settles the matter. If the doubt stayed, *IDN? would precede Y? as
        // well and double the traffic.
        bench.query('Y?');
        expect(bench.written.at(-1)).toBe('Y?\n');
    });

    // The columns are whether the instrument works off its questions in order, how many ms SLOW?
    // takes, and the line that ends up with the wrong query. In these cases the identification
    // proves nothing, as it can arrive before the late answer or the surplus line comes at any
    // time. One wrong result can't be avoided then, but it must not shift all later ones.
    it.each([
        ['the late one of an instrument that answers out of turn', false, 3005, 'SLOW?'],
        ['the late one of an instrument that tells out of turn who it is', true, 3000, 'SLOW?'],
        ['what an instrument says by itself', true, Infinity, 'Triggered']
    ])('shift only once, if at all, with %s among them', async (_, isInOrder, slowness, surplus) => {
        const bench = await new Bench().connect();
        let end = 0;
        bench.onWrite = message => {
            const time = { '*IDN?\n': 2, 'SLOW?\n': slowness }[message] ?? 10;
            if (message === 'A? 70\n' && surplus === 'Triggered') setTimeout(() => bench.receive('Triggered\n'), 8);
            if (time === Infinity) return;
            // The identification takes 2 ms and is exempt from the queue, so even an instrument
            // that works in order tells out of turn who it is.
            const start = isInOrder && time > 2 ? Math.max(end, performance.now()) : performance.now();
            end = start + time;
            setTimeout(() => bench.receive(time === 2 ? `${IDENTIFICATION}\n` : message), end - performance.now());
        };
        const others: unknown[] = [];
        for (const command of ['A?', 'SLOW?', ...Array.from({ length: 400 }, (_, index) => `A? ${index}`)]) {
            const query = bench.query(command, { timeout: command === 'SLOW?' ? 500 : 5000 });
            while (query.result === undefined) await pass(1);
            if (query.result !== command) others.push(query.result);
        }
        // Of 402 queries, two don't get their own text: SLOW? fails with its timeout, and one
        // other gets the surplus line. If the shift went unnoticed, every query after that one
        // would be listed here too.
        expect(others).toEqual([new Error('Timeout while executing query: SLOW?'), surplus]);
        expect(bench.answers).toContain('**ERROR: one of the last two answers was not asked for, or came late\n');
        // That has no consequences.
        expect(bench.written.slice(-100)).not.toContain('*IDN?\n');
    });

    it('of several lines surprise only once, also when the next question follows at once', async () => {
        const bench = await new Bench().connect();
        bench.onWrite = message => {
            // The lines of HELP? come after 10, 12 and 14 ms. The next question follows within
            // about 1 ms of the first line, when nothing yet shows that two more are on their way.
            const lines = { '*IDN?\n': [IDENTIFICATION], 'HELP?\n': ['HELP?', 'two', 'three'] }[message] ?? [message.trim()];
            lines.forEach((line, index) => setTimeout(() => bench.receive(`${line}\n`), 10 + 2 * index));
        };
        const others: unknown[] = [];
        for (let index = 0; index < 100; index++) {
            // HELP? is every tenth command, ten in all. The first one spoils 'A? 10', which gets
            // 'two'. After the other nine the connection has to expect more lines and check before
            // it goes on.
            const command = index % 10 === 9 ? 'HELP?' : `A? ${index}`;
            const query = bench.query(command);
            while (query.result === undefined) await pass(1);
            if (query.result !== command) others.push(query.result);
        }
        expect(others).toEqual(['two']);
    });

    it('are given at once, and the next question is sent at once, though they take their time and one never came', async () => {
        const bench = await new Bench().connect();
        let work = 0;
        bench.onWrite = message => {
            if (message === 'MISTYPED?\n') return;
            const time = message === '*IDN?\n' ? 2 : [3, 900, 40][bench.written.length % 3]!;
            // Adds up the time the instrument itself takes, that for its identification included.
            // What remains of the elapsed time at the end is what the connection lost by waiting.
            work += time;
            setTimeout(() => bench.receive(time === 2 ? `${IDENTIFICATION}\n` : message), time);
        };
        const start = performance.now();
        for (const command of ['MISTYPED?', ...Array.from({ length: 300 }, (_, index) => `A? ${index}`)]) {
            const query = bench.query(command, { timeout: 1000 });
            while (query.result === undefined) await pass(1);
            if (command !== 'MISTYPED?') expect(query.result).toBe(command);
        }
        // These are MISTYPED?, the 300 questions and a single *IDN?. Answers that take 3, 40 or
        // 900 ms in turn must not raise new doubts.
        expect(bench.written.length).toBe(302);
        // The timeout of MISTYPED? is the whole loss. A fixed pause after it, or a wait of 1 ms
        // per question, would show here.
        expect(performance.now() - start - work).toBe(1000);
    });

    it('that come late hold up the next question for a moment only, also behind a command', async () => {
        const bench = await new Bench().connect();
        bench.onWrite = message => {
            const time = { '*IDN?\n': 2, 'SLOW?\n': 3000, 'A?\n': 1 }[message];
            // MISTYPED? and VOLT 5 have no entry and so get no answer. The identification is what
            // frees the connection after the first, and A? must not wait for anything from the
            // second.
            if (time !== undefined) setTimeout(() => bench.receive(time === 2 ? `${IDENTIFICATION}\n` : message), time);
        };
        bench.query('MISTYPED?', { timeout: 100 });
        bench.query('SLOW?');
        await pass(3200);
        await bench.connection.send('VOLT 5');
        const next = bench.query('A?');
        await pass(100);
        expect(next.result).toBe('A?');
    });

    it('never go to a query that still has to keep its distance from the one before', async () => {
        const bench = await new Bench().connect();
        const first = bench.query('A?', { delay: 100 });
        await pass(100);
        bench.receive('1\n');
        const second = bench.query('B?', { delay: 100 });
        // Its timeout of 10 ms is shorter than its distance of 100 ms, so it has to fail without
        // being written. The last check of this test confirms that.
        const third = bench.query('C?', { delay: 100, timeout: 10 });
        await pass(50);
        // B? was asked for 50 ms ago but is not yet written, so this line can't be its answer. It
        // has to cause a check, and *IDN? goes out when the distance is over.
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
        // Sent as a command, so no query waits for the 5, but the question mark tells that it will
        // come. CURR? is held back until the identification has followed it.
        void bench.connection.send('VOLT 5;VOLT?');
        const query = bench.query('CURR?');
        bench.receive('5\n', `${IDENTIFICATION}\n`);
        void bench.connection.send('VOLT 6;VOLT?');
        // The second command line asks something too. While CURR? is unanswered it has to wait,
        // otherwise the value of VOLT? could be taken for that of CURR?.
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
        // '12', '34' and '.5' are one line, 1234.5, and all of it belongs to SLOW?, despite the
        // timeout and the pauses of a second in between. Were '12' dropped or ended at the
        // timeout, the rest would look like a new answer.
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
        // B? and C? were never written, because the *IDN? after A? got no reply. They are still
        // recorded as requests, and a row for each says that it wasn't sent, while their callers
        // get the usual timeout error.
        expect(bench.log.messages('instrument/request')).toEqual(['A?', 'B?', 'C?']);
        const next = bench.query('X?');
        void bench.connection.send('ABORT');
        // A command without a question brings no answer that could be mixed up, so ABORT goes out
        // while X? still waits for the check.
        expect(bench.written).toEqual(['A?\n', '*IDN?\n', 'ABORT\n']);
        // It may have heard nothing while it was busy.
        await pass(2000);
        expect(bench.written.at(-1)).toBe('*IDN?\n');
        bench.receive(`a\n${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe('X?\n');
        // *IDN? was written twice, so a second identification can follow when X? is already out.
        // It must be skipped and not become the answer to X?.
        bench.receive(`${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
        const notSent = '**ERROR: not sent, the instrument is busy\n';
        expect(bench.answers).toEqual(['**ERROR: Timeout while executing query: A?\n', notSent, notSent, 'a\n', '42\n']);
    });

    it('never go to another query when the instrument has caught up with half a line', async () => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?');
        await pass(2000);
        expect(bench.written).toEqual(['SLOW?\n', '*IDN?\n', '*IDN?\n']);
        // Both checks are answered, but the second identification is cut after six characters. X?
        // goes out while this half line is there, so the line must be recognized as an
        // identification once it is complete.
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
        // SET has no entry and gets the bare prompt. Were that taken for a line of text, it would
        // be the answer to X? in the next round.
        bench.onWrite = message => setTimeout(() => bench.receive((answers[message] ?? '') + prompt), 1);
        for (let round = 0; round < 3; round++) {
            const query = bench.query('X?', { delay });
            await pass(200);
            expect(query.result).toBe(42);
            void bench.connection.send('SET', { delay });
            await pass(100);
        }
    });

    it('begin after a prompt that comes later than the next question', async () => {
        const bench = await new Bench().connect();
        bench.receive('SC', 'PI>', ' ');
        const answers: Record<string, string> = { 'X?\n': '42', 'SHOT?\n': '#15bytes' };
        bench.onWrite = message => {
            // The answer comes after 10 ms and the prompt after 15, by which time the next
            // question is already out. The prompt has no line end and so stands directly before
            // the next answer, as in 'SCPI> 42' or 'SCPI> #15bytes', where the block begins behind
            // it.
            setTimeout(() => bench.receive(`${answers[message]}\r\n`), 10);
            setTimeout(() => bench.receive('SCPI>', ' '), 15);
        };
        for (let round = 0; round < 3; round++) {
            const queries = ['X?', 'SHOT?', 'X?'].map(command => bench.query(command));
            await pass(100);
            expect(queries.map(({ result }) => result)).toEqual([42, expect.objectContaining({ data: Buffer.from('bytes') }), 42]);
        }
    });

    it('come again soon after an instrument was away for long', async () => {
        const bench = await new Bench().connect();
        // For twenty minutes there is no reply at all. If the pause between two tries of *IDN?
        // kept growing with the silence, the instrument would not be noticed within the 31 s
        // allowed below.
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
        // Two identifications are due, one for the query that timed out and one for the check.
        // They look the same, so the first must not release the new query, which would then
        // receive the second.
        bench.receive(`${IDENTIFICATION}\n`);
        expect(bench.written).toEqual(['*IDN?\n', '*IDN?\n']);
        bench.receive(`${IDENTIFICATION}\n`);
        expect(bench.written.at(-1)).toBe(`${command}\n`);
        bench.receive('this\n');
        await settle();
        expect(query.result).toBe('this');
    });

    // The expected identification never comes, for instance because the name was changed
    // meanwhile. A line that returns with the repeated checks has to be accepted instead, at the
    // latest the third time, or no query would get through any more.
    it('go on when the instrument calls itself by another name', async () => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?', { timeout: 10_000 });
        bench.receive('late\n', 'Somebody,else,0,0\n');
        await pass(2000);
        bench.receive('Somebody,else,0,0\n');
        await pass(4000);
        bench.receive('Somebody,else,0,0\n');
        expect(bench.written.at(-1)).toBe('X?\n');
        bench.receive('42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    // These lines come twice as well, but a number, a state or an error is no name. Accepting one
    // as the identification would release X? too early, so the connection has to go on waiting for
    // the real one.
    it.each(['0.00', 'ON', '**ERROR: bad'])('are told apart from what comes again and again: %s', async text => {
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
        // Nothing tells whether BAD or X? caused the error, so X? gets it. The 1 that follows is
        // then surplus and must not go to Y?, which is why an identification comes before the 2.
        bench.receive('**ERROR: bad\n');
        await settle();
        expect(first.result).toEqual({ error: '**ERROR: bad' });
        const second = bench.query('Y?');
        bench.receive('1\n', `${IDENTIFICATION}\n`, '2\n');
        await settle();
        expect(second.result).toBe(2);
    });

    it('are told apart from the error of a command that was sent while another query waited for its time', async () => {
        const bench = await new Bench().connect();
        bench.query('A?', { delay: 50 });
        void bench.connection.send('BAD', { delay: 0 });
        await pass(50);
        // BAD needs no distance, yet it does not overtake A?, which was asked first.
        expect(bench.written).toEqual(['A?\n', 'BAD\n']);
        bench.receive('1\n');
        const second = bench.query('B?');
        // The error belongs to BAD but arrives when B? is waiting. B? takes it, and its own
        // answer, 2, has to be passed over before C? gets the 3.
        bench.receive('**ERROR: bad\n');
        await settle();
        const third = bench.query('C?');
        bench.receive('2\n', `${IDENTIFICATION}\n`, '3\n');
        await settle();
        expect([second.result, third.result]).toEqual([{ error: '**ERROR: bad' }, 3]);
    });

    it('are told apart from the error of a command that is still to come after an earlier identification', async () => {
        const bench = await new Bench().connect();
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const identity = bench.query('*IDN?');
        await pass(2000);
        void bench.connection.send('BAD');
        bench.receive('late\n', `${IDENTIFICATION}\n`);
        expect(bench.written).toEqual(['SLOW?\n', '*IDN?\n', '*IDN?\n', 'BAD\n', '*IDN?\n']);
        bench.receive(`${IDENTIFICATION}\n`);
        bench.query('X?');
        bench.receive('**ERROR: bad\n');
        const next = bench.query('Y?');
        // The connection asked twice and a query once, so three identifications had been due, and
        // two have come. The first one here is the third of them, 1 is the answer to X?, and the
        // next identification belongs to the check before Y?. Taking the first for that check
        // would give Y? the 1.
        bench.receive(`${IDENTIFICATION}\n`, '1\n', `${IDENTIFICATION}\n`, '2\n');
        await settle();
        expect([identity.result, next.result]).toEqual([IDENTIFICATION, 2]);
    });

    it('belong to one query at a time; nothing overtakes a waiting one', async () => {
        const bench = await new Bench().connect();
        const first = bench.query('A?');
        void bench.connection.send('ABORT');
        const second = bench.query('B?');
        void bench.connection.send('LAST');
        // ABORT may follow A? at once. LAST may not, as B? is already waiting and commands keep
        // their place behind it.
        expect(bench.written).toEqual(['A?\n', 'ABORT\n']);
        bench.receive('1\n');
        expect(bench.written).toEqual(['A?\n', 'ABORT\n', 'B?\n', 'LAST\n']);
        bench.receive('2\n');
        await settle();
        expect([first.result, second.result]).toEqual([1, 2]);
    });

    // The third column arrives before X? is asked and the fourth after it. With several questions
    // in one message the first line doesn't tell whether more will follow, so X? needs a check
    // even when nothing surplus has come yet.
    it.each([
        ['each question of a line by itself', 'V?;C?', ['1\n'], ['2\n']],
        ['two lines of questions', 'V?\nC?', ['1\n'], ['2\n']],
        ['a block after a text', 'V?;WAV?', ['1;#15hello\n'], []],
        ['a text after a block', 'WAV?;V?', ['#15hello'], [';1\n']]
    ])('never go to the next query when the instrument answers %s', async (_, command, chunks, rest) => {
        const bench = await new Bench().connect();
        bench.query(command);
        bench.receive(...chunks);
        const next = bench.query('X?');
        bench.receive(...rest, `${IDENTIFICATION}\n`, '42\n');
        await pass(1);
        expect(next.result).toBe(42);
        expect(bench.answers.join('')).toMatch(/1.*42/s);
    });

    it('in one line need no check', async () => {
        const bench = await new Bench().connect();
        const both = bench.query('V?;NAME?;C?');
        // Three questions and three parts, as the semicolon within the quotes doesn't separate.
        // Counting it would give four parts, and the answer would no longer match the questions.
        bench.receive('1;"a;b";2\n');
        bench.query('X?');
        await settle();
        expect(both.result).toBe('1;"a;b";2');
        expect(bench.written).toEqual(['V?;NAME?;C?\n', 'X?\n']);
    });

    it('never go to the next query when a question was once answered twice', async () => {
        const bench = await new Bench().connect();
        bench.query('TWICE? 1');
        bench.receive('first\n', 'second\n');
        await settle();
        bench.query('TWICE? 2');
        // After 'first' this query looks complete. That a second line may follow is known from
        // 'TWICE? 1' alone, so X? must be checked before the line is there.
        bench.receive(`${IDENTIFICATION}\n`, 'first\n');
        await settle();
        const next = bench.query('X?');
        bench.receive('second\n', `${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it('go to their own query when the instrument says everything twice', async () => {
        const bench = await new Bench().connect();
        // The function takes off the question mark and the line end, so '3?' is answered with 3. A
        // query that got the second copy of the answer before it would show the smaller number.
        bench.repeatAnswers(message => message.slice(0, -2));
        const results: unknown[] = [];
        for (const command of ['1?', '2?', '3?', '4?']) {
            const query = bench.query(command);
            while (query.result === undefined) await pass(5);
            results.push(query.result);
        }
        expect(results).toEqual([1, 2, 3, 4]);
    });

    it('come at once again after a question was lost, also when each may have more lines', async () => {
        const bench = await new Bench().connect();
        bench.query('X?', { timeout: 100 });
        await pass(100);
        bench.query('X?', { timeout: 100 });
        await pass(100);
        // The instrument is back, and has heard none of the questions.
        bench.onWrite = message => setTimeout(() => bench.receive(message === '*IDN?\n' ? `${IDENTIFICATION}\n` : '1\n'), 1);
        const first = bench.query('A?;B?');
        await pass(3000);
        const next = bench.query('A?;B?');
        // The check and the answer take 1 ms each. The two lost questions must not make the
        // connection wait for answers that will never come.
        await pass(10);
        expect([first.result, next.result]).toEqual([1, 1]);
    });

    it.each([
        ['usual', 10],
        ['forgetful', 5010]
    ])('may be the same as the identification: %s instrument', async (_, time) => {
        const bench = await new Bench().connect();
        // The forgetful instrument ignores what is written as the second message. As the
        // identification may be the true answer to VERSION?, the query has to end with it even
        // then, within 5010 ms.
        const isLost = () => time > 5000 && bench.written.length === 2;
        bench.onWrite = () => isLost() || setTimeout(() => bench.receive(`${IDENTIFICATION}\n`), 1);
        const query = bench.query('VERSION?');
        await pass(time);
        expect(query.result).toBe(IDENTIFICATION);
    });

    it('may be a list of questions', async () => {
        const bench = await new Bench().connect();
        const query = bench.query('HELP?');
        bench.receive('*IDN?,VOLT?\n');
        await settle();
        expect(query.result).toBe('*IDN?,VOLT?');
    });

    it('come at once from an instrument that had still to tell somebody else who it is', async () => {
        const bench = await new Bench().connect();
        // 'A?' with its line end has three characters, so the short questions get 1, while *IDN?
        // and VERSION? get the identification.
        bench.onWrite = message => setTimeout(() => bench.receive(message.length > 3 ? `${IDENTIFICATION}\n` : '1\n'), 1);
        const first = bench.query('A?');
        bench.receive(`${IDENTIFICATION}\n`);
        const others = ['B?', 'C?', 'VERSION?'].map(command => bench.query(command));
        await pass(20);
        expect([first, ...others].map(({ result }) => result)).toEqual([1, 1, 1, IDENTIFICATION]);
        // No *IDN? stands between the last three. The foreign identification may cost one check,
        // but must not put the connection one answer behind for good.
        expect(bench.written.slice(-3)).toEqual(['B?\n', 'C?\n', 'VERSION?\n']);
    });

    it('are told apart from those that begin like the identification', async () => {
        const bench = await new Bench().connect();
        bench.query('INFO?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?');
        // Both late lines resemble the identification: one has its form, the other lacks its first
        // five characters and ends in ' ON'. Neither may release X?, though an identification with
        // a single character missing is accepted elsewhere.
        bench.receive('ACME,Model 1,options 3,0\n', `${IDENTIFICATION} ON\n`.slice(5), `${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
    });

    it.each(['', '> ', 'SCPI> '])('come while the instrument echoes what it hears, after the prompt %j', async prompt => {
        const bench = await new Bench({ lastConnection: parametersOf({}) }).connect(`${prompt}*IDN?\r\n`);
        const query = bench.query('X?');
        bench.receive(`${prompt}X?\r\n`, '42\r\n');
        await bench.connection.send('VOLT 5');
        bench.receive(`${prompt}VOLT 5\r\n`);
        const next = bench.query('Y?');
        bench.receive(`${prompt}Y?\r\n`, '43\r\n');
        // No identification is received in this test after connecting. Y? can get its 43 only if
        // none of the echoes, that of the command included, counted as a surplus line and caused a
        // check.
        await settle();
        expect([query.result, next.result]).toEqual([42, 43]);
        expect(bench.answers).toEqual(['42\r\n', '43\r\n']);
    });

    it('come while the line loses characters of echoes, of their ends and of the identification', async () => {
        const bench = await new Bench().connect('*IDN?');
        const damaged = bench.query('MEAS:VOLT?');
        bench.receive('EAS:VOLT?\r', '1.5\r');
        const joined = bench.query('MEAS:CURR?');
        bench.receive('MEAS:CURR?2.5\r');
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        const next = bench.query('X?');
        // One character is missing from the echo of *IDN? and one from the identification, and
        // both must still be recognized. Before that, an echo lost its first character and another
        // its line end, which leaves 'MEAS:CURR?2.5' to be split.
        bench.receive('*IN?\r', `${IDENTIFICATION.replace('M', '')}\r`, 'X?\r', '42\r');
        await settle();
        expect([damaged.result, joined.result, next.result]).toEqual([1.5, 2.5, 42]);
        expect(bench.identification).toBe(IDENTIFICATION);
    });

    it('have all their time, however long an older one was waited for', async () => {
        const bench = await new Bench().connect();
        const reply = { '*IDN?\n': IDENTIFICATION, 'VOLT?\n': '5' } as Record<string, string>;
        bench.query('SLOW?', { timeout: 100 });
        await pass(100);
        bench.onWrite = message => setTimeout(() => bench.receive(`${reply[message]}\n`), 60);
        const next = bench.query('VOLT?', { timeout: 100 });
        // The check takes 60 ms and VOLT? another 60, together more than the timeout of 100. So
        // the timeout has to begin when the question is written, not when it is asked for.
        await pass(120);
        expect(next.result).toBe(5);
    });

    it('do not hold up a command that must not wait', async () => {
        const bench = await new Bench().connect();
        await pass(100);
        bench.query('VOTL?', { delay: 100 });
        bench.query('X?', { delay: 100 });
        void bench.connection.send('VOLT 5', { delay: 100 });
        void bench.connection.send('OUTP OFF', { delay: 100, atOnce: true });
        void bench.connection.send('OUTP2 OFF', { delay: 0, atOnce: true });
        await pass(100);
        // X? and VOLT 5 wait for the answer to VOTL?, which never comes. The commands with atOnce
        // pass them, but keep their order among themselves although the second needs no distance.
        expect(bench.written).toEqual(['VOTL?\n', 'OUTP OFF\n', 'OUTP2 OFF\n']);
    });

    it('that come too late as a block hold up the next query, but do not make it fail', async () => {
        const bench = await new Bench().connect();
        bench.query('PICTURE?', { timeout: 100 });
        await pass(100);
        bench.receive('#15he');
        // The block belongs to a query that has failed, yet its bytes are still coming. X? waits
        // for its end, and the history records it as complete.
        const next = bench.query('X?');
        bench.receive('llo\n', `${IDENTIFICATION}\n`, '42\n');
        await settle();
        expect(next.result).toBe(42);
        expect(bench.log.messages('instrument/file-download')).toEqual([expect.stringContaining('success')]);
    });

    it('that nobody asked for are recorded, unfinished ones after a silence', async () => {
        const bench = await new Bench().connect();
        bench.receive('a\nb\nc', 'd');
        await settle();
        expect(bench.answers).toEqual(['a\nb\n']);
        // Whole lines are recorded together at once. 'cd' has no line end, so a silence of about a
        // quarter of a second has to decide that nothing more belongs to it.
        await pass(251);
        expect(bench.answers).toEqual(['a\nb\n', 'cd']);
    });
});
