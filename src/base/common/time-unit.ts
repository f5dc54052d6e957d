/*
 * Writes a number of seconds as days, hours, minutes and seconds, and reads such text back.
 * Formatting rounds first and leaves values below one second, or not finite, to the base class.
 * Parsing goes the other way round: the base class tries first, and only what it rejects is read
 * part by part.
 */
import { filterFloat } from './number-filters.ts';
import { clamp, roundNumber } from './numbers.ts';
import { Unit } from './unit.ts';
import type { UnitOptions } from './unit.ts';

export interface TimeUnitOptions {
    /** Write and read days, hours, minutes and seconds, such as "1h 30m". */
    customFormat: boolean;
}

const LONG_PARTS = [
    ['d', 86_400],
    ['h', 3600],
    ['m', 60]
] as const;
const PARTS = [...LONG_PARTS, ['s', 1]] as const;

/** The unit of seconds. It takes the small prefixes only. */
export class TimeUnit extends Unit {
    /**
     * Being empty, it works in both directions: 3600 is written "3600s" and not "3.6Ks", and "5Ks"
     * isn't read as 5000.
     */
    protected override readonly largePrefixes = [];

    constructor(
        unitOptions: UnitOptions,
        readonly options: TimeUnitOptions
    ) {
        super(unitOptions);
    }

    override clone(): TimeUnit {
        // The unit itself serves as the options, so a precision that was lowered on it passes to
        // the copy.
        return new TimeUnit(this, this.options);
    }

    override formatValue(value: number, precision = this.precision): string {
        const rounded = roundNumber(value, precision);
        if (!this.options.customFormat || Math.abs(rounded) < 1 || !isFinite(rounded)) return super.formatValue(value, precision);
        return (rounded < 0 ? '-' : '') + this.writeParts(Math.abs(rounded), precision);
    }

    /** Reads also "1h 30m" and "-1h 30m", whose sign covers all parts. */
    override parseValue(text: string): number | null {
        const number = super.parseValue(text);
        return number === null && this.options.customFormat ? readParts(text) : number;
    }

    private writeParts(duration: number, precision: number): string {
        // Taking the minutes away leaves digits that the duration never had.
        const decimals = precision - (Math.floor(Math.log10(duration)) + 1);
        // For 12345678.9 and 12 digits, 8 stand before the point, so the remainder is cut to 4
        // decimals and becomes a clean 18.9. A duration with more digits than the precision would
        // give a negative count, which toFixed rejects.
        const seconds = roundNumber(Number((duration % 60).toFixed(clamp(decimals, 0, 32))), this.precision);
        // Rounded, they can be another minute.
        const isMinute = seconds >= 60;
        // With a precision of 3, the 59.96 seconds of 119.96 round to 60; rest is then 120 and
        // gives "2m", not "1m 60s".
        let rest = (Math.floor(duration / 60) + (isMinute ? 1 : 0)) * 60;
        const parts: string[] = [];
        for (const [letter, length] of LONG_PARTS) {
            const count = Math.floor(rest / length);
            rest -= count * length;
            if (count > 0) parts.push(count + letter);
        }
        if (seconds > 0 && !isMinute) parts.push(`${seconds}s`);
        return parts.join(' ');
    }
}

function readParts(text: string): number | null {
    let sum = 0;
    let cursor = 0;
    const isNegative = text.startsWith('-');
    for (const piece of text.toLowerCase().split(/\s+/)) {
        // Searching from the last unit on keeps the parts in falling order but allows repeats: "2m
        // 2m" is 240, while "30m 1h" finds nothing for "1h" and makes the whole text null.
        const part = PARTS.findIndex(([letter], index) => index >= cursor && piece.endsWith(letter));
        const count = filterFloat(piece.slice(0, -1));
        if (part < 0 || isNaN(count)) return null;
        // In "-1h 30m" the second piece has no sign of its own and is negated here, which gives
        // -3600 - 1800 = -5400.
        sum += (isNegative && !/^[+-]/.test(piece) ? -count : count) * PARTS[part]![1];
        cursor = part;
    }
    return sum;
}
