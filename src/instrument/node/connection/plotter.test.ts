/*
 * Both tests feed lines to a `Plotter` through a connection, with fake timers, so that its delayed
 * writes run when `pass` moves time on. They then read the history rows: the state in `message`,
 * the points in `data`.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest';
import { Bench, pass } from '../testing/bench.ts';
import { Plotter } from './plotter.ts';

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

it('turns lines of numbers into charts that grow, until it is stopped', async () => {
    const bench = new Bench({ commandsProtocol: 'PROPRIETARY' });
    bench.connection.connect();
    bench.host.connected();
    bench.receive('before\n');
    bench.connection.startLongOperation(host => new Plotter(host));
    expect(bench.statuses.at(-1)?.isPlotterEnabled).toBe(true);
    const charts = () => bench.log.rows.filter(({ type }) => type === 'instrument/plotter');
    const states = () => charts().map(({ message }) => JSON.parse(message)).map(({ state, variableNames, numPoints }) => [state, variableNames.join(), numPoints]);
    bench.receive('.5,2\n1,2\n');
    // The row exists from the start, but its content waits for the update timer, 100 ms after the
    // first points.
    expect(charts().map(({ message }) => message)).toEqual(['{}']);
    await pass(100);
    bench.receive('3,4\n', '5,6\n');
    await pass(100);
    expect(states()).toEqual([['live', 'Value 1,Value 2', 3]]);
    // A point takes three numbers, its time first, so indexes 0, 3 and 6 are left out. The very
    // first line, .5,2, isn't kept.
    expect([...new Float64Array(new Uint8Array(charts()[0]!.data!).buffer)].filter((_, index) => index % 3 > 0)).toEqual([1, 2, 3, 4, 5, 6]);

    // A new name ends the first chart at once, without the timer, and the next gets its own row.
    bench.receive('t:1\n');
    bench.connection.abortLongOperation();
    expect(states()).toEqual([['success', 'Value 1,Value 2', 3], ['success', 't', 1]]);
    expect(charts().map(({ temporary }) => temporary)).toEqual([false, false]);
    bench.receive('after\n');
    expect(bench.answers).toEqual(['before\n', 'after\n']);
    expect(bench.statuses.at(-1)?.isPlotterEnabled).toBe(false);

    bench.connection.startLongOperation(host => new Plotter(host));
    expect(charts()).toHaveLength(3);
    // No line has come, so the row is removed.
    bench.connection.abortLongOperation();
    expect(charts()).toHaveLength(2);
});

it('keeps the distance of points and the duration of the connection when the clock is set meanwhile', async () => {
    const bench = new Bench({ commandsProtocol: 'PROPRIETARY' });
    bench.connection.connect();
    bench.host.connected();
    bench.connection.startLongOperation(host => new Plotter(host));
    bench.receive('1\n2\n');
    await pass(500);
    vi.setSystemTime(Date.now() - 3_600_000);
    await pass(500);
    bench.receive('3\n');
    bench.host.disconnected();
    const [chart, end] = ['plotter', 'disconnected'].map(type => bench.log.rows.find(row => row.type === `instrument/${type}`)!);
    // The first line isn't kept here either: these are the times of 2 and 3, which came 500 + 500
    // ms apart.
    const [first, , second] = new Float64Array(new Uint8Array(chart!.data!).buffer);
    expect(second! - first!).toBe(1000);
    expect(JSON.parse(end!.message).duration).toBe(1000);
});
