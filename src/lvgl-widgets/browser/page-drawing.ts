import { autorun, type IAutorunOptions, untracked } from 'mobx';
import type { LVGLPageEditorRuntime } from '../common/pages/page-editor-runtime.ts';

/** When nothing has moved for so many frames, nothing will before the next change of the project. */
const QUIET_FRAMES = 20;

/** Many changes in one moment are one. */
export const inNextFrame: IAutorunOptions = { scheduler: run => void requestAnimationFrame(run) };

/** The picture of a page as LVGL draws it. It follows the project, until it is closed or something fails. */
export class PageDrawing {
    private frame = 0;
    private quietFrames = 0;
    private preparation = () => {};
    private isClosed = false;
    private readonly stops: (() => void)[] = [];

    constructor(
        readonly runtime: LVGLPageEditorRuntime,
        private readonly context: CanvasRenderingContext2D,
        private readonly onDrawn: () => void,
        private readonly onFailed: (error: unknown) => void
    ) {}

    /** Does it now, and whenever something changes that it has read. */
    follow(run: () => void, options?: IAutorunOptions): void {
        const stop = autorun(({ dispose }) => (this.isClosed ? dispose() : this.attempt(run)), options);
        this.stops.push(stop);
        if (this.isClosed) stop();
    }

    wake(): void {
        this.quietFrames = 0;
        this.frame ||= requestAnimationFrame(this.draw);
    }

    /** Does it before the next picture: what has just been made of a large page has taken its time. */
    beforePicture(work: () => void): void {
        this.preparation = work;
        this.wake();
    }

    close(): void {
        this.isClosed = true;
        for (const stop of this.stops) stop();
        cancelAnimationFrame(this.frame);
    }

    private readonly draw = () => this.attempt(() => {
        const { wasm, isComplete } = this.runtime;
        // The picture stays until there is another one.
        if (!isComplete) return void (this.frame = 0);
        const { width, height } = this.context.canvas;
        const prepare = this.preparation;
        this.preparation = () => {};
        untracked(prepare);
        this.frame = 0;
        wasm._mainLoop!();
        const address = wasm._getSyncedBuffer!();
        if (address) {
            const pixels = new Uint8ClampedArray(wasm.HEAPU8.subarray(address, address + width * height * 4));
            this.context.putImageData(new ImageData(pixels, width, height), 0, 0);
            this.onDrawn();
        }
        this.quietFrames = address ? 0 : this.quietFrames + 1;
        if (this.quietFrames < QUIET_FRAMES) this.frame = requestAnimationFrame(this.draw);
    });

    /** The engine may be left in the middle of something, so it isn't used again. */
    private attempt(run: () => void): void {
        try {
            run();
        } catch (error) {
            this.close();
            untracked(() => this.onFailed(error));
        }
    }
}
