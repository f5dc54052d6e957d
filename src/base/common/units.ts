/*
 * Builds the shared units once, when the module loads, and hands them out by name: as objects
 * through UNITS and as plain functions through format. Several names may lead to the same
 * instance, such as "volt" and "voltage". Whoever wants another precision has to set it on a
 * clone, since a change to a shared unit shows wherever that unit is used. The name "time" leads
 * to the unit that writes plain seconds; the one that writes "1h 30m" has to be imported directly.
 */
import { TimeUnit } from './time-unit.ts';
import { Unit } from './unit.ts';

/**
 * This also decides which small prefixes are open: "p" stands for 12 digits, so a lower number
 * would close it to the units made here.
 */
const PRECISION = 12;

/**
 * Both ends are included. Each power is parsed from text such as "1e-7", which gives the nearest
 * number without the error of repeated multiplication.
 */
const decades = (from: number, to: number): number[] => Array.from({ length: to - from + 1 }, (_, index) => Number(`1e${from + index}`));

/**
 * The steps have to rise. The decades stop at 1e-4 and go on at 1e3, so that none repeats a step
 * of the written-out middle.
 */
const FINE_STEPS = [...decades(-12, -4), 0.001, 0.005, 0.01, 0.05, 0.1, 0.5, 1, 5, 10, 50, 100, ...decades(3, 10)];
const STEPS = FINE_STEPS.filter(step => step !== 50);

const TIME_OPTIONS = {
    name: 'time',
    unitSymbol: 's',
    color: 'white',
    colorInverse: 'black',
    precision: PRECISION,
    units: [...decades(-12, 0), 10, 60, 600, 3600, 86_400, 604_800, 2_592_000, 31_536_000]
};

/**
 * The constructor copies the options field by field: the two units share the array of steps, but
 * each has its own precision.
 */
export const TIME_UNIT = new TimeUnit(TIME_OPTIONS, { customFormat: true });
export const TIME_UNIT_NO_CUSTOM_FORMAT = new TimeUnit(TIME_OPTIONS, { customFormat: false });

const unit = (name: string, unitSymbol: string, color: string, colorInverse: string, units: readonly number[], writesPrefix = true): Unit =>
    new Unit({ name, unitSymbol, color, colorInverse, units, precision: PRECISION, writesPrefix });

export const VOLTAGE_UNIT = unit('voltage', 'V', '#bb8100', '#bb8100', FINE_STEPS);
export const CURRENT_UNIT = unit('current', 'A', '#C830C8', '#C830C8', STEPS);
export const POWER_UNIT = unit('power', 'W', '#163b42', '#163b42', STEPS);
export const JOULE_UNIT = unit('joule', 'J', '#423b16', '#423b16', STEPS);
export const FREQUENCY_UNIT = unit('frequency', 'Hz', 'white', 'black', decades(-12, 10));
export const SAMPLING_RATE_UNIT = unit('sampling rate', 'S/s', 'white', 'black', decades(-12, 12));
export const DECIBEL_UNIT = unit('decibel', 'dB', 'white', 'black', decades(-12, 12));
const OHM_UNIT = unit('ohm', 'Ω', '#4CAF50', '#2E7D32', FINE_STEPS);
const FARAD_UNIT = unit('farad', 'F', '#1E88E5', '#0D47A1', FINE_STEPS);
/**
 * Without a prefix 1234.5 stays "1234.5°C". Kelvin needs this too, or 5000 would be written "5KK".
 */
export const CELSIUS_UNIT = unit('celsius', '°C', '#EF6C00', '#E65100', [1], false);
export const FAHRENHEIT_UNIT = unit('fahrenheit', '°F', '#EF6C00', '#E65100', [1], false);
export const KELVIN_UNIT = unit('kelvin', 'K', '#EF6C00', '#E65100', [1], false);
/**
 * With an empty symbol a bare number is a complete value, and a single letter behind it is a
 * prefix: "5m" is 0.005.
 */
export const UNKNOWN_UNIT = unit('unknown', '', '#a0a0a0', '#a0a0a0', FINE_STEPS);

/** The units by every name under which stored data may know them. Some callers search it in this order. */
export const UNITS: Readonly<Partial<Record<string, Unit>>> = Object.assign(Object.create(null), {
    time: TIME_UNIT_NO_CUSTOM_FORMAT,
    volt: VOLTAGE_UNIT,
    voltage: VOLTAGE_UNIT,
    amp: CURRENT_UNIT,
    amperage: CURRENT_UNIT,
    ampere: CURRENT_UNIT,
    current: CURRENT_UNIT,
    watt: POWER_UNIT,
    wattage: POWER_UNIT,
    power: POWER_UNIT,
    frequency: FREQUENCY_UNIT,
    'sampling rate': SAMPLING_RATE_UNIT,
    decibel: DECIBEL_UNIT,
    joule: JOULE_UNIT,
    ohm: OHM_UNIT,
    resistance: OHM_UNIT,
    farad: FARAD_UNIT,
    capacitance: FARAD_UNIT,
    celsius: CELSIUS_UNIT,
    fahrenheit: FAHRENHEIT_UNIT,
    kelvin: KELVIN_UNIT,
    unknown: UNKNOWN_UNIT,
    unkn: UNKNOWN_UNIT
});

type Format = (value: number, precision?: number, separator?: string) => string;

/** A formatting function for each name of `UNITS`; scripts of instruments get it as their formatting module. */
export const format: Readonly<Partial<Record<string, Format>>> = Object.fromEntries(
    Object.entries(UNITS).map(([name, unit]): [string, Format] => [name, (...args) => unit!.formatValue(...args)])
);
