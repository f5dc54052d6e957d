import { CONTENT, Flag, isPercent, LONGEST, Part, percent, percentOf, State } from '../constants/codes.ts';
import { isFrom, type LvglVersion } from '../../../project/common/project/settings/lvgl-version.ts';

/** Translates between the numbers that callers of a version use and the engine's own. */
export interface VersionCodes {
    part(code: number): number;
    state(code: number): number;
    stateOut(state: number): number;
    flag(code: number): number;
    /** Lengths and places, also those that are shares or follow from the content. */
    length(value: number): number;
    lengthOut(value: number): number;
    /** How many bytes a coordinate takes in lists. */
    coordinateSize: 2 | 4;
}

const STATES_MOVED = 0x1fc;
const USER_STATES = 0xf000;

/** 9.5.0 has moved most states by two bits. */
const states = (version: LvglVersion) =>
    isFrom(version, '9.5.0')
        ? {
              state: (code: number) => (code === State.any ? code : ((code & STATES_MOVED) >> 2) | ((code & 0x200) >> 2) | (code & USER_STATES)),
              stateOut: (state: number) => ((state & 0xff) << 2) | (state & USER_STATES)
          }
        : { state: (code: number) => code, stateOut: (state: number) => state };

const TYPE_BITS_8 = 0x6000;
const SPECIAL_8 = 0x2000;
const CONTENT_8 = 2001;
const LONGEST_8 = 0x1fff;
const GRID_VALUES = 102;

function length8(value: number): number {
    if (value >= 0 && (value & TYPE_BITS_8) === SPECIAL_8) {
        const plain = value & ~TYPE_BITS_8;
        return plain === CONTENT_8 ? CONTENT : percent(plain > 1000 ? 1000 - plain : plain);
    }
    return value > LONGEST_8 - GRID_VALUES && value <= LONGEST_8 ? LONGEST - LONGEST_8 + value : value;
}

function length8Out(value: number): number {
    if (value === CONTENT) return SPECIAL_8 | CONTENT_8;
    if (!isPercent(value)) return Math.min(value, LONGEST_8);
    const share = percentOf(value);
    return SPECIAL_8 | (share < 0 ? 1000 - share : share);
}

const OVERFLOW_VISIBLE_8 = 0x80000;
const CURSOR_8 = Part.ticks;
const TICKS_8 = Part.cursor;

const NEW_TRACK_9_2 = 0x200000;
/** 9.2.2 and 9.3.0 begin a track of a flex layout with another flag. */
const flags9 = (version: LvglVersion) => (code: number) =>
    !isFrom(version, '9.4.0') && code & NEW_TRACK_9_2 ? (code & ~NEW_TRACK_9_2) | Flag.flexInNewTrack : code;

export function codesOf(version: LvglVersion): VersionCodes {
    if (isFrom(version, '9.2.2')) {
        const same = (value: number) => value;
        return { part: same, ...states(version), flag: flags9(version), length: same, lengthOut: same, coordinateSize: 4 };
    }
    return {
        part: code => (code === CURSOR_8 ? Part.cursor : code === TICKS_8 ? Part.ticks : code),
        ...states(version),
        flag: code => (code & OVERFLOW_VISIBLE_8 ? (code & ~OVERFLOW_VISIBLE_8) | Flag.overflowVisible : code),
        length: length8,
        lengthOut: length8Out,
        coordinateSize: 2
    };
}
