import { LvObject } from '../objects/object.ts';
import type { ImageSource } from '../draw/image.ts';
import type { Point } from '../draw/line.ts';
import type { Font } from '../text/font.ts';
import type { Host } from './host.ts';

/** Turns a number that a caller passes into what it stands for. */
export type Reader<Value> = (value: number, host: Host, functionName: string) => Value;
type ValuesOf<Readers extends Reader<unknown>[]> = { [Index in keyof Readers]: Readers[Index] extends Reader<infer Value> ? Value : never };
type Call = (host: Host, values: number[]) => number;

/** Every function that callers reach by name, under its name in the newest version. */
export const allCalls = new Map<string, Call>();

/** Declares a function: its name, what its arguments are, and what it does. The host follows the arguments. */
export function define<Readers extends Reader<unknown>[]>(
    name: string,
    readers: [...Readers],
    run: (...values: [...ValuesOf<Readers>, Host]) => unknown
): void {
    allCalls.set(name, (host, values) => {
        const read = readers.map((reader, index) => reader(values[index] ?? 0, host, name)) as ValuesOf<Readers>;
        return toNumber(host, name, values[0] ?? 0, run(...read, host));
    });
}

/** Declares a function with more arguments than one wants to name. */
export function defineWithList(name: string, run: (values: number[], host: Host) => unknown): void {
    allCalls.set(name, (host, values) => toNumber(host, name, 0, run(values, host)));
}

function toNumber(host: Host, name: string, owner: number, result: unknown): number {
    if (typeof result === 'number') return result;
    if (typeof result === 'boolean') return result ? 1 : 0;
    if (typeof result === 'string') return host.lendText(owner, name, result);
    if (!result) return 0;
    if (!(result instanceof LvObject)) return host.addressOfPart(owner, result);
    if (host.engine.newcomers.length > 0) host.engine.welcomeNewcomers();
    return host.addressOf(result);
}

export const integer: Reader<number> = value => value | 0;
export const number: Reader<number> = value => value;
/** A place in a list: LVGL knows none below 0, and what is passed so lies far behind the end. */
export const place: Reader<number> = value => value >>> 0;
export const yes: Reader<boolean> = value => value !== 0;
export const text: Reader<string> = (value, host) => host.memory.readText(value);
/** The address of a cell with 0xAARRGGBB: that is how functions of a compiled module take colours. */
export const color: Reader<number> = (value, host) => host.memory.unsignedWords[value >> 2]! & 0xffffff;
export const length: Reader<number> = (value, host) => host.codes.length(value | 0);
export const selector: Reader<number> = (value, host) => host.codes.part(value & 0xff0000) | host.codes.state(value & 0xffff);
export const part: Reader<number> = (value, host) => host.codes.part(value & 0xff0000);
export const state: Reader<number> = (value, host) => host.codes.state(value & 0xffff);
export const image: Reader<ImageSource | string | undefined> = (value, host) => host.imageAt(value);
export const font: Reader<Font> = (value, host) => (host.find(value) as Font | undefined) ?? host.fonts.default;
export const style: Reader<{ values: object }> = (value, host) => host.styleAt(value);

/** Coordinates in memory up to the one that ends a list of grid tracks. */
export const tracks: Reader<number[]> = (value, host) => {
    const { memory, codes } = host;
    const LAST = codes.length(codes.coordinateSize === 2 ? 0x1fff : 0x1fffffff);
    const result: number[] = [];
    for (let i = 0; value && i < 1000; i++) {
        const item = codes.length(codes.coordinateSize === 2 ? memory.shorts[(value >> 1) + i]! : memory.words[(value >> 2) + i]!);
        if (item === LAST) break;
        result.push(item);
    }
    return result;
};

type Class<Value> = abstract new (...values: never[]) => Value;

/** A thing of a kind; anything else is the caller's mistake. */
export const a =
    <Value extends object>(kind: Class<Value>): Reader<Value> =>
    (value, host, name) => {
        const thing = host.find(value);
        if (thing instanceof kind) return thing;
        throw new Error(`${name} was called ${thing ? 'for an object of another type' : `with ${value}, where no object is`}.`);
    };

/** As `a`, but the caller may pass 0 for "none". */
export const maybe =
    <Value extends object>(kind: Class<Value>): Reader<Value | undefined> =>
    (value, host, name) =>
        value === 0 ? undefined : a(kind)(value, host, name);

export const object = a(LvObject);
export const parent = maybe(LvObject);

/** A list of points in memory, whose length another argument tells. */
export const points: Reader<(count: number) => Point[]> = (value, host) => count => {
    const { memory, codes } = host;
    const at = (index: number) => codes.length(codes.coordinateSize === 2 ? memory.shorts[(value >> 1) + index]! : memory.words[(value >> 2) + index]!);
    return Array.from({ length: Math.max(0, count) }, (_, index) => ({ x: at(index * 2), y: at(index * 2 + 1) }));
};

/** Addresses of texts in memory; an empty text or no address ends the list. */
export const texts: Reader<() => string[]> = (value, host) => () => {
    const result: string[] = [];
    for (let i = 0; value; i++) {
        const item = host.memory.readText(host.memory.words[(value >> 2) + i]!);
        if (!item) break;
        result.push(item);
    }
    return result;
};

/** As many texts as are asked for, or as there are before the address 0. */
export const textList: Reader<(count: number) => string[]> = (value, { memory }) => count => {
    const result: string[] = [];
    for (let i = 0; value && i < count; i++) {
        const address = memory.words[(value >> 2) + i]!;
        if (!address) break;
        result.push(memory.readText(address));
    }
    return result;
};

/** The control words of a button matrix: two bytes each in version 8, later four. */
export const controls: Reader<(count: number) => number[]> = (value, host) => count =>
    value
        ? Array.from({ length: count }, (_, index) =>
              host.codes.coordinateSize === 2 ? host.memory.shorts[(value >> 1) + index]! & 0xffff : host.memory.words[(value >> 2) + index]!
          )
        : [];

/** Dates of four bytes: the year in two, month and day in one each. */
export const dates: Reader<(count: number) => { year: number; month: number; day: number }[]> = (value, host) => count =>
    Array.from({ length: value ? count : 0 }, (_, index) => {
        const word = host.memory.unsignedWords[(value >> 2) + index]!;
        return { year: word & 0xffff, month: (word >>> 16) & 0xff, day: word >>> 24 };
    });
