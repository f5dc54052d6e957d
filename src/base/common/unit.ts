import { filterFloat } from './number-filters.ts';
import { roundNumber } from './numbers.ts';

export interface UnitOptions {
    name: string;
    /** Colour of the unit's lines on a black chart. */
    color: string;
    /** Colour of the unit's lines on a white chart. */
    colorInverse: string;
    unitSymbol: string;
    /** Ladder of tick steps of dynamic chart axes, rising. */
    units: readonly number[];
    /** Significant digits that are kept. */
    precision: number;
    /** False for units that are always written as they are, such as °C. */
    writesPrefix?: boolean;
}

interface Prefix {
    letter: string;
    /** The power of ten that it stands for. */
    exponent: number;
}

const NO_PREFIX: Prefix = { letter: '', exponent: 0 };

/** From the smallest. Kilo is always written "K" and micro "u". */
const SMALL: readonly Prefix[] = [
    { letter: 'p', exponent: -12 },
    { letter: 'n', exponent: -9 },
    { letter: 'u', exponent: -6 },
    { letter: 'm', exponent: -3 }
];
const LARGE: readonly Prefix[] = [
    { letter: 'K', exponent: 3 },
    { letter: 'M', exponent: 6 },
    { letter: 'G', exponent: 9 }
];

/** Blanks may stand between thousands, as in "12 000". "1 5" is neither 15 nor 1.5. */
const TWO_NUMBERS = /[\d.]\s+(?!\d{3}(?!\d))[\d.]/;

/** The prefixes with their factors, as files name them. */
export const PREFIXES: Readonly<Record<string, number>> = Object.fromEntries(
    [{ letter: 'f', exponent: -15 }, ...SMALL, NO_PREFIX, ...LARGE].map(({ letter, exponent }) => [letter, Number(`1e${exponent}`)])
);

/** A physical unit: writes values as text with a prefix, and reads such text back. */
export class Unit {
    readonly name: string;
    readonly color: string;
    readonly colorInverse: string;
    readonly unitSymbol: string;
    readonly units: readonly number[];
    readonly writesPrefix: boolean;
    /** May be lowered on a copy made with `clone`. */
    precision: number;
    protected readonly largePrefixes: readonly Prefix[] = LARGE;

    constructor(options: UnitOptions) {
        this.name = options.name;
        this.color = options.color;
        this.colorInverse = options.colorInverse;
        this.unitSymbol = options.unitSymbol;
        this.units = options.units;
        this.precision = options.precision;
        this.writesPrefix = options.writesPrefix ?? true;
    }

    clone(): Unit {
        return new Unit(this);
    }

    /** Writes 0.0123 volts as "12.3mV". The separator stands between the number and the unit. */
    formatValue(value: number, precision?: number, separator = ''): string {
        const rounded = roundNumber(value, precision ?? this.precision);
        const { letter, exponent } = this.writesPrefix && isFinite(rounded) ? this.findPrefix(Math.abs(rounded)) : NO_PREFIX;
        // Powers of ten are exact only where they are whole.
        const scaled = exponent < 0 ? rounded * 10 ** -exponent : rounded / 10 ** exponent;
        // Who asks for many digits gets them also behind a large prefix.
        const digits = exponent > 0 && precision !== undefined ? this.precision : this.precision - Math.abs(exponent);
        const number = exponent === 0 ? rounded : roundNumber(scaled, digits);
        return number === 0 ? '0' : `${number}${separator}${letter}${this.unitSymbol}`;
    }

    /** The number that a text such as "12.3 mV" or "0.0123" stands for; null when it is no value of this unit. "kV" is "KV". */
    parseValue(text: string): number | null {
        if (TWO_NUMBERS.test(text)) return null;
        const value = text.replace(/\s+/g, '');
        const endsWith = (letter: string) => value.endsWith(letter + this.unitSymbol);
        const prefix = [...SMALL, ...this.largePrefixes].find(({ letter }) => endsWith(letter) || (letter === 'K' && endsWith('k')));
        const unitLength = prefix ? 1 + this.unitSymbol.length : endsWith('') ? this.unitSymbol.length : 0;
        const written = value.slice(0, value.length - unitLength);
        const number = filterFloat(written);
        if (isNaN(number)) return null;
        if (!prefix || !isFinite(number)) return number;
        // Reading is exact where arithmetic is not: 523.434 * 1000 isn't 523434.
        const [digits, exponent = 0] = written.split(/e/i);
        return Number(`${digits}e${Number(exponent) + prefix.exponent}`);
    }

    /**
     * Writes a value so that it can be told from others that far away: with the usual number of digits, or as many more as that takes. An
     * instrument mostly records a large value that hardly moves.
     */
    formatApart(value: number, distance: number, digits: number): string {
        const isTooCoarse = () => Math.abs(roundNumber(value, digits) - value) > distance / 100;
        while (digits < this.precision && isTooCoarse()) digits++;
        return this.formatValue(value, digits);
    }

    /** A small prefix is open only to units that keep at least as many digits as it stands for. */
    private findPrefix(magnitude: number): Prefix {
        // Instruments tell by 9.9E+37 that a value is beyond their range.
        if (magnitude >= 1e21) return NO_PREFIX;
        const isSmall = ({ exponent }: Prefix) => this.precision >= -exponent && magnitude < Number(`1e${exponent + 3}`);
        return this.largePrefixes.findLast(({ exponent }) => magnitude >= 10 ** exponent) ?? SMALL.find(isSmall) ?? NO_PREFIX;
    }
}
