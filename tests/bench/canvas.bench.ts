/*
 * Measures the editor's canvas and a React Flow page that should show the same graph, one after
 * the other, and turns the results into rows with limits. The editor goes first, because the size
 * of its canvas is handed to the other page. Both go through the same opening, panning and
 * dragging helpers, at full size and zoomed out. Frames are judged against an empty page of the
 * editor, main thread time and opening against React Flow, and selecting against a fixed time.
 */
import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { join, resolve } from 'node:path';
import { pathToFileURL } from 'node:url';
import { tmpdir } from 'node:os';
import { build } from 'esbuild';
import { chromium, type ElementHandle, type Page } from 'playwright-core';
import { findBrowser } from '../../src/platform/node/desktop/find-browser.ts';
import { Application } from '../journeys/application.ts';
import { lines, makeCanvasProject } from './canvas-graph.ts';
import { END, measureBetweenMarks, START } from './longest-task.ts';
import { type Frames, measureDrag, measureFrames, measureZoom } from './pointer-frames.ts';
import { median } from './times.ts';

export const name = 'The canvas with 1,000 components and 1,500 lines, against React Flow with the same graph';

/** Of 300 frames. */
const late = (label: string, { late }: Frames, idle: Frames, limit: number) => ({
    ...{ label: `${label}: late frames beyond those of an empty page`, value: Math.max(0, late - idle.late), limit, unit: 'of 300' }
});

/**
 * The limit is a fraction of the other's time: 20 ms against 200 ms gives 0.1, which is within
 * 1/8.
 */
const share = (label: string, own: number, other: number, limit: number) => ({ label, value: own / other, limit, unit: 'x the time' });

/**
 * Both paths begin at an offset of 0, since -200 + 200 * cos(0) is 0, so the pointer does not jump
 * at the start. This one stays between -400 and 0 across and within 150 up and down.
 */
const sway = (seconds: number) => ({ x: -200 + 200 * Math.cos(2 * seconds), y: 150 * Math.sin(3 * seconds) });
const circle = (seconds: number) => ({ x: 150 * Math.sin(2 * seconds), y: 120 * Math.sin(3 * seconds) });

export async function run() {
    // These must not run at the same time: they would compete for the processor, and the second
    // needs the size from the first.
    const own = await measureEditor();
    const other = await measureReactFlow(own.size);
    const { idle } = own;
    return [
        late('Panning at 100 %', own.pan, idle, 2),
        late('Panning with everything in view', own.panAll, idle, 2),
        late('Dragging at 100 %', own.drag, idle, 2),
        late('Dragging with everything in view', own.dragAll, idle, 2),
        late('Zooming', own.zoom, idle, 5),
        share('Panning at 100 %, on the main thread', own.pan.mainThread, other.pan.mainThread, 1 / 8),
        share('Panning with everything in view, on the main thread', own.panAll.mainThread, other.panAll.mainThread, 1 / 8),
        share('Dragging at 100 %, on the main thread', own.drag.mainThread, other.drag.mainThread, 1 / 4),
        share('Dragging with everything in view, on the main thread', own.dragAll.mainThread, other.dragAll.mainThread, 1 / 4),
        share('Opening the page', own.opening, other.opening, 1 / 2),
        { label: 'Selecting everything', value: own.selecting, limit: 50, unit: 'ms' }
    ];
}

