/*
 * Reads the data of old devices as their firmware does. The records stand here a second time, so that a mistake in what writes them shows.
 */

/**
 * What follows the common part of each widget, by its number: b is a byte, w a word, i a word with a sign, t a text, l a list of
 * widgets, o one widget, r a list of rectangles.
 */
type Parts = { readonly [type: number]: string };

const VERSION_1: Parts = { 1: 'l', 2: 'bo', 3: 'l', 4: 'b', 5: 'tb', 6: 't', 7: 'b', 8: 'b', 9: 'tbb', 10: 'tt', 13: 'bbbbbb', 14: 'b', 15: 'bbb', 16: 'btt', 17: 'bbbbbbb' };
const VERSION_2: Parts = {
    ...{ 1: 'lwb', 2: 'bob', 3: 'bo', 4: 'l', 5: 'b', 6: 'tb', 7: 'tii', 8: 'b', 9: 'b', 10: 'tww', 11: 'tt', 12: 'w' },
    ...{ 14: 'bwwwww', 15: 'iw', 17: 'wtt', 18: 'wwwwwww', 20: 'wwtt' }
};

class Reader {
    private readonly view: DataView;
    private readonly parts: Parts;

    constructor(
        private readonly data: Uint8Array,
        private readonly version: 1 | 2,
        private at = 0
    ) {
        this.view = new DataView(data.buffer, data.byteOffset, data.byteLength);
        this.parts = version === 1 ? VERSION_1 : VERSION_2;
    }

    read(size: number): number {
        if (this.version === 2) this.at = Math.ceil(this.at / size) * size;
        this.at += size;
        const at = this.at - size;
        return size === 1 ? this.view.getUint8(at) : size === 2 ? this.view.getUint16(at, true) : this.view.getUint32(at, true);
    }

    readSigned(): number {
        return (this.read(2) << 16) >> 16;
    }

    private goTo(address: number): Reader {
        return new Reader(this.data, this.version, address);
    }

    private follow(): Reader {
        return this.goTo(this.read(this.version === 1 ? 2 : 4));
    }

    /** The items of a list, each with a reader where it begins. */
    readList<T>(itemSize: number, readItem: (reader: Reader) => T): T[] {
        const count = this.read(this.version === 1 ? 1 : 4);
        const { at } = this.follow();
        return Array.from({ length: count }, (_, index) => readItem(this.goTo(at + index * itemSize)));
    }

    readText(): string {
        const { at } = this.follow();
        return String.fromCharCode(...this.data.subarray(at, this.data.indexOf(0, at)));
    }

    private readPart(kind: string): unknown {
        if (kind === 'b') return this.read(1);
        if (kind === 'w') return this.read(2);
        if (kind === 'i') return this.readSigned();
        if (kind === 't') return this.readText();
        if (kind === 'l') return this.readWidgets();
        if (kind === 'o') return this.follow().readWidget();
        return this.readList(8, reader => Array.from({ length: 4 }, () => reader.readSigned()).join(' '));
    }

    readWidgets(): unknown[] {
        return this.readList(this.version === 1 ? 14 : 20, reader => reader.readWidget());
    }

    /** Type, data, action, place and style as one text, then its own part. */
    readWidget(ownParts?: string): unknown[] {
        const size = this.version;
        const type = this.read(1);
        const head = [type, this.read(size), this.read(size), ...Array.from({ length: 4 }, () => this.readSigned()), this.read(size)].join(' ');
        const part = this.follow();
        return [head, ...Array.from(part.at > 0 ? (ownParts ?? this.parts[type] ?? '') : '', kind => part.readPart(kind))];
    }
}

export function readVersion1(document: Uint8Array) {
    const reader = new Reader(document, 1);
    const userWidgets = reader.readList(3, item => item.readWidgets());
    return { userWidgets, pages: reader.readList(14, item => item.readWidget('lrb')) };
}

/** What a table of addresses leads to. */
export function readRegions(data: Uint8Array): Uint8Array[] {
    const view = new DataView(data.buffer, data.byteOffset, data.byteLength);
    const starts = Array.from({ length: data.length ? view.getUint32(0, true) / 4 : 0 }, (_, index) => view.getUint32(index * 4, true));
    return starts.map((start, index) => data.slice(start, starts[index + 1]));
}

export const readDocument = (region: Uint8Array) => new Reader(region, 2).readWidgets();
export const readStyles = (region: Uint8Array) =>
    new Reader(region, 2).readList(32, style => [...[2, 2, 2, 2, 2, 2, 2, 1, 1, 1, 1, 2, 2], ...Array<number>(10).fill(1)].map(size => style.read(size)).join(' '));

export function readColors(region: Uint8Array) {
    const reader = new Reader(region, 2);
    const readColor = (color: Reader) => color.read(2);
    return { themes: reader.readList(12, theme => [theme.readText(), ...theme.readList(2, readColor)]), others: reader.readList(2, readColor) };
}

/** The bytes of an array in generated code. */
export const readArray = (code: string, name: string): Uint8Array =>
    Uint8Array.from(new RegExp(`\\b${name}\\[\\d+\\] = \\{([^}]*)`).exec(code)![1]!.match(/0x\w\w/g) ?? [], Number);

export function readNames(region: Uint8Array): string[] {
    const reader = new Reader(region, 2);
    const [count] = [reader.read(4), reader.read(4)] as const;
    return Array.from({ length: count }, () => reader.readText());
}
