import { formatBytes } from '../../../../base/common/sizes.ts';

/** No more than this is set aside at first: the announced length is only a promise. When so much has come, it's believed. */
const FIRST_LENGTH = 32 << 20;

/** The header of a block can announce no more, and one without a header may never end. */
const MOST = 1 << 30;

/** Space for a piece that is read to where it belongs. Less than this isn't worth offering. */
const MIN_DESTINATION = 64 << 10;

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

    /** While much is still expected: where the next pieces belong. What is written there counts only once it's appended. */
    get destination(): Uint8Array | undefined {
        if (this.#expected - this.#length < MIN_DESTINATION) return undefined;
        try {
            if (this.#buffer.length - this.#length < MIN_DESTINATION) this.#grow(this.#length + MIN_DESTINATION);
        } catch {
            // `append` tells of it.
            return undefined;
        }
        return this.#buffer.subarray(this.#length);
    }

    /** Throws when there isn't enough memory, or when more comes than any block holds. */
    append(piece: Uint8Array): void {
        const length = this.#length + piece.length;
        if (length > MOST) throw new Error(`There is no end after ${formatBytes(MOST)}`);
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
        const announced = this.#length < FIRST_LENGTH / 2 ? Math.min(this.#expected, FIRST_LENGTH) : this.#expected;
        const larger = Buffer.allocUnsafeSlow(needed > announced ? Math.max(needed, this.#length * 2) : announced);
        larger.set(this.bytes);
        this.#buffer = larger;
    }
}