async function measureEditor() {
    const application = new Application();
    try {
        const file = join(application.userData, 'large.qel-project');
        writeFileSync(file, makeCanvasProject());
        const page = await application.start(file);
        const canvas = page.locator('.flow-editor');
        // The empty page is shown first, both for the idle frames and because `measureOpening`
        // expects to begin with the graph closed.
        await page.getByRole('treeitem', { name: 'Empty' }).click();
        await canvas.waitFor();
        const idle = await measureFrames(page);
        const opening = await measureOpening(page, {
            selector: '.connection-line',
            open: () => page.getByRole('treeitem', { name: 'Large' }).click(),
            close: () => page.getByRole('treeitem', { name: 'Empty' }).click()
        });
        // The page was drawn once before: to free that takes a frame or more, at a time that nobody can tell.
        await page.requestGC();
        await page.waitForTimeout(1000);
        const { x, y, width, height } = (await canvas.boundingBox())!;
        const middle = { x: x + width / 2, y: y + height / 2 };
        // The handle keeps pointing at this element, so the same component is used again after
        // zooming out.
        const title = await findNearest(page, '.action-node-title', middle);
        const pan = await measureDrag(page, title, middle, sway, 'middle');
        const drag = await measureDrag(page, title, await middleOf(title), circle);
        const zoom = await measureZoom(page, middle, seconds => seconds > 2.5);
        // From here on the canvas stays zoomed out, so what is measured at 100 % has to come
        // before.
        await showAll(page, middle);
        const panAll = await measureDrag(page, title, middle, sway, 'middle');
        // The title has moved on the screen since the last drag, so its middle is asked for again.
        const dragAll = await measureDrag(page, title, await middleOf(title), circle);
        await page.waitForTimeout(500);
        // Measured inside the page, so that the way from the test to the browser does not count.
        const selecting = await canvas.evaluate(async element => {
            element.focus();
            const start = performance.now();
            element.dispatchEvent(new KeyboardEvent('keydown', { key: 'a', ctrlKey: true, bubbles: true }));
            // A frame callback runs before the browser lays out and paints that frame. The timer
            // after it lets that work go into the time too.
            await new Promise(requestAnimationFrame);
            await new Promise(resolve => setTimeout(resolve));
            return performance.now() - start;
        });
        return { idle, opening, pan, drag, zoom, panAll, dragAll, selecting, size: { width, height } };
    } finally {
        // Runs after a failure as well, so that no application is left behind.
        await application.dispose();
    }
}

/**
 * How one of the two pages shows and hides the graph, so that `measureOpening` can treat both
 * alike.
 */
interface Opening {
    /** Of the lines, which come last. */
    selector: string;
    open(): Promise<unknown>;
    close(): Promise<unknown>;
}

/** What the page works until all components and lines stand there, in milliseconds. It is open in the end. */
async function measureOpening(page: Page, { selector, open, close }: Opening): Promise<number> {
    const times = [];
    // Takes the median of five rounds, so one slow round does not decide. The first round does not
    // close anything, so the caller must hand the page over with the graph closed.
    for (let round = 0; round < 5; round++) {
        if (round > 0) await close();
        // Collecting the garbage and waiting keep the cleanup of the round before out of the
        // measured time.
        await page.requestGC();
        await page.waitForTimeout(500);
        const time = await measureBetweenMarks(page, async () => {
            // Not awaited yet, since it ends when the lines are there, and those come with `open`.
            // Awaiting it here would wait forever. Started first, it can set its start mark before
            // the click.
            const isOpen = page.evaluate(markOpening, { selector, count: lines.length, marks: [START, END] });
            await open();
            await isOpen;
        });
        times.push(time);
    }
    return median(times);
}

/** Runs in the page. */
async function markOpening({ selector, count, marks: [start, end] }: { selector: string; count: number; marks: string[] }) {
    // Playwright sends this function to the page as text, so it cannot use constants of this
    // module. The names of the marks come as arguments for that reason.
    performance.mark(start!);
    // Looks once a frame until there are at least `count` matching elements.
    while (document.querySelectorAll(selector).length < count) await new Promise(requestAnimationFrame);
    // One more frame, so that the end mark comes after the frame in which the last lines were
    // found.
    await new Promise(requestAnimationFrame);
    performance.mark(end!);
}

/** Out until the page of 10,000 units fits. */
async function showAll(page: Page, { x, y }: { x: number; y: number }) {
    // The wheel turns where the pointer is, so it has to be over the canvas first.
    await page.mouse.move(x, y);
    await page.keyboard.down('Control');
    // Reads the scale before each step and stops at 0.08 or below, where 10,000 units take at most
    // 800 pixels. The 40 steps are a bound in case the scale does not get there.
    for (let step = 0; step < 40 && (await scaleOf(page)) > 0.08; step++) await page.mouse.wheel(0, 100);
    await page.keyboard.up('Control');
    await page.waitForTimeout(1000);
}

/**
 * The box on the screen includes transforms and `offsetWidth` does not, so their ratio is the
 * zoom: 800 pixels for a width of 10,000 give 0.08.
 */
const scaleOf = (page: Page) =>
    page.locator('.qel-canvas').evaluate(element => element.getBoundingClientRect().width / (element as HTMLElement).offsetWidth);

