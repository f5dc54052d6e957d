/*
 * Runs a project on a simulated device display and plays its user. Each frame moves the manual
 * clock on, runs the flows and then has the display draw with the input of that frame. Clicks,
 * drags and typing are all made of such frames, so time passes only as frames are run or the test
 * moves the clock. Tests look at the pixels, or at the errors collected on the way.
 */
import '../../../widgets/common/register-widgets.ts';
import { Surface } from '../../../pages/common/device-drawing/surface.ts';
import type { PixelColor } from '../../../pages/common/device-drawing/pixel-color.ts';
import { DeviceDisplay } from '../display/device-display.ts';
import type { DisplayInput, PointerSample } from '../display/display-input.ts';
import { readDeviceImage } from '../image/device-image.ts';
import { TestRun } from './run-flow.ts';

/**
 * Milliseconds that the clock moves on for each frame.
 */
const FRAME = 16;

/** The running display of a project for a device, with a user who takes no time unless the test says so. */
export class TestDisplay extends TestRun {
    readonly display: DeviceDisplay;
    readonly errors: string[] = [];
    private readonly size: { width: number; height: number };

    /**
     * The engine and the built image come from the base class. The first page is shown and drawn
     * once here, so a test starts with a picture.
     */
    constructor(...project: ConstructorParameters<typeof TestRun>) {
        super(...project);
        const { image, map, store } = this.built;
        this.size = { width: map.displayWidth, height: map.displayHeight };
        this.display = new DeviceDisplay(this.engine, readDeviceImage(image), {
            ...this.size,
            reportError: (_state, _component, message) => this.errors.push(message),
            findPage: name => store.project!.pages.findIndex(page => page.name === name)
        });
        this.display.showPage(0);
        this.frame();
    }

    /** Lets the flows run, then draws. Answers the picture if it has changed. */
    frame(input: Partial<DisplayInput> = {}): Uint8ClampedArray<ArrayBuffer> | undefined {
        // The flows run before the display gets the input, so they can't react to it in this same
        // run.
        this.clock.advance(FRAME);
        this.go();
        return this.display.showFrame({ pointerEvents: [], keysPressed: [], ...input });
    }

    frames(count: number): void {
        for (let left = count; left > 0; left--) this.frame();
    }

    /**
     * The samples all go into one frame; the second gives the flows a run after them.
     */
    point(...pointerEvents: PointerSample[]): void {
        this.frame({ pointerEvents });
        this.frame();
    }

    click(x: number, y: number): void {
        this.point({ x, y, pressed: true }, { x, y, pressed: false });
    }

    /** Draws something from one place to another, and holds still before it lets go. */
    drag(from: [x: number, y: number], to: [x: number, y: number]): void {
        // Eleven pressed samples, both ends included: from x 0 to 50 they are 0, 5, 10 and so on
        // up to 50. Each takes a frame of its own.
        const steps = 10;
        for (let step = 0; step <= steps; step++)
            this.frame({ pointerEvents: [{ x: from[0] + ((to[0] - from[0]) * step) / steps, y: from[1] + ((to[1] - from[1]) * step) / steps, pressed: true }] });
        this.frames(10);
        this.point({ x: to[0], y: to[1], pressed: false });
    }

    /**
     * Numbers are passed on as they are, texts as the codes of their characters: type('ab', 13)
     * presses 97, 98 and 13 in one frame.
     */
    type(...keysPressed: (number | string)[]): void {
        this.frame({ keysPressed: keysPressed.flatMap(key => (typeof key === 'number' ? key : Array.from(key, character => character.charCodeAt(0)))) });
        this.frame();
    }

    /**
     * A copy, so a test can keep it and compare it with a later picture.
     */
    get picture(): Uint32Array {
        return this.surface.pixels.slice();
    }

    getPixel(x: number, y: number): PixelColor {
        return this.surface.getPixel(x, y);
    }

    private get surface(): Surface {
        return new Surface(this.size.width, this.size.height, this.display.picture);
    }
}
