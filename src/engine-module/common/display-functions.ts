import type { Memory } from '../../base/common/memory.ts';
import type { DeviceDisplay } from '../../engine/common/display/device-display.ts';
import type { PointerSample } from '../../engine/common/display/display-input.ts';
import type { openDisplay } from '../../engine/common/display/open-display.ts';
import { LogType } from '../../engine/common/run/engine-observer.ts';
import type { HostedEngine } from './hosted-engine.ts';

/** The functions by which a host shows the display of a device, and lets its user work with it. */
export function makeDisplayFunctions(memory: Memory, getRun: () => HostedEngine, getImage: () => Uint8Array<ArrayBuffer>, open: typeof openDisplay) {
    let run: HostedEngine | undefined;
    let display: DeviceDisplay | undefined;
    let address = 0;
    let pointerEvents: PointerSample[] = [];
    let keysPressed: number[] = [];
    let wheel: { deltaY: number; pressed: boolean } | undefined;

    /** Each run has a display of its own, which draws into the memory of the module. */
    const getDisplay = (): DeviceDisplay => {
        const current = getRun();
        if (display && run === current) return display;
        run = current;
        const { engine, module } = current;
        const { assetsMap: map } = module;
        const size = map.displayWidth * map.displayHeight * 4;
        memory.free(address);
        address = memory.allocate(size);
        if (!address) throw new Error('There is no memory left for the display');
        memory.bytes.fill(0, address, address + size);
        const picture = new Uint8ClampedArray(memory.bytes.buffer as ArrayBuffer, address, size);
        return (display = open(engine, { image: getImage(), map }, (...error) => engine.log(LogType.ERROR, ...error), picture));
    };

    return {
        /** The address of the picture, or 0 when it has not changed since the last call. */
        _getSyncedBuffer: (): number => {
            const picture = getDisplay().showFrame({ pointerEvents, keysPressed, ...(wheel && { wheel }) });
            [pointerEvents, keysPressed, wheel] = [[], [], undefined];
            return picture ? address : 0;
        },
        _onPointerEvent: (x: number, y: number, pressed: number): void => void pointerEvents.push({ x, y, pressed: pressed !== 0 }),
        _onMouseWheelEvent: (delta: number, pressed: number): void => void (wheel = { deltaY: (wheel?.deltaY ?? 0) + delta, pressed: pressed !== 0 }),
        _onKeyPressed: (key: number): void => void keysPressed.push(key)
    };
}
