import { type SharedMemory, shareMemory } from '../../../base/common/memory.ts';
import { earlierFunctionNames, hasFunction } from '../constants/function-names.ts';
import type { LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';
import { Engine } from '../engine/engine.ts';
import type { BuiltInFonts } from '../text/built-in-fonts.ts';
import type { Font } from '../text/font.ts';
import { allCalls } from './calls.ts';
import { type EventReceiver, Host } from './host.ts';
import './functions/index.ts';

type LvglFunction = (...values: number[]) => number;

/** An engine as its callers see it: the functions of LVGL with "_" in front, and memory to pass texts and lists. */
export interface LvglModule extends SharedMemory {
    [name: `_${string}`]: LvglFunction;
    /** Files that only this engine sees. */
    readonly FS: { writeFile(path: string, data: Uint8Array): void };
}

export interface ModuleSettings {
    fonts: BuiltInFonts;
    /** The time in milliseconds by which animations go. It never goes back, as that of a system does when somebody sets it. */
    now?: () => number;
    /** Hears of events of the objects for which `_lvglAddEventHandler` was called. */
    onEvent?: EventReceiver;
    /** Makes a font of a typeface file, for `_lvglCreateFreeTypeFont`. */
    openTypeface?: (file: Uint8Array, size: number, style: number) => Font;
    /** Functions of the flow engine that runs beside LVGL, with "_" in front. */
    functions?: { [name: `_${string}`]: LvglFunction };
}

export const createModule = (version: LvglVersion, settings: ModuleSettings): LvglModule =>
    createModuleOf(new Host(version, settings.fonts, settings.onEvent), settings);

/** A module whose maker also sees the objects behind the addresses. */
export function createModuleOf(host: Host, { now = () => performance.now(), openTypeface, functions: added }: Omit<ModuleSettings, 'fonts' | 'onEvent'>): LvglModule {
    const { memory, version, fonts } = host;
    const files = new Map<string, Uint8Array>();
    let time = Math.floor(now());
    let frame = 0;

    const functions: { [name: string]: (...values: number[]) => number | void } = {
        _malloc: size => memory.allocate(size!),
        _free: address => host.free(address!),
        _strcmp: (a, b) => memory.compare(a!, b!),
        _init: (_id, _filter, _assets, _size, width, height, isDark) => {
            host.engine = new Engine({ version, width: width!, height: height!, isDark: !!isDark, fonts });
            host.engine.onForget = object => host.forget(object);
        },
        _mainLoop: () => {
            const before = time;
            time = Math.floor(now());
            host.engine.advance(time - before);
        },
        _getSyncedBuffer: () => {
            const { engine } = host;
            if (!engine.refresh()) return 0;
            const { picture: pixels } = engine;
            frame ||= memory.allocate(pixels.length);
            if (frame) memory.bytes.set(pixels, frame);
            return frame;
        },
        ...(openTypeface && {
            _lvglCreateFreeTypeFont: (path, size, _renderMode, style) => {
                const name = memory.readText(path!);
                const file = files.get(name);
                if (!file) throw new Error(`There is no font file ${name}.`);
                return host.addressOf(openTypeface(file, size!, style!));
            }
        })
    };
    const add = (name: string, call: (typeof functions)[string]) => {
        if (hasFunction(version, name)) functions[`_${name}`] = call;
    };
    for (const [name, call] of allCalls) {
        add(name, (...values) => call(host, values));
    }
    for (const [earlier, name] of Object.entries(earlierFunctionNames)) {
        const call = allCalls.get(name)!;
        add(earlier, (...values) => call(host, values));
    }

    const module = {
        ...functions,
        ...added,
        ...shareMemory(memory),
        FS: { writeFile: (path: string, data: Uint8Array) => void files.set(path, data) }
    };
    return Object.setPrototypeOf(module, missingFunctions(version)) as LvglModule;
}

/** Whoever calls a function that the version doesn't have learns its name. */
const missingFunctions = (version: LvglVersion) =>
    new Proxy(
        {},
        {
            get: (_target, name) =>
                typeof name === 'string' && name.startsWith('_')
                    ? () => {
                          throw new Error(`LVGL ${version} has no function ${name.slice(1)}.`);
                      }
                    : undefined
        }
    );