/**
 * Compares the middles of all matching elements with the given point. At least one element must
 * match, as the first of the sorted list is taken without a check.
 */
function findNearest(page: Page, selector: string, { x, y }: { x: number; y: number }): Promise<ElementHandle<Element>> {
    return page.evaluateHandle(
        ([selector, x, y]) => {
            const found = [...document.querySelectorAll(selector)].map(element => {
                const box = element.getBoundingClientRect();
                return { element, distance: Math.hypot(box.x + box.width / 2 - x, box.y + box.height / 2 - y) };
            });
            return found.sort((a, b) => a.distance - b.distance)[0]!.element;
        },
        [selector, x, y] as const
    );
}

/**
 * In coordinates of the viewport, as the mouse takes them. The element must be visible, because
 * Playwright gives no box otherwise.
 */
async function middleOf(element: ElementHandle<Element>) {
    const { x, y, width, height } = (await element.boundingBox())!;
    return { x: x + width / 2, y: y + height / 2 };
}

async function measureReactFlow(size: { width: number; height: number }) {
    const folder = mkdtempSync(join(tmpdir(), 'react-flow-'));
    // Bundles the page as for production: the `define` lets the bundler drop the development
    // checks of React, which would make the comparison unfair.
    await build({
        entryPoints: { page: resolve('tests/bench/react-flow-page.tsx') },
        outdir: folder,
        bundle: true,
        minify: true,
        jsx: 'automatic',
        define: { 'process.env.NODE_ENV': '"production"' }
    });
    const style = `*{box-sizing:border-box}body{margin:0;font:12px sans-serif}.component{min-width:150px;border:1px solid #8aa;border-radius:4px;background:#fff}
        .title{height:24px;padding:4px 8px;background:#dfe9f3}.row{display:flex;justify-content:space-between;height:18px;padding:0 8px}`;
    writeFileSync(join(folder, 'index.html'), `<!doctype html><link rel=stylesheet href=page.css><style>${style}</style><body><script src=page.js></script>`);
    // A visible window, with `viewport: null` below so that the page takes the window's size
    // instead of a fixed one.
    const browser = await chromium.launch({ headless: false, executablePath: findBrowser()!.path, args: ['--window-size=1300,950', '--window-position=0,0'] });
    try {
        const page = await browser.newPage({ viewport: null });
        await page.goto(pathToFileURL(join(folder, 'index.html')).href);
        // Gets the size of the editor's canvas, so that both draw on the same area.
        const open = () => page.evaluate(`openGraph(${size.width}, ${size.height})`);
        const close = () => page.evaluate('closeGraph()');
        // Ours has been drawn before as well.
        await open();
        await close();
        const opening = await measureOpening(page, { selector: '.react-flow__edge', open, close });
        const middle = { x: size.width / 2, y: size.height / 2 };
        // The pause keeps the work of the new view out of the next measurement.
        const show = async (x: number, y: number, zoom: number) => {
            await page.evaluate(`flow.setViewport({ x: ${x}, y: ${y}, zoom: ${zoom} })`);
            await page.waitForTimeout(1000);
        };
        // Finds a place to pan from where the pane itself is on top, since a drag that begins on a
        // component would move that instead. It tries scattered points up to 100 pixels around the
        // middle: first -100, -100, then -63, -47. After 5,000 steps it takes the last one.
        const gap = () =>
            page.evaluate(({ x, y }) => {
                for (let step = 0; ; step++) {
                    const place = { x: x + ((step * 37) % 200) - 100, y: y + ((step * 53) % 200) - 100 };
                    if (document.elementFromPoint(place.x, place.y)?.classList.contains('react-flow__pane') || step > 5000) return place;
                }
            }, middle);
        await show(-200, -200, 1);
        const title = await findNearest(page, '.title', middle);
        const pan = await measureDrag(page, title, await gap(), sway);
        const drag = await measureDrag(page, title, await middleOf(title), circle);
        // About the scale at which `showAll` stops in the editor, so that both have the whole
        // graph in view.
        await show(0, 0, 0.08);
        const panAll = await measureDrag(page, title, await gap(), sway);
        const dragAll = await measureDrag(page, title, await middleOf(title), circle);
        return { opening, pan, drag, panAll, dragAll };
    } finally {
        await browser.close();
        rmSync(folder, { recursive: true });
    }
}
