import type { DisplayInput, PointerSample } from '../../../engine/common/display/display-input.ts';
import type { EngineDisplay } from './engine-display.ts';

const MOST_SAMPLES = 100;
/** Widgets move and change by themselves, so there is always a next frame: it is due after so many milliseconds. */
export const DISPLAY_FRAME = 16;

/** The display of a running project between the engine that draws it and the canvases that show it. */
export class RunningDisplay {
    /** Nothing before the engine has drawn something. */
    lastScreen: Uint8ClampedArray<ArrayBuffer> | undefined;
    private pointerEvents: PointerSample[] = [];
    private keysPressed: number[] = [];
    private isKeyHeld = false;
    private wheelUpdated = false;
    private wheelDeltaY = 0;
    private wheelPressed = false;
    /** The wheel was pressed since the last frame, for however short a time. */
    private hasWheelPress = false;
    private readonly canvases = new Set<() => void>();

    constructor(
        readonly engine: EngineDisplay,
        readonly width: number,
        readonly height: number,
        /** Lets the engine look at once at what the user has done. */
        private readonly wake: () => void
    ) {}

    /** `draw` is called whenever there is another picture, until the answer is called. */
    follow(draw: () => void): () => void {
        this.canvases.add(draw);
        return () => this.canvases.delete(draw);
    }

    showFrame(isPaused: boolean): void {
        const picture = this.engine.showFrame(this.takeInput(isPaused));
        if (!picture) return;
        if (picture instanceof Uint8ClampedArray) this.lastScreen = picture;
        else (this.lastScreen ??= new Uint8ClampedArray(this.width * this.height * 4)).set(picture);
        for (const draw of this.canvases) draw();
    }

    point(sample: PointerSample): void {
        const last = this.pointerEvents.at(-1);
        // Of a pointer that only moves, the last place counts.
        if (last && last.pressed === sample.pressed && this.pointerEvents.length >= MOST_SAMPLES) this.pointerEvents.pop();
        this.pointerEvents.push(sample);
        this.wake();
    }

    turnWheel(deltaY: number): void {
        this.wheelUpdated = true;
        this.wheelDeltaY += deltaY;
        this.wake();
    }

    pressWheel(pressed: boolean): void {
        this.wheelUpdated = true;
        this.wheelPressed = pressed;
        this.hasWheelPress ||= pressed;
        this.wake();
    }

    /** Pressed, and let go at once. */
    pressKey(code: number): void {
        this.holdKey(code);
        this.releaseKey();
    }

    /** A key goes down; keyboards repeat those that stay there. */
    holdKey(code: number, isRepeated = false): void {
        if (isRepeated && this.engine.repeatsKeys) return;
        this.keysPressed.push(code);
        this.isKeyHeld = true;
        this.wake();
    }

    releaseKey(): void {
        this.isKeyHeld = false;
        this.wake();
    }

    /** What has gathered since the last call. While the run is held one can only let go. */
    private takeInput(isPaused: boolean): DisplayInput {
        const { pointerEvents, keysPressed, isKeyHeld, wheelUpdated, wheelDeltaY, wheelPressed, hasWheelPress } = this;
        this.pointerEvents = [];
        this.keysPressed = [];
        this.wheelDeltaY = 0;
        this.hasWheelPress = false;
        // A press that is over already has its end in the next frame.
        this.wheelUpdated = hasWheelPress && !wheelPressed;
        const held = isKeyHeld && { isKeyHeld };
        if (isPaused) {
            const lifted = pointerEvents.slice(-1).filter(({ pressed }) => !pressed);
            return { pointerEvents: lifted, keysPressed: [], ...held, ...(wheelUpdated && !wheelPressed && { wheel: { deltaY: 0, pressed: false } }) };
        }
        return { pointerEvents, keysPressed, ...held, ...(wheelUpdated && { wheel: { deltaY: wheelDeltaY, pressed: hasWheelPress || wheelPressed } }) };
    }
}
