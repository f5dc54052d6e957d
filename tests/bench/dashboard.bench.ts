/*
 * Runs two dashboards in the real application, one with many small widgets and one with a long
 * line chart, and measures how smoothly and at what cost the page keeps up. `makeWidgets` and
 * `makeChart` describe flows, which `measure` saves as a project file, opens and starts. It takes
 * frame times before and after the start, then processor time and, if asked, memory. These steps
 * follow one another, so that no measurement disturbs another.
 */
import { writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { describeFlow, setVariable } from '../../src/actions/common/testing/describe-flow.ts';
import { Application } from '../journeys/application.ts';

export const name = 'Dashboards';

const WIDGETS = 50;
const POINTS = 100_000;
const MEASURED = 10_000;
const MINUTE = 60_000;
/** A frame that took longer than this has left one out. */
const LATE = 25;

export async function run() {
    // The dashboards run one after the other, each in an application of its own, so they do not
    // compete for the processor. Only the first is given the extra minute for the memory figure.
    const [widgets, chart] = [await measure(makeWidgets(), MINUTE), await measure(makeChart(), 0)];
    // `work` is milliseconds per second of running. With a change every 50 ms, dividing by 20
    // gives the cost of one change: 200 would be 10 ms. The chart's figure is divided by 10, which
    // counts ten redrawings a second.
    return [
        { label: `${WIDGETS} widgets that change 20 times a second: late frames beyond those at rest`, value: widgets.late - widgets.lateAtRest, limit: 2, unit: 'in 100' },
        { label: 'The work of the page for one such change, whatever else the computer does', value: widgets.work / 20, limit: 16, unit: 'ms' },
        { label: 'Memory after one more minute of that', value: widgets.memory, limit: 1.1, unit: 'x as much' },
        { label: `A line chart of ${POINTS.toLocaleString('en')} points that gets 100 a second: the longest frame`, value: chart.longest, limit: 50, unit: 'ms' },
        { label: 'The work of the page for one redrawing of it', value: chart.work / 10, limit: 50, unit: 'ms' },
        { label: 'The longest frame of the page at rest', value: chart.longestAtRest, unit: 'ms' }
    ];
}

type Flow = Parameters<typeof describeFlow>;

const KINDS = [
    { type: 'TextDashboardWidget', data: 'String.format("%.3f", count / 7)' },
    { type: 'ProgressDashboardWidget', data: 'count % 100' },
    { type: 'SliderDashboardWidget', value: 'count % 100' },
    { type: 'SwitchDashboardWidget', data: 'count % 2' },
    { type: 'NumberInputDashboardWidget', value: 'count % 100' }
];

function makeWidgets(): Flow {
    // Five columns and five kinds, so each column holds ten widgets of one kind. The last one,
    // index 49, is at left 900, top 470 and still fits the page of 1150 × 560.
    const widgets = Array.from({ length: WIDGETS }, (_, index) => [
        `widget${index}`,
        { ...KINDS[index % KINDS.length]!, left: 20 + (index % 5) * 220, top: 20 + Math.floor(index / 5) * 50, width: 180, height: 32 }
    ]);
    // The widgets are joined by no line. They change because their expressions read `count`, which
    // this loop raises.
    const flow = { start: 'Start', count: setVariable('count = count + 1'), wait: { type: 'Delay', milliseconds: '50' } };
    return [{ ...flow, ...Object.fromEntries(widgets) }, ['start -> count', 'count -> wait', 'wait -> count']];
}

/**
 * Adds one point per round. While `count` is below 100,000 the loop goes straight back to
 * counting, and from then on it passes through the delay of 10 ms, which makes at most 100 points
 * a second.
 */
function makeChart(): Flow {
    const line = { label: '"Voltage"', color: '#4470ee', value: 'Math.sin(value / 1000)', visible: 'true' };
    const chart = { type: 'LineChartWidget', xValue: 'value', lines: [line], maxPoints: String(POINTS), customInputs: [{ name: 'value', type: 'integer' }] };
    return [
        {
            start: 'Start',
            count: setVariable('count = count + 1'),
            next: { type: 'EvalExpr', expression: 'count' },
            isFilling: { type: 'IsTrue', value: `count < ${POINTS}` },
            wait: { type: 'Delay', milliseconds: '10' },
            chart: { ...chart, left: 20, top: 20, width: 1000, height: 500 }
        },
        ['start -> count', 'count -> next', 'next.result -> chart.value', 'next -> isFilling', 'isFilling.True -> count', 'isFilling.False -> wait', 'wait -> count']
    ];
}

async function measure(flow: Flow, moreTime: number) {
    const application = new Application();
    try {
        // The file lies in the application's own data folder.
        const file = join(application.userData, 'dashboard.qel-project');
        writeFileSync(file, JSON.stringify(makeProject(flow)));
        const page = await application.start(file);
        await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).waitFor();
        // Lets the opened editor settle, so that its loading does not count as the page at rest.
        await page.waitForTimeout(3000);
        // Has to come before the click on Run, since the page is not at rest afterwards.
        const rest = await measureFrames(page);
        await page.getByRole('group', { name: 'Mode' }).getByRole('button', { name: 'Run' }).click();
        await page.locator('.running-page .qel-widget').first().waitFor();
        // The chart is filled, and the libraries come.
        await page.waitForTimeout(8000);
        const frames = await measureFrames(page);
        // A share in 100, so recordings with different numbers of frames can be compared: 6 late
        // ones of 600 give 1.
        const late = (all: readonly number[]) => (100 * all.filter(time => time > LATE).length) / all.length;
        return {
            late: late(frames),
            lateAtRest: late(rest),
            longest: Math.max(...frames),
            longestAtRest: Math.max(...rest),
            work: await measureWork(page),
            memory: moreTime ? await measureMemory(page, moreTime) : 1
        };
    } finally {
        // Also reached when a step above fails, so no application stays open.
        await application.dispose();
    }
}

