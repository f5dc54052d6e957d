/*
 * Drives a `RunningDisplay` with a fake engine that records every input it is handed, and checks
 * what each frame passes on after pointer, wheel and key events, while the run goes on and while
 * it is held. The later tests cover the pictures that come back to the canvases and the codes that
 * keys get.
 */
import { expect, test, vi } from 'vitest';
import { getDisplayKey } from './display-keys.ts';
import type { DisplayInput } from '../../../engine/common/display/display-input.ts';
import type { EngineDisplay } from './engine-display.ts';
import { RunningDisplay } from './running-display.ts';

/**
 * Two pixels by one, so a picture has 2 * 1 * 4 = 8 bytes. Without a picture the frame ends before
 * anything is drawn.
 */
function open(picture?: Uint8Array, repeatsKeys = false) {
    const inputs: DisplayInput[] = [];
    const engine = { showFrame: (input: DisplayInput) => (inputs.push(input), picture), repeatsKeys } as unknown as EngineDisplay;
    const wake = vi.fn();
    return { display: new RunningDisplay(engine, 2, 1, wake), inputs, wake };
}

test('the engine gets what the user has done since the last frame, once', () => {
    const { display, inputs, wake } = open();
    display.point({ x: 1, y: 0, pressed: true });
    display.turnWheel(100);
    display.turnWheel(50);
    display.pressWheel(true);
    display.pressKey(10);
    display.showFrame(false);
    display.showFrame(false);
    const pointerEvents = [{ x: 1, y: 0, pressed: true }];
    expect(inputs).toEqual([
        { pointerEvents, wheel: { deltaY: 150, pressed: true }, keysPressed: [10] },
        { pointerEvents: [], keysPressed: [] }
    ]);
    expect(wake).toHaveBeenCalled();
});

test('a wheel that is pressed and let go between two frames was pressed in one of them', () => {
    const { display, inputs } = open();
    display.pressWheel(true);
    display.pressWheel(false);
    // The first frame reports the press although the wheel is up again, and leaves the release for
    // the second; the third has no wheel at all.
    for (let i = 0; i < 3; i++) display.showFrame(false);
    expect(inputs.map(({ wheel }) => wheel?.pressed)).toEqual([true, false, undefined]);
});

// An engine that repeats keys itself gets no repeated press, so its second list is empty, yet
// `isKeyHeld` stays true for both.
test.each([[false, [[10], [10], []]], [true, [[10], [], []]]])('a key that is held comes again where the display (%s) does not repeat it itself', (repeatsKeys, keysPressed) => {
    const { display, inputs } = open(undefined, repeatsKeys);
    display.holdKey(10);
    display.showFrame(false);
    display.holdKey(10, true);
    display.showFrame(false);
    display.releaseKey();
    display.showFrame(false);
    expect(inputs.map(input => input.keysPressed)).toEqual(keysPressed);
    expect(inputs.map(input => input.isKeyHeld)).toEqual([true, true, undefined]);
});

test('what is done while the run is held is lost, but one can let go', () => {
    const { display, inputs } = open();
    const up = { x: 0, y: 0, pressed: false };
    display.pressKey(10);
    display.point({ ...up, pressed: true });
    display.showFrame(true);
    display.point(up);
    // Still held, but the last sample is a release and so gets through. The key and the press went
    // with the first held frame.
    display.showFrame(true);
    display.showFrame(false);
    expect(inputs).toEqual([
        { pointerEvents: [], keysPressed: [] },
        { pointerEvents: [up], keysPressed: [] },
        { pointerEvents: [], keysPressed: [] }
    ]);
});

test('however long a run is busy, a moving pointer fills no memory, and each press counts', () => {
    const { display, inputs } = open();
    // Up to x = 99 every sample is kept. From then on a sample replaces the last one unless
    // `pressed` changes, which it does at 101, 5000 and 5101, so 103 remain.
    for (let x = 0; x < 10_000; x++) display.point({ x, y: 0, pressed: x % 5_000 > 100 });
    display.showFrame(false);
    const { pointerEvents } = inputs[0]!;
    expect([pointerEvents.length < 200, pointerEvents.at(-1)!.x]).toEqual([true, 9_999]);
    expect(pointerEvents.filter(({ pressed }, index) => pressed && !pointerEvents[index - 1]?.pressed).length).toBe(2);
});

test('canvases hear of each new picture until they go', () => {
    // A plain `Uint8Array` is copied into the display's own buffer, so `lastScreen` has the bytes
    // without being the same array.
    const { display } = open(new Uint8Array([1, 2, 3, 255, 4, 5, 6, 255]));
    const draw = vi.fn();
    const stop = display.follow(draw);
    display.showFrame(false);
    stop();
    display.showFrame(false);
    expect([draw.mock.calls.length, [...display.lastScreen!]]).toEqual([1, [1, 2, 3, 255, 4, 5, 6, 255]]);
});

test.each([
    ['ArrowRight', false, 19],
    ['Tab', false, 9],
    ['Tab', true, 11],
    ['Enter', false, 10],
    ['a', false, 97],
    ['A', true, 65],
    ['F5', false, undefined],
    ['Shift', true, undefined]
])('the key %s with shift: %s is %s', (key, shiftKey, code) => {
    expect(getDisplayKey({ key, shiftKey })).toBe(code);
});
