/*
 * Pins down how units write values, how they read them back, and which names lead to which unit.
 * Tables cover single values in both directions; loops then check that parsing with a prefix is
 * exact and that durations survive being written and read again. Both time units appear, as one
 * splits a duration into parts and the other keeps plain seconds.
 */
import { describe, expect, test } from 'vitest';
import { CELSIUS_UNIT, CURRENT_UNIT, format, SAMPLING_RATE_UNIT, TIME_UNIT, TIME_UNIT_NO_CUSTOM_FORMAT, UNITS, UNKNOWN_UNIT, VOLTAGE_UNIT } from './units.ts';

describe('formatValue', () => {
    // A prefix costs as many digits as its exponent: G leaves 12 - 9 = 3, so 1.23456789e9 becomes
    // "1.23GV". Rounding comes before the choice of a prefix, which is why 999.9999999999 turns
    // into 1000 and then "1KV".
    test.each([
        [VOLTAGE_UNIT, 1.5, '1.5V'],
        [VOLTAGE_UNIT, 0.0123, '12.3mV'],
        [VOLTAGE_UNIT, 1234.5678, '1.2345678KV'],
        [VOLTAGE_UNIT, 1.23456789e9, '1.23GV'],
        [VOLTAGE_UNIT, 1.2345e-9, '1.23nV'],
        [VOLTAGE_UNIT, 1 / 3, '333.333333mV'],
        [VOLTAGE_UNIT, 1e-13, '0'],
        [VOLTAGE_UNIT, -0.002, '-2mV'],
        [VOLTAGE_UNIT, 999.9999999999, '1KV'],
        [VOLTAGE_UNIT, 0, '0'],
        [CURRENT_UNIT, 2.5e-12, '3pA'],
        [CELSIUS_UNIT, 1234.5, '1234.5°C'],
        [CELSIUS_UNIT, 0, '0'],
        [TIME_UNIT_NO_CUSTOM_FORMAT, 3600, '3600s'],
        [TIME_UNIT_NO_CUSTOM_FORMAT, 0.002, '2ms'],
        [TIME_UNIT, 90_061.5, '1d 1h 1m 1.5s'],
        [TIME_UNIT, 3600, '1h'],
        [TIME_UNIT, -120, '-2m'],
        [TIME_UNIT, 0.25, '250ms'],
        [TIME_UNIT, 0, '0'],
        [TIME_UNIT, 12_345_678.9, '142d 21h 21m 18.9s']
    ])('%o.formatValue(%d) is %s', (unit, value, text) => {
        expect(unit.formatValue(value)).toBe(text);
    });

    test('precision and separator', () => {
        expect(VOLTAGE_UNIT.formatValue(1 / 3, 3)).toBe('333mV');
        // The precision of 0 rounds the value to 12346, but behind a large prefix an explicit
        // precision doesn't shorten the number again, so all five digits remain.
        expect(SAMPLING_RATE_UNIT.formatValue(12345.6, 0, ' ')).toBe('12.346 KS/s');
        expect(format['sampling rate']!(12345.6, 0, ' ')).toBe('12.346 KS/s');
    });

    test('a copy with fewer digits leaves its original alone', () => {
        const copy = VOLTAGE_UNIT.clone();
        copy.precision = 4;
        // A small prefix needs a precision of at least its exponent's size. With 4 digits "u" (6)
        // is closed and "m" (3) is open, so 1e-5 reads "0.01mV".
        expect([1.23456, 0.5, 1e-5].map(value => copy.formatValue(value))).toEqual(['1.235V', '500mV', '0.01mV']);
        expect(VOLTAGE_UNIT.formatValue(1.23456)).toBe('1.23456V');
        const time = TIME_UNIT.clone();
        time.precision = 3;
        // The 12 keeps the duration exact while the copy's 3 digits apply to the seconds alone.
        // Rounded to 3 digits at the start, 119.94 would already be 120 and give "2m".
        expect([119.96, 3599.96, 119.94].map(value => time.formatValue(value, 12))).toEqual(['2m', '1h', '1m 59.9s']);
    });
});

