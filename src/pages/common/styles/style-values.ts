/*
 * Turns the texts for border, padding, margin and radius into numbers. Bad input doesn't throw:
 * the result carries an error text beside numbers for every side or corner, and unset input gives
 * zeros without an error. Both readers split text in the same way and hold each number to the
 * range from 0 to 255. They differ in how they spread fewer than four numbers.
 */
import { clamp } from '../../../base/common/numbers.ts';

/* The texts in which styles give widths for the sides of a box, and radii for its corners. */

export interface SideWidths {
    top: number;
    right: number;
    bottom: number;
    left: number;
}

/**
 * X is the horizontal radius of a corner and Y the vertical one; they differ only if the text has
 * a slash.
 */
export interface CornerRadii {
    topLeftX: number;
    topLeftY: number;
    topRightX: number;
    topRightY: number;
    bottomLeftX: number;
    bottomLeftY: number;
    bottomRightX: number;
    bottomRightY: number;
}

/**
 * Keeps the table below to real sides. Its row is the number of parts minus one. With three parts
 * the first gives top and left, so '1 2 3' means top 1, right 2, bottom 3, left 1.
 */
type Side = keyof SideWidths;

/** By the number of parts: which sides each part gives, and how messages call it. */
const PARTS: readonly { label: string; sides: readonly Side[] }[][] = [
    [{ label: '', sides: ['top', 'right', 'bottom', 'left'] }],
    [
        { label: 'top/bottom', sides: ['top', 'bottom'] },
        { label: 'right/left', sides: ['right', 'left'] }
    ],
    [
        { label: 'top/left', sides: ['top', 'left'] },
        { label: 'right', sides: ['right'] },
        { label: 'bottom', sides: ['bottom'] }
    ],
    [
        { label: 'top', sides: ['top'] },
        { label: 'right', sides: ['right'] },
        { label: 'bottom', sides: ['bottom'] },
        { label: 'left', sides: ['left'] }
    ]
];

const NOT_A_NUMBER = 'value is not a valid number';
const OUT_OF_RANGE = 'value must be >= 0 && <= 255';

/**
 * Commas separate as well as spaces: '4, 8' gives two parts. Empty text gives one empty part,
 * which later fails as a number.
 */
const splitParts = (text: string): string[] => text.trim().split(/\W+/);
const isSet = (value: unknown): boolean => value !== undefined && value !== null;

function errorOf(value: number): string | null {
    // Has to come before the range: NaN equals nothing, not even itself, and would be reported as
    // out of range.
    if (!Number.isFinite(value)) return NOT_A_NUMBER;
    // Both ends belong to the range: 255 passes, 256 doesn't.
    return clamp(value, 0, 255) === value ? null : OUT_OF_RANGE;
}

/** Reads "4", "4 8", "1 2 3" or "1 2 3 4". Sides that can't be read are 0. */
export function getRect(value: unknown): { rect: SideWidths; error: string | null } {
    const rect: SideWidths = { top: 0, right: 0, bottom: 0, left: 0 };
    if (!isSet(value)) return { rect, error: null };
    if (typeof value !== 'number' && typeof value !== 'string') return { rect, error: 'invalid value type' };
    const numbers = typeof value === 'number' ? [value] : splitParts(value).map(part => parseInt(part, 10));
    // Splitting gives at least one part, so the index can't be negative. Five parts find no row
    // and make the value invalid.
    const parts = PARTS[numbers.length - 1];
    if (!parts) return { rect, error: 'invalid value' };
    let error: string | null = null;
    parts.forEach(({ label, sides }, index) => {
        const problem = errorOf(numbers[index]!);
        // Sides are judged part by part. '10 300' keeps top and bottom at 10, leaves right and
        // left at 0 and reports "right/left". If several parts fail, the last one is named.
        if (problem) error = label ? `"${label}" ${problem}` : problem;
        else for (const side of sides) rect[side] = numbers[index]!;
    });
    return { rect, error };
}

/** Reads "10", "10 20" and so on, with "/" before the vertical radii where they differ. */
export function getRadiusSpec(value: unknown): { spec: CornerRadii; error: string | null } {
    const none = toSpec([0, 0, 0, 0], [0, 0, 0, 0]);
    if (!isSet(value)) return { spec: none, error: null };
    // One number serves all eight radii; if it fails, they are all 0.
    if (typeof value === 'number') {
        const error = errorOf(value);
        return { spec: error ? none : toSpec(Array(4).fill(value), Array(4).fill(value)), error };
    }
    if (typeof value !== 'string') return { spec: none, error: 'invalid value type' };
    const lists = value.trim().split('/').map(readCorners);
    // Without a slash the vertical radii are the horizontal ones. '10 20 / 5' gives 10, 20, 10, 20
    // across and 5 four times down.
    const [horizontal, vertical = horizontal] = lists;
    if (lists.length > 2 || !horizontal || !vertical) return { spec: none, error: 'invalid value' };
    const error = lastError(horizontal);
    return error ? { spec: none, error } : { spec: toSpec(horizontal, vertical), error: lastError(vertical) };
}

/** Top left, top right, bottom right, bottom left. */
function readCorners(text: string): number[] | undefined {
    // Each default can use the names before it, so the order matters: '10 20' gives a = 10, b =
    // 20, then c = a = 10 and d = b = 20. A part that isn't a number is NaN, not missing, and
    // takes no default. A fifth part makes the list unreadable.
    const [a, b = a, c = a, d = b, ...more] = splitParts(text).map(part => parseInt(part, 10)) as [number, ...number[]];
    return more.length ? undefined : [a, b, c, d];
}

const lastError = (values: readonly number[]): string | null => values.map(errorOf).findLast(error => error !== null) ?? null;

/**
 * The input runs clockwise from the top left, so bottom right comes before bottom left. Mixing up
 * the last two names would swap these corners without a type error.
 */
function toSpec(x: readonly number[], y: readonly number[]): CornerRadii {
    const [topLeftX, topRightX, bottomRightX, bottomLeftX] = x as [number, number, number, number];
    const [topLeftY, topRightY, bottomRightY, bottomLeftY] = y as [number, number, number, number];
    return { topLeftX, topLeftY, topRightX, topRightY, bottomLeftX, bottomLeftY, bottomRightX, bottomRightY };
}
