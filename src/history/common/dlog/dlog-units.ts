/*
 * Lists the unit codes of data logs and turns a code into a unit of this application. The lookup
 * takes two steps, from the code to a name in KNOWN and from there to the entry in UNITS. A code
 * without a name gets the entry for 'unknown'.
 */
import type { Unit as ValueUnit } from '../../../base/common/unit.ts';
import { UNITS } from '../../../base/common/units.ts';

/** How data logs name units. */
export const Unit = {
    UNIT_UNKNOWN: 255,
    UNIT_NONE: 0,
    UNIT_VOLT: 1,
    UNIT_MILLI_VOLT: 2,
    UNIT_AMPER: 3,
    UNIT_MILLI_AMPER: 4,
    UNIT_MICRO_AMPER: 5,
    UNIT_WATT: 6,
    UNIT_MILLI_WATT: 7,
    UNIT_SECOND: 8,
    UNIT_MILLI_SECOND: 9,
    UNIT_CELSIUS: 10,
    UNIT_RPM: 11,
    UNIT_OHM: 12,
    UNIT_KOHM: 13,
    UNIT_MOHM: 14,
    UNIT_PERCENT: 15,
    UNIT_HERTZ: 16,
    UNIT_MILLI_HERTZ: 17,
    UNIT_KHERTZ: 18,
    UNIT_MHERTZ: 19,
    UNIT_JOULE: 20,
    UNIT_FARAD: 21,
    UNIT_MILLI_FARAD: 22,
    UNIT_MICRO_FARAD: 23,
    UNIT_NANO_FARAD: 24,
    UNIT_PICO_FARAD: 25,
    UNIT_MINUTE: 26,
    UNIT_VOLT_AMPERE: 27,
    UNIT_VOLT_AMPERE_REACTIVE: 28,
    UNIT_DEGREE: 29,
    UNIT_VOLT_PP: 30,
    UNIT_MILLI_VOLT_PP: 31,
    UNIT_AMPER_PP: 32,
    UNIT_MILLI_AMPER_PP: 33,
    UNIT_MICRO_AMPER_PP: 34
} as const;

/**
 * Code 3 gives 'ampere', while 4 has no entry here and so ends as 'unknown'. Each name must be a
 * key of UNITS.
 */
const KNOWN: Readonly<Record<number, string>> = {
    [Unit.UNIT_VOLT]: 'volt',
    [Unit.UNIT_AMPER]: 'ampere',
    [Unit.UNIT_WATT]: 'watt',
    [Unit.UNIT_SECOND]: 'time',
    [Unit.UNIT_JOULE]: 'joule'
};

/** The unit in which values are written. */
export const dlogUnitToBrivonUnit = (code: number): ValueUnit => UNITS[KNOWN[code] ?? 'unknown']!;