function makeProject(flow: Flow) {
    // `describeFlow` supplies the components and lines of the page from the two parts of the flow.
    const page = { name: 'Main', left: 0, top: 0, width: 1150, height: 560, ...describeFlow(...flow) };
    const globalVariables = [{ name: 'count', type: 'integer', defaultValue: '0' }];
    const general = { projectVersion: 'v3', projectType: 'dashboard' };
    return { settings: { general, build: {} }, variables: { globalVariables, structures: [], enums: [] }, userPages: [page], actions: [], userWidgets: [] };
}

const measureFrames = (page: Page): Promise<number[]> =>
    page.evaluate(async duration => {
        // This function runs inside the page and cannot see the constants of this module, so the
        // duration is handed over as an argument.
        const frames: number[] = [];
        const start = performance.now();
        let last = start;
        while (last - start < duration) {
            // The promise passes its resolve function as the callback, so the wait ends with the
            // next frame.
            await new Promise(requestAnimationFrame);
            const now = performance.now();
            frames.push(now - last);
            last = now;
        }
        // The first entry runs from an arbitrary moment to the next frame and is no whole frame.
        return frames.slice(1);
    }, MEASURED);

/** The time of the processor that a second of the page takes, in milliseconds. */
async function measureWork(page: Page): Promise<number> {
    const session = await page.context().newCDPSession(page);
    // Thread ticks count the time the thread was really running, so other programs on the computer
    // weigh less.
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const read = async () => (await session.send('Performance.getMetrics')).metrics.find(({ name }) => name === 'TaskDuration')!.value;
    const before = await read();
    await page.waitForTimeout(MEASURED);
    // The metric is in seconds and the wait is 10,000 ms, so the divisor is 0.01: half a second of
    // work in these ten seconds gives 50 ms per second.
    return ((await read()) - before) / (MEASURED / 1_000_000);
}

/** What is in use once everything free was collected. */
async function measureMemory(page: Page, time: number): Promise<number> {
    const session = await page.context().newCDPSession(page);
    const read = async () => {
        // Garbage is collected before both readings. Otherwise the ratio would depend on when the
        // last collection happened to run.
        await session.send('HeapProfiler.collectGarbage');
        return (await session.send('Runtime.getHeapUsage')).usedSize;
    };
    const before = await read();
    await page.waitForTimeout(time);
    // A ratio: 1 means no growth, 1.1 a tenth more than before the wait.
    return (await read()) / before;
}
