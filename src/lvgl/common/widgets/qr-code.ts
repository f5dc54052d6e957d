import { encode } from 'uqr';
import { DPI } from '../constants/codes.ts';
import { ImageSource } from '../draw/image.ts';
import type { Engine } from '../engine/engine.ts';
import type { LvObject } from '../objects/object.ts';
import { Image } from './image.ts';

/** What the largest code holds with medium error correction. More shows an empty square, as on the device; so does more than has room. */
const MOST_BYTES = 2331;

const SMALLEST = 21;
const MOST_VERSIONS = 40;
/** By how many modules a code is larger than one of the version before. */
const STEP = 4;

/** The code that fills a square best, as LVGL chooses it: nothing where it has no room. */
function encodeInto(size: number, bytes: number[]): boolean[][] {
    const make = (minVersion: number) => encode(bytes, { ecc: 'M', border: 0, minVersion }).data;
    const smallest = make(1);
    const { length } = smallest;
    if (length > size) return [];
    const more = Math.trunc((size % length) / (Math.trunc(size / length) * STEP));
    return more > 0 ? make(Math.min(MOST_VERSIONS, (length - SMALLEST) / STEP + 1 + more)) : smallest;
}

export class QrCode extends Image {
    private data: string | undefined;
    private size = DPI;
    private dark = 0x000000;
    private light = 0xffffff;

    constructor(engine: Engine, parent: LvObject | undefined) {
        super(engine, parent, 'qrcode');
        this.paint();
    }

    encode(changes: { data?: string; size?: number; dark?: number; light?: number }): void {
        Object.assign(this, changes);
        this.paint();
    }

    /** Each module takes as many whole pixels as fit; what is left becomes a margin. */
    private paint(): void {
        const { size, dark, light } = this;
        const bytes = new TextEncoder().encode(this.data);
        const modules = this.data !== undefined && bytes.length <= MOST_BYTES ? encodeInto(size, [...bytes]) : [];
        const scale = Math.trunc(size / Math.max(1, modules.length));
        const margin = Math.trunc((size - scale * modules.length) / 2);
        const pixels = new Uint8Array(size * size * 4);
        for (let i = 0; i < size * size; i++) {
            const row = Math.floor((Math.floor(i / size) - margin) / Math.max(1, scale));
            const column = Math.floor(((i % size) - margin) / Math.max(1, scale));
            const color = modules[row]?.[column] ? dark : light;
            pixels.set([color >> 16, (color >> 8) & 255, color & 255, 255], i * 4);
        }
        this.src = ImageSource.fromPixels(size, size, pixels);
    }
}
