/** Rounds to the nearest whole number; halves go away from zero. */
const roundHalfUp = (value: number): number => Math.round(value < 0 ? value - 1e-7 : value);

/** Brings the values of red, green or blue to the levels that a few bits can hold. */
export class ColorChannel {
    private readonly level: number;
    /** What the pixels of this row and the next one make up for; the one at `x` has its place at `x + 1`. Absent: nothing. */
    private readonly errors: Int32Array | undefined;
    private carried = 0;

    constructor(bits: number, width: number, isDithered: boolean) {
        this.level = 2 ** (8 - bits);
        this.errors = isDithered ? new Int32Array(width + 2) : undefined;
    }

    startRow(): void {
        this.carried = 0;
    }

    toLevel(value: number, x: number): number {
        const { errors } = this;
        if (!errors) return this.round(value);
        const level = this.round(value + this.carried + errors[x + 1]!);
        const carried = roundHalfUp((7 * (value - level)) / 16);
        errors[x]! += roundHalfUp((3 * carried) / 16);
        errors[x + 1] = roundHalfUp((5 * carried) / 16);
        errors[x + 2]! += roundHalfUp(carried / 16);
        this.carried = carried;
        return level;
    }

    private round(value: number): number {
        const { level } = this;
        return Math.min(Math.max(Math.floor(value / level + 0.5) * level, 0), 256 - level);
    }
}
