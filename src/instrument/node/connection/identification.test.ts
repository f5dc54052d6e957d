/*
 * Checks how an instrument is told from another by its answer to "*IDN?", first on bare texts,
 * then through a whole connection on a bench. Time is faked for each test, so answers, silences
 * and pauses between attempts pass only as far as a test moves the clock.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Bench, IDENTIFICATION, pass } from '../testing/bench.ts';
import { isAnotherInstrument } from './identity.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

// With three fields the last is taken as the version, so 1.0 and 1.1 don't differ; with four, the
// third counts too, so 12 and 13 do.
it.each([
    [false, 'ACME,PSU,12,1.0', 'ACME,PSU,12,2.0,option 3'],
    [false, 'ACME,PSU,1.0', 'ACME,PSU,1.1'],
    [false, 'ACME,PSU,12,1.0', '> ACME,PSU,12,1.0'],
    [false, 'PSU since 12 s', 'PSU since 700 s'],
    [true, 'ACME,PSU,12,1.0', 'ACME,PSU,13,1.0'],
    [true, 'ACME,PSU,12,1.0,option 3', 'ACME,PSU,13,1.0,option 3'],
    [true, 'ACME,PSU,1.0', 'ACME,HV PSU,1.0'],
    [true, 'ACME,PSU,1.0', 'HV PSU']
])('another instrument: %s, where "%s" is known and "%s" answers', (isAnother, known, text) => expect(isAnotherInstrument(known, text)).toBe(isAnother));

it('an instrument is known again though it has a prompt, or the same answer twice for somebody else', async () => {
    for (const before of ['> ', 'ON\nON\n']) {
        const bench = new Bench({ idn: IDENTIFICATION });
        bench.onWrite = () => setTimeout(() => bench.receive(`${IDENTIFICATION}\n`), 20);
        bench.connection.connect();
        bench.host.connected();
        // The prompt has no line end, so it runs into the answer. "ON" repeats, but names no maker
        // and model.
        bench.receive(before);
        await pass(5000);
        expect(bench.connection.status).toMatchObject({ error: null });
        expect(bench.identification).toContain(IDENTIFICATION);
    }
});

it('another instrument is asked seldom while a flow tries to connect, and at once when one begins again', async () => {
    const bench = new Bench({ idn: IDENTIFICATION });
    bench.onWrite = () => setTimeout(() => bench.receive('OTHER,HV,1,1.0\n'), 20);
    let connects = 0;
    const tryFor = async (seconds: number) => {
        for (let i = 0; i < seconds; i++) {
            const { host } = bench;
            bench.connection.connect();
            // Only a replaced host means that `connect` really tried.
            if (bench.host !== host) {
                connects++;
                bench.host.connected();
            }
            await pass(1000);
        }
        return connects;
    };
    expect(await tryFor(5)).toBe(1);
    await pass(2000);
    // The count runs on: two more since the first call.
    expect(await tryFor(15)).toBe(3);
});
