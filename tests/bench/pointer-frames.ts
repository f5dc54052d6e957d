import type { CDPSession, Page } from 'playwright-core';

/** What frames took while the pointer or the wheel was at work. */
export interface Frames {
    /** Ticks of a 60 Hz screen that passed without a new picture. */
    late: number;
    /** The page's main thread, in milliseconds for each picture that it has made. On a busy computer a slow page makes fewer of them. */
    mainThread: number;
    longest: number;
}

interface Point {
    x: number;
    y: number;
}

const FRAMES = 300;

/** Lets real input act for 300 frames: at most three events are on their way, as from a real device. */
export async function measureFrames(page: Page, act?: (session: CDPSession, seconds: number) => Promise<unknown>): Promise<Frames> {
    const session = await page.context().newCDPSession(page);
    await session.send('Performance.enable');
    const read = async () => {
        const { metrics } = await session.send('Performance.getMetrics');
        const [time, pictures] = ['TaskDuration', 'RecalcStyleCount'].map(wanted => metrics.find(({ name }) => name === wanted)!.value);
        return { time: time! * 1000, pictures: pictures! };
    };
    const before = await read();
    const start = performance.now();
    let isOver = false;
    let underWay = 0;
    const recording = page.evaluate(recordFrames, FRAMES).finally(() => (isOver = true));
    while (!isOver) {
        if (act && underWay < 3) {
            underWay++;
            const end = () => void underWay--;
            // The last ones may come back after the end of the measurement.
            act(session, (performance.now() - start) / 1000).then(end, end);
        }
        await new Promise(resolve => setTimeout(resolve, 7));
    }
    const times = await recording;
    const after = await read();
    const mainThread = (after.time - before.time) / Math.min(Math.max(after.pictures - before.pictures, 1), FRAMES);
    await session.detach();
    return { mainThread, longest: Math.max(...times), late: times.reduce((sum, time) => sum + Math.max(0, Math.round((time * 60) / 1000) - 1), 0) };
}

function recordFrames(count: number): Promise<number[]> {
    return new Promise(resolve => {
        const times: number[] = [];
        let last = 0;
        const next = (now: number) => {
            if (last) times.push(now - last);
            last = now;
            if (times.length < count) requestAnimationFrame(next);
            else resolve(times);
        };
        requestAnimationFrame(next);
    });
}

/** Drags along a path, which says where the pointer is after so many seconds, from where it was pressed. */
export async function measureDrag(page: Page, from: Point, path: (seconds: number) => Point, button: 'left' | 'middle' = 'left'): Promise<Frames> {
    await page.mouse.move(from.x, from.y);
    await page.mouse.down({ button });
    await page.mouse.move(from.x + 12, from.y + 12);
    const frames = await measureFrames(page, (session, seconds) => {
        const { x, y } = path(seconds);
        const buttons = button === 'left' ? 1 : 4;
        return session.send('Input.dispatchMouseEvent', { type: 'mouseMoved', x: Math.round(from.x + x), y: Math.round(from.y + y), button, buttons });
    });
    await page.mouse.move(from.x, from.y);
    await page.mouse.up({ button });
    return frames;
}

/** Turns the wheel with Ctrl held: in for a while, then out. */
export const measureZoom = (page: Page, { x, y }: Point, isIn: (seconds: number) => boolean): Promise<Frames> =>
    measureFrames(page, (session, seconds) =>
        session.send('Input.dispatchMouseEvent', { type: 'mouseWheel', x, y, deltaX: 0, deltaY: isIn(seconds) ? -40 : 40, modifiers: 2 })
    );