describe('parseValue', () => {
    // The symbol has to match in full, behind the prefix if there is one: "5K" is five kelvin,
    // because a prefix would need "KK".
    test.each([
        [VOLTAGE_UNIT, '5 mV', 0.005],
        [VOLTAGE_UNIT, '2.5KV', 2500],
        [VOLTAGE_UNIT, ' 1.5 ', 1.5],
        [VOLTAGE_UNIT, '3kV', 3000],
        [VOLTAGE_UNIT, '1.005MV', 1_005_000],
        [VOLTAGE_UNIT, '1.5e-3 KV', 1.5],
        [VOLTAGE_UNIT, '-InfinityKV', -Infinity],
        [UNITS.frequency!, '523.434 KHz', 523_434],
        [VOLTAGE_UNIT, '.5V', null],
        [VOLTAGE_UNIT, '5.V', null],
        [VOLTAGE_UNIT, '', null],
        [VOLTAGE_UNIT, '5A', null],
        [VOLTAGE_UNIT, '-Infinity', -Infinity],
        [UNITS.kelvin!, '5K', 5],
        [UNKNOWN_UNIT, '5m', 0.005],
        [UNKNOWN_UNIT, '5', 5],
        [TIME_UNIT_NO_CUSTOM_FORMAT, '1h', null],
        [TIME_UNIT, '1h 30m', 5400],
        [TIME_UNIT, '-1h 30m', -5400],
        [TIME_UNIT, '1.5H', 5400],
        [TIME_UNIT, '2m 2m', 240],
        [TIME_UNIT, ' 90 ', 90],
        [TIME_UNIT, '1ms', 0.001],
        [TIME_UNIT, '1m30s', null],
        [TIME_UNIT, '30m 1h', null],
        [TIME_UNIT, ' 1h 30m', null],
        [VOLTAGE_UNIT, '12 000.5 mV', 12.0005],
        [VOLTAGE_UNIT, '1 5', null],
        [VOLTAGE_UNIT, '1 .5 V', null]
    ])('%o.parseValue(%j) is %d', (unit, text, value) => {
        expect(unit.parseValue(text)).toBe(value);
    });

    test('a typed value is the number that was typed, whatever its prefix', () => {
        // The expected number is parsed from the same digits with a shifted exponent, so toBe
        // notices even the last binary digit that a multiplication would disturb. The step of 997
        // takes about a thousand samples for each prefix.
        for (let digits = 1; digits < 1_000_000; digits += 997)
            for (const [prefix, exponent] of Object.entries({ u: -6, m: -3, K: 3, M: 6, G: 9 }))
                expect(VOLTAGE_UNIT.parseValue(`${digits / 1000}${prefix}V`)).toBe(Number(`${digits}e${exponent - 3}`));
    });

    test('reads back what formatValue wrote, negative durations included', () => {
        // -5400 is written "-1h 30m" and comes back only if the sign covers both parts; -0.000002
        // takes the way through a prefix, as "-2us".
        for (const value of [-5400, 90_061.5, -1e6, 0.25, -0.000002, 12_345_678.9]) expect(TIME_UNIT.parseValue(TIME_UNIT.formatValue(value))).toBe(value);
    });
});

test('units are found by their stored names only', () => {
    expect(UNITS.ampere).toBe(CURRENT_UNIT);
    expect(UNITS.unkn).toBe(UNKNOWN_UNIT);
    // UNITS has no prototype, so a stored name like this one can't reach an inherited member.
    expect(UNITS.constructor).toBeUndefined();
    expect(Object.keys(UNITS).slice(0, 4)).toEqual(['time', 'volt', 'voltage', 'amp']);
    // 9 decades up to 1e-4, 11 steps from 0.001 to 100 and 8 decades from 1e3 make 28; the ladder
    // for current lacks the 50.
    expect(VOLTAGE_UNIT.units).toHaveLength(28);
    expect(CURRENT_UNIT.units).toHaveLength(27);
});
