/*
 * FreeType, as the package `lv_font_conv` brings it in WebAssembly. That package starts it by code that it makes at run time, which
 * pages don't allow; here it is started by plain calls. The names of its functions are single letters.
 */

/** What Node and pages have alike. */
const { WebAssembly: assembly } = globalThis as unknown as {
    WebAssembly: { Module: new (bytes: Uint8Array) => object; Instance: new (module: object, imports: object) => { exports: unknown } };
};

interface Exports {
    u: { buffer: ArrayBuffer; grow(pages: number): number };
    K: { get(index: number): (...parameters: number[]) => unknown };
    L(size: number): number;
    Q(address: number): void;
    N(): number;
    O(stack: number): void;
    M(value: number, rest: number): void;
    v(): void;
    w(): void;
    x(library: number): number;
    D(library: number, data: number, size: number, face: number, result: number): number;
    C(face: number): void;
    E(face: number, width: number, height: number, horizontalResolution: number, verticalResolution: number): number;
    B(face: number, code: number): number;
    z(face: number, index: number, flags: number): number;
}

export interface RenderedGlyph {
    /** From the pen to the left column. */
    left: number;
    /** From the base line up to the top of the first row. */
    top: number;
    width: number;
    height: number;
    advance: number;
    /** From 0 to 255 for every pixel. */
    coverage: Uint8Array;
}

export interface Typeface {
    /** In pixels at the chosen size; the descender is below 0. */
    ascender: number;
    descender: number;
    /** From one line to the next. */
    lineHeight: number;
    /** Nothing for a character that the font lacks. */
    render(code: number): RenderedGlyph | undefined;
    close(): void;
}

export type FreeType = { openFont(bytes: Uint8Array, points: number, resolution: number): Typeface };

/** How many bits a pixel has, by FreeType's pixel modes. What it draws has 8; bitmaps that a font file brings may have fewer. */
const BITS: Record<number, number> = { 1: 1, 2: 8, 3: 2, 4: 4 };

/** The first pixel stands in the highest bits. */
function unpack(packed: Uint8Array, width: number, bits: number): Uint8Array {
    const full = (1 << bits) - 1;
    return Uint8Array.from({ length: width }, (_, x) => {
        const bit = x * bits;
        return (((packed[bit >> 3]! >> (8 - bits - (bit & 7))) & full) * 255) / full;
    });
}

const LONG_JUMP = new Error('FreeType left a function by a long jump');

export function startFreeType(wasm: Uint8Array): FreeType {
    /** Where the fields of FreeType's records lie: it tells them itself when it starts. */
    const places: Record<string, number> = {};
    const { exports, newCell } = instantiate(wasm, places);
    const view = () => new DataView(exports.u.buffer);
    const int = (address: number) => view().getInt32(address, true);

    const cell = newCell();
    if (exports.x(cell)) throw new Error('FreeType did not start');
    const library = int(cell);

    return {
        openFont(bytes, points, resolution) {
            const data = exports.L(bytes.length);
            new Uint8Array(exports.u.buffer).set(bytes, data);
            if (exports.D(library, data, bytes.length, 0, cell)) {
                exports.Q(data);
                throw new Error('Font is not supported!');
            }
            const face = int(cell);
            const close = () => {
                exports.C(face);
                exports.Q(data);
            };
            if (exports.E(face, 0, Math.round(points * 64), resolution, resolution)) {
                close();
                throw new Error(`The font can't be drawn at the size ${points}.`);
            }
            const short = (name: string) => view().getInt16(face + places[`OFFSET_FACE_${name}`]!, true);
            const scale = (points * resolution) / 72 / short('UNITS_PER_EM');
            return {
                ascender: short('ASCENDER') * scale,
                descender: short('DESCENDER') * scale,
                lineHeight: short('HEIGHT') * scale,
                close,
                render(code) {
                    const index = exports.B(face, code);
                    if (!index || exports.z(face, index, places.FT_LOAD_RENDER!)) return undefined;
                    const slot = int(face + places.OFFSET_FACE_GLYPH!);
                    const field = (name: string) => int(slot + places[`OFFSET_GLYPH_${name}`]!);
                    const [width, height, from, pitch] = ['BITMAP_WIDTH', 'BITMAP_ROWS', 'BITMAP_BUFFER', 'BITMAP_PITCH'].map(field) as [number, number, number, number];
                    const bits = BITS[view().getUint8(slot + places.OFFSET_GLYPH_BITMAP_PIXEL_MODE!)] ?? 8;
                    const coverage = new Uint8Array(width * height);
                    for (let row = 0; row < height; row++) {
                        const packed = new Uint8Array(exports.u.buffer, from + row * pitch, Math.ceil((width * bits) / 8));
                        coverage.set(bits === 8 ? packed : unpack(packed, width, bits), row * width);
                    }
                    return { left: field('BITMAP_LEFT'), top: field('BITMAP_TOP'), width, height, advance: field('ADVANCE_X') / 64, coverage };
                }
            };
        }
    };
}

function instantiate(wasm: Uint8Array, places: Record<string, number>) {
    const nothing = () => 0;
    let highWord = 0;

    /** Errors inside FreeType leave its functions at once; the stack is then put back. */
    const call = (index: number, ...parameters: number[]): unknown => {
        const stack = exports.N();
        try {
            return exports.K.get(index)(...parameters);
        } catch (error) {
            if (error !== LONG_JUMP) throw error;
            exports.O(stack);
            return exports.M(1, 0);
        }
    };
    const grow = (size: number) => {
        try {
            exports.u.grow(Math.ceil((size - exports.u.buffer.byteLength) / 65536));
            return 1;
        } catch {
            return 0;
        }
    };
    /** "Module.OFFSET_FACE_GLYPH = 84;" */
    const hearPlace = (address: number) => {
        const bytes = new Uint8Array(exports.u.buffer);
        const text = String.fromCharCode(...bytes.subarray(address, bytes.indexOf(0, address)));
        const [, name, value] = /^Module\.(\w+) = (-?\d+);$/.exec(text) ?? [];
        if (name) places[name] = Number(value);
    };
    const environment = {
        ...Object.fromEntries([...'abefgjklso'].map(name => [name, nothing])),
        c: () => highWord,
        d: (value: number) => void (highWord = value),
        h: call,
        i: grow,
        m: call,
        n: call,
        p: (count: number, size: number) => {
            const view = new DataView(exports.u.buffer);
            view.setInt32(count, 0, true);
            view.setInt32(size, 0, true);
            return 0;
        },
        q: () => {
            throw LONG_JUMP;
        },
        r: (to: number, from: number, count: number) => void new Uint8Array(exports.u.buffer).copyWithin(to, from, from + count),
        t: hearPlace
    };
    const exports = new assembly.Instance(new assembly.Module(wasm), { a: environment }).exports as Exports;
    exports.v();
    exports.w();
    return { exports, newCell: () => exports.L(4) };
}
