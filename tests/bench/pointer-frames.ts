import type { CDPSession, ElementHandle, Page } from 'playwright-core';

/** What frames took while the pointer or the wheel was at work. */
export interface Frames {
    /** Ticks of a 60 Hz screen that passed without a new picture. */
    late: number;
    /**
     * The processor time of the page's main thread, in milliseconds for each picture on which what moves was at another place: a slow page
     * needs more than one frame for that. What it waits doesn't count, for the thread that puts pictures together or for a processor that is
     * free: on a busy computer that takes as long as the work, and on another one nothing.
     */
    mainThread: number;
    longest: number;
}

interface Point {
    x: number;
    y: number;
}

const FRAMES = 300;

/** Lets real input act for 300 frames: at most three events are on their way, as from a real device. */
export async function measureFrames(page: Page, act?: (session: CDPSession, seconds: number) => Promise<unknown>, moving?: ElementHandle<Element>): Promise<Frames> {
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable', { timeDomain: 'threadTicks' });
    const read = async () => {
        const { metrics } = await session.send('Performance.getMetrics');
        return metrics.find(({ name }) => name === 'TaskDuration')!.value * 1000;
    };
    const before = await read();
    const start = performance.now();
    let isOver = false;
    let underWay = 0;
    const recording = page.evaluate(recordFrames, { count: FRAMES, moving }).finally(() => (isOver = true));
    while (!isOver) {
        if (act && underWay < 3) {
            underWay++;
            const end = () => void underWay--;
            // The last ones may come back after the end of the measurement.
            act(session, (performance.now() - start) / 1000).then(end, end);
        }
        await new Promise(resolve => setTimeout(resolve, 7));
    }
    const { times, moves } = await recording;
    const mainThread = ((await read()) - before) / Math.max(moves, 1);
    await session.detach();
    return { mainThread, longest: Math.max(...times), late: times.reduce((sum, time) => sum + Math.max(0, Math.round((time * 60) / 1000) - 1), 0) };
}

function recordFrames({ count, moving }: { count: number; moving: Element | undefined }): Promise<{ times: number[]; moves: number }> {
    return new Promise(resolve => {
        const times: number[] = [];
        let [last, moves, place] = [0, 0, ''];
        const next = (now: number) => {
            if (last) times.push(now - last);
            last = now;
            const { x, y } = moving?.getBoundingClientRect() ?? { x: 0, y: 0 };
            if (place !== `${x} ${y}`) moves++;
            place = `${x} ${y}`;
            if (times.length < count) requestAnimationFrame(next);
            else resolve({ times, moves });
        };
        requestAnimationFrame(next);
    });
}

/** Drags along a path, which says where the pointer is after so many seconds, from where it was pressed. `moving` goes with it. */
export async function measureDrag(page: Page, moving: ElementHandle<Element>, from: Point, path: (seconds: number) => Point, button: 'left' | 'middle' = 'left'): Promise<Frames> {
    await page.mouse.move(from.x, from.y);
    await page.mouse.down({ button });
    await page.mouse.move(from.x + 12, from.y + 12);
    const buttons = button === 'left' ? 1 : 4;
    const moveTo = (session: CDPSession, { x, y }: Point) =>
        session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x: Math.round(from.x + x), y: Math.round(from.y + y), button, buttons });
    const frames = await measureFrames(page, (session, seconds) => moveTo(session, path(seconds)), moving);
    await page.mouse.move(from.x, from.y);
    await page.mouse.up({ button });
    return frames;
}

/** Turns the wheel with Ctrl held: in for a while, then out. */
export const measureZoom = (page: Page, { x, y }: Point, isIn: (seconds: number) => boolean): Promise<Frames> =>
    measureFrames(page, (session, seconds) =>
        session.send('Input.dispatchMouseEvent', { type: 'mouseWheel', x, y, deltaX: 0, deltaY: isIn(seconds) ? -40 : 40, modifiers: 2 })
    );
