/** No more than this is set aside before it has come: the announced length is only a promise. */
const MAX_ADVANCE = 32 << 20;

/** Space for a piece that is read to where it belongs. Less than this isn't worth offering. */
const MIN_DESTINATION = 64 << 10;
const MAX_DESTINATION = 1 << 20;

/** Joins received pieces in one place. They are copied as they come, so that the memory of each is free for the next. */
export class ByteCollector {
    #buffer = Buffer.alloc(0);
    #length = 0;
    #expected = 0;

    get length(): number {
        return this.#length;
    }

    /** What has come so far; it stays true until more comes. */
    get bytes(): Uint8Array {
        return this.#buffer.subarray(0, this.#length);
    }

    /** So much will come, and perhaps the end of a line after it. */
    expect(length: number): void {
        this.#expected = length + 1024;
    }

    /** While much is still expected: where the next piece belongs. What is written there counts only once it's appended. */
    get destination(): Uint8Array | undefined {
        if (this.#expected - this.#length < MIN_DESTINATION) return undefined;
        if (this.#buffer.length - this.#length < MIN_DESTINATION) this.#grow(this.#length + MIN_DESTINATION);
        return this.#buffer.subarray(this.#length, this.#length + MAX_DESTINATION);
    }

    append(piece: Uint8Array): void {
        const length = this.#length + piece.length;
        if (length > this.#buffer.length) this.#grow(length);
        if (!this.#isInPlace(piece)) this.#buffer.set(piece, this.#length);
        this.#length = length;
    }

    /** Forgets the first bytes. */
    drop(count: number): void {
        this.#buffer = this.#buffer.subarray(count);
        this.#length -= count;
    }

    #isInPlace(piece: Uint8Array): boolean {
        return piece.buffer === this.#buffer.buffer && piece.byteOffset === this.#buffer.byteOffset + this.#length;
    }

    #grow(needed: number): void {
        const larger = Buffer.allocUnsafeSlow(Math.max(needed, Math.min(this.#expected, this.#length + MAX_ADVANCE), this.#length * 2));
        larger.set(this.bytes);
        this.#buffer = larger;
    }
}
