import { provided } from '../../../base/common/provided.ts';
import { isFraction, type LiteType, type LiteValue } from '../values/code.ts';

/** What the module asks while it draws. Properties and events are known by their numbers, widgets by their addresses. */
export interface LiteHost {
    getText(property: number): string;
    getFlag(property: number): boolean;
    onEvent(widget: number, event: number): void;
    /** In milliseconds. */
    getTick(): number;
}

type Functions = Record<string, (...values: number[]) => number>;

/** What Node and pages have alike. */
const { WebAssembly: assembly } = globalThis as unknown as {
    WebAssembly: { Module: new (bytes: Uint8Array) => object; Instance: new (module: object, imports: object) => { exports: object } };
};

const [getBytes, provideLiteModule] = provided<() => Promise<Uint8Array>>('The module that draws lite projects is not provided');
export { provideLiteModule };

let compiled: Promise<object> | undefined;

/** It is compiled once for all who use it. */
export function compileLiteModule(): Promise<object> {
    compiled ??= getBytes()().then(bytes => new assembly.Module(bytes));
    compiled.catch(() => (compiled = undefined));
    return compiled;
}

const encoder = new TextEncoder();
const decoder = new TextDecoder();

/** The library of the smallest devices, with a display in its memory. */
export class LiteModule {
    readonly functions: Functions;
    readonly width: number;
    readonly height: number;
    private readonly memory: { readonly buffer: ArrayBuffer };
    /** Texts that the module reads at once. */
    private scratch = 0;
    private scratchSize = 0;

    constructor(module: object, host: LiteHost, width: number, height: number) {
        const imports = {
            getStrProp: (property: number) => this.lend(host.getText(property)),
            getBoolProp: (property: number) => Number(host.getFlag(property)),
            onEvent: (widget: number, event: number) => host.onEvent(widget, event),
            getTick: () => host.getTick()
        };
        const exports = new assembly.Instance(module, { host: imports }).exports as Functions & { memory: { buffer: ArrayBuffer } };
        this.memory = exports.memory;
        this.functions = exports;
        this.width = toSize(width);
        this.height = toSize(height);
        this.functions._initQelGuiLite!(this.width, this.height);
    }

    allocate(size: number): number {
        return this.functions._allocate!(size);
    }

    /** All that was allocated is free, and the last page forgotten. */
    clear(): void {
        this.functions._freeAll!();
        this.scratchSize = 0;
        this.functions._requestRefresh!();
    }

    /** Good until the memory grows, which any call can do. */
    get view(): DataView {
        return new DataView(this.memory.buffer);
    }

    write(address: number, bytes: Uint8Array): void {
        new Uint8Array(this.memory.buffer, address).set(bytes);
    }

    /** The picture, if there is another one: red, green, blue and opacity of each pixel. */
    takePicture(): Uint8ClampedArray<ArrayBuffer> | undefined {
        const address = this.functions._getSyncedBuffer!();
        return address ? new Uint8ClampedArray(this.memory.buffer, address, this.width * this.height * 4).slice() : undefined;
    }

    /** As the device's String_format does. */
    formatText(format: string, values: readonly { type: LiteType; value: LiteValue }[]): string {
        const texts = [format, ...values.flatMap(({ value }) => (typeof value === 'string' ? value : []))].map(text => encoder.encode(`${text}\0`));
        const start = this.reserve(values.length * 8 + texts.reduce((size, { length }) => size + length, 0));
        let textAddress = start + values.length * 8;
        const addresses = texts.map(text => {
            this.write(textAddress, text);
            textAddress += text.length;
            return textAddress - text.length;
        });
        const { view } = this;
        let [address, nextText] = [start, 1];
        for (const { type, value } of values) {
            if (isFraction(type)) address = (address + 7) & ~7;
            if (isFraction(type)) view.setFloat64(address, Number(value), true);
            else view.setInt32(address, typeof value === 'string' ? addresses[nextText++]! : Number(value), true);
            address += isFraction(type) ? 8 : 4;
        }
        return this.read(this.functions._formatText!(addresses[0]!, start));
    }

    private read(address: number): string {
        const bytes = new Uint8Array(this.memory.buffer, address);
        return decoder.decode(bytes.subarray(0, bytes.indexOf(0)));
    }

    private lend(text: string): number {
        const bytes = encoder.encode(`${text}\0`);
        const address = this.reserve(bytes.length);
        this.write(address, bytes);
        return address;
    }

    private reserve(size: number): number {
        if (size > this.scratchSize) {
            this.scratchSize = Math.max(2 * size, 1024);
            this.scratch = this.allocate(this.scratchSize);
        }
        return this.scratch;
    }
}

/** Of a display that has none, one pixel. */
const toSize = (size: number) => (size >= 1 ? Math.min(Math.round(size), 0x7fff) : 1);
