import { earlierFunctionNames } from '../constants/function-names.ts';
import type { LvglVersion } from '../constants/versions.ts';
import { Engine } from '../engine/engine.ts';
import type { BuiltInFonts } from '../text/built-in-fonts.ts';
import { allCalls } from './calls.ts';
import { type EventReceiver, Host } from './host.ts';
import './functions/index.ts';

type LvglFunction = (...values: number[]) => number;

/** An engine as its callers see it: the functions of LVGL with "_" in front, and memory to pass texts and lists. */
export interface LvglModule {
    [name: `_${string}`]: LvglFunction;
    readonly HEAP8: Int8Array;
    readonly HEAP16: Int16Array;
    readonly HEAP32: Int32Array;
    readonly HEAPU8: Uint8Array;
    readonly HEAPU32: Uint32Array;
    readonly HEAPF32: Float32Array;
    stringToNewUTF8(text: string): number;
}

export interface ModuleSettings {
    fonts: BuiltInFonts;
    /** The time in milliseconds by which animations go. */
    now?: () => number;
    onEvent?: EventReceiver;
}

export function createModule(version: LvglVersion, { fonts, now = Date.now, onEvent }: ModuleSettings): LvglModule {
    const host = new Host(version, fonts, onEvent);
    const { memory } = host;
    let time = now();
    let frame = 0;

    const functions: { [name: string]: (...values: number[]) => number | void } = {
        _malloc: size => memory.allocate(size!),
        _free: address => host.free(address!),
        _strcmp: (a, b) => memory.compare(a!, b!),
        _strncmp: (a, b, count) => memory.compare(a!, b!, count),
        _init: (_id, _filter, _assets, _size, width, height, isDark) => {
            host.engine = new Engine({ version, width: width!, height: height!, isDark: !!isDark, fonts });
            host.engine.onForget = object => host.forget(object);
        },
        _mainLoop: () => {
            const before = time;
            time = now();
            host.engine.advance(time - before);
        },
        _getSyncedBuffer: () => {
            const { engine } = host;
            if (!engine.refresh()) return 0;
            const { pixels } = engine.frame;
            frame ||= memory.allocate(pixels.length);
            if (frame) memory.bytes.set(pixels, frame);
            return frame;
        }
    };
    for (const [name, call] of allCalls) functions[`_${name}`] = (...values) => call(host, values);
    for (const [earlier, name] of Object.entries(earlierFunctionNames)) {
        const known = functions[`_${name}`];
        if (known) functions[`_${earlier}`] ??= known;
    }
    const module = {
        ...functions,
        HEAP8: memory.signedBytes,
        HEAP16: memory.shorts,
        HEAP32: memory.words,
        HEAPU8: memory.bytes,
        HEAPU32: memory.unsignedWords,
        HEAPF32: memory.floats,
        stringToNewUTF8: (text: string) => memory.writeText(text)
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
