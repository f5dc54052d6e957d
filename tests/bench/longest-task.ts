import type { CDPSession, Page } from 'playwright-core';

interface TraceEvent {
    name: string;
    pid: number;
    tid: number;
    /** When it began, and how long it lasted, in microseconds. */
    ts: number;
    dur?: number;
    /** Of that the processor's time. */
    tdur?: number;
    args: { name?: string };
}

/** What one thing that a user does costs the page, in milliseconds of its processor time: other programs don't count. */
export interface PageWork {
    /** In one piece: for so long the page answers nothing. */
    longest: number;
    total: number;
}

/** Lets the page act, and looks on until it has nothing left to do. */
export async function measureWork(page: Page, act: () => Promise<unknown>): Promise<PageWork> {
    const tasks = (await trace(page, act)).filter(({ name }) => name === 'RunTask').map(({ tdur = 0 }) => tdur / 1000);
    return { longest: Math.max(...tasks), total: sum(tasks) };
}

export const [START, END] = ['measured from here', 'measured to here'];

/** The processor time of the page between two marks that it sets, in milliseconds. */
export async function measureBetweenMarks(page: Page, act: () => Promise<unknown>): Promise<number> {
    const events = await trace(page, act);
    const [start, end] = [START, END].map(mark => events.find(({ name }) => name === mark)!.ts) as [number, number];
    return sum(events.filter(({ name, ts, dur = 0 }) => name === 'RunTask' && ts + dur > start && ts + dur < end).map(({ tdur = 0 }) => tdur / 1000));
}

const sum = (times: readonly number[]) => times.reduce((sum, time) => sum + time, 0);

/** All that the main threads of pages do meanwhile. */
async function trace(page: Page, act: () => Promise<unknown>): Promise<TraceEvent[]> {
    const session = await page.context().newCDPSession(page);
    const events: TraceEvent[] = [];
    session.on('Tracing.dataCollected', ({ value }) => events.push(...(value as unknown as TraceEvent[])));
    const includedCategories = ['toplevel', 'blink.user_timing', 'disabled-by-default-devtools.timeline'];
    await session.send('Tracing.start', { transferMode: 'ReportEvents', traceConfig: { includedCategories } });
    await act();
    await untilIdle(session, page);
    const isComplete = new Promise(resolve => session.once('Tracing.tracingComplete', resolve));
    await session.send('Tracing.end');
    await isComplete;
    await session.detach();
    const pages = new Set(events.filter(({ name, args }) => name === 'thread_name' && args.name === 'CrRendererMain').map(({ pid, tid }) => `${pid} ${tid}`));
    return events.filter(({ pid, tid }) => pages.has(`${pid} ${tid}`));
}

/** Three looks in a row at which the page had done nearly nothing. */
async function untilIdle(session: CDPSession, page: Page): Promise<void> {
    await session.send('Performance.enable');
    const spent = async () => (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
    for (let quiet = 0, last = await spent(); quiet < 3; ) {
        await page.evaluate(() => new Promise(resolve => setTimeout(resolve, 200)));
        const now = await spent();
        quiet = now - last < 20 ? quiet + 1 : 0;
        last = now;
    }
}
