/** In blocks, for which a run has seven bits. */
const LONGEST_RUN = 127;
const IS_LITERAL = 0x80;

/** Whether the blocks that begin at these two places are the same. */
function isSame(data: Uint8Array, one: number, other: number, size: number): boolean {
    for (let at = 0; at < size; at++) if (data[one + at] !== data[other + at]) return false;
    return true;
}

/** The run-length encoding that LVGL unpacks: of blocks that repeat, one is kept. */
export const RLEImage = {
    /** How many blocks from here on are the same. */
    get_repeat_count(data: Uint8Array, offset: number, size: number): number {
        const most = Math.min(Math.floor((data.length - offset) / size), LONGEST_RUN);
        let count = Math.min(most, 1);
        while (count > 0 && count < most && isSame(data, offset, offset + count * size, size)) count++;
        return Math.max(count, 0);
    },

    /** How many blocks from here on to keep as they are, until more than `threshold` of them are the same. */
    get_nonrepeat_count(data: Uint8Array, offset: number, size: number, threshold: number): number {
        const blocks = Math.floor((data.length - offset) / size);
        let previous = offset;
        let repeated = 0;
        let count = 0;
        for (let index = 0; index < blocks; index++) {
            const at = offset + index * size;
            if (isSame(data, previous, at, size)) {
                if (++repeated > threshold) return count;
            } else {
                previous = at;
                count += 1 + repeated;
                repeated = 0;
                if (count >= LONGEST_RUN) return LONGEST_RUN;
            }
        }
        return Math.min(count + repeated, LONGEST_RUN);
    },

    rle_compress(data: Uint8Array, size: number, threshold = 16): Uint8Array {
        const output = new Uint8Array(data.length + Math.ceil(data.length / size));
        let end = 0;
        const write = (control: number, from: number, to: number) => {
            output[end++] = control;
            output.set(data.subarray(from, to), end);
            end += to - from;
        };
        for (let at = 0; at + size <= data.length; ) {
            const repeats = RLEImage.get_repeat_count(data, at, size);
            const count = repeats >= threshold ? repeats : RLEImage.get_nonrepeat_count(data, at, size, threshold);
            const next = at + count * size;
            if (repeats >= threshold) write(count, at, at + size);
            else write(IS_LITERAL | count, at, next);
            at = next;
        }
        return output.subarray(0, end);
    }
};
