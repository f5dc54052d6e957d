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

/** The prefixes of units with their factors. Kilo is always "K" and micro "u". */
export const PREFIXES: Readonly<Record<string, number>> = { f: 1e-15, p: 1e-12, n: 1e-9, u: 1e-6, m: 0.001, '': 1, K: 1e3, M: 1e6, G: 1e9 };

interface Scale {
    prefix: string;
    /** How many powers of ten the prefix stands for, without sign. */
    exponent: number;
}

const LARGE: readonly Scale[] = [
    { prefix: 'G', exponent: 9 },
    { prefix: 'M', exponent: 6 },
    { prefix: 'K', exponent: 3 }
];

/** From the smallest, each with the magnitude below which it is used. */
const SMALL: readonly (Scale & { below: number })[] = [
    { prefix: 'p', exponent: 12, below: 1e-9 },
    { prefix: 'n', exponent: 9, below: 1e-6 },
    { prefix: 'u', exponent: 6, below: 0.001 },
    { prefix: 'm', exponent: 3, below: 1 }
];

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
    protected readonly largePrefixes: readonly Scale[] = LARGE;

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
    formatValue(value: number, precision = this.precision, separator = ''): string {
        const rounded = roundNumber(value, precision);
        if (this.writesPrefix && isFinite(rounded)) {
            const magnitude = Math.abs(rounded);
            const large = this.largePrefixes.find(({ exponent }) => magnitude >= 10 ** exponent);
            if (large) return this.write(rounded / 10 ** large.exponent, large, separator);
            const small = this.findSmallPrefix(magnitude);
            if (small) return this.write(rounded * 10 ** small.exponent, small, separator);
        }
        return rounded === 0 ? '0' : `${rounded}${separator}${this.unitSymbol}`;
    }

    /** The number that a text such as "12.3 mV" or "0.0123" stands for; null when it is no value of this unit. */
    parseValue(text: string): number | null {
        let rest = text.replace(/\s+/g, '');
        const prefixes = [...SMALL, ...this.largePrefixes.toReversed()];
        const scale = prefixes.find(({ prefix }) => rest.endsWith(prefix + this.unitSymbol));
        if (scale) rest = rest.slice(0, -1 - this.unitSymbol.length);
        else if (rest.endsWith(this.unitSymbol)) rest = rest.slice(0, rest.length - this.unitSymbol.length);
        const number = filterFloat(rest);
        if (isNaN(number)) return null;
        if (!scale) return number;
        // Dividing by 1000 is exact where multiplying by 0.001 is not.
        return PREFIXES[scale.prefix]! > 1 ? number * 10 ** scale.exponent : number / 10 ** scale.exponent;
    }

    /** A prefix is open only to units that keep at least as many digits as it stands for. */
    protected findSmallPrefix(magnitude: number): Scale | undefined {
        return SMALL.find(({ exponent, below }) => this.precision >= exponent && magnitude < below);
    }

    private write(scaled: number, { prefix, exponent }: Scale, separator: string): string {
        const number = roundNumber(scaled, this.precision - exponent);
        return number === 0 ? '0' : `${number}${separator}${prefix}${this.unitSymbol}`;
    }
}
