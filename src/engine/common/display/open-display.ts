import type { BuiltProject } from '../host/create-engine.ts';
import { readDeviceImage } from '../image/device-image.ts';
import type { Engine } from '../run/engine.ts';
import { DeviceDisplay } from './device-display.ts';
import type { ReportError } from './widget-values.ts';

/** The display of a project that an engine runs. Whoever has a place for the picture gives its memory. */
export function openDisplay(engine: Engine, { image, map }: BuiltProject, reportError: ReportError, picture?: Uint8ClampedArray<ArrayBuffer>): DeviceDisplay {
    const { displayWidth: width, displayHeight: height, flows } = map;
    const findPage = (name: string) => flows.findIndex(flow => flow?.readablePath === name);
    return new DeviceDisplay(engine, readDeviceImage(image), { width, height, reportError, findPage, picture });
}
