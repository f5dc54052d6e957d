/**
 * The numbers with which the engine works, whatever version it imitates. Callers use those of the version: see
 * `module/version-codes.ts`.
 */
export const Part = {
    main: 0,
    scrollbar: 0x10000,
    indicator: 0x20000,
    knob: 0x30000,
    selected: 0x40000,
    items: 0x50000,
    cursor: 0x60000,
    /** Only 8.4.0 has it. */
    ticks: 0x70000,
    placeholder: 0x80000,
    any: 0xf0000
} as const;

export const State = {
    default: 0,
    checked: 1,
    focused: 2,
    focusKey: 4,
    edited: 8,
    hovered: 16,
    pressed: 32,
    scrolled: 64,
    disabled: 128,
    any: 0xffff
} as const;

export const Flag = {
    hidden: 1,
    clickable: 2,
    clickFocusable: 4,
    checkable: 8,
    scrollable: 0x10,
    scrollElastic: 0x20,
    scrollMomentum: 0x40,
    scrollOne: 0x80,
    scrollChainHor: 0x100,
    scrollChainVer: 0x200,
    scrollOnFocus: 0x400,
    scrollWithArrow: 0x800,
    snappable: 0x1000,
    pressLock: 0x2000,
    eventBubble: 0x4000,
    gestureBubble: 0x8000,
    advHitTest: 0x10000,
    ignoreLayout: 0x20000,
    floating: 0x40000,
    overflowVisible: 0x100000,
    flexInNewTrack: 0x800000
} as const;

const alignsInside = {
    default: 0,
    topLeft: 1,
    topMid: 2,
    topRight: 3,
    bottomLeft: 4,
    bottomMid: 5,
    bottomRight: 6,
    leftMid: 7,
    rightMid: 8,
    center: 9
} as const;

/** Where an object lies in its parent, or outside another one. */
export const Align = {
    ...alignsInside,
    outTopLeft: 10,
    outTopMid: 11,
    outTopRight: 12,
    outBottomLeft: 13,
    outBottomMid: 14,
    outBottomRight: 15,
    outLeftTop: 16,
    outLeftMid: 17,
    outLeftBottom: 18,
    outRightTop: 19,
    outRightMid: 20,
    outRightBottom: 21
} as const;

/** Where a picture lies in a larger widget; from `autoTransform` on it is fitted. */
export const ImageAlign = { ...alignsInside, autoTransform: 10, stretch: 11, tile: 12, contain: 13, cover: 14 } as const;

export const BorderSide = { bottom: 1, top: 2, left: 4, right: 8, full: 15 } as const;
export const Layout = { none: 0, flex: 1, grid: 2 } as const;
export const BaseDirection = { leftToRight: 0, rightToLeft: 1, auto: 2 } as const;
export const Direction = { none: 0, left: 1, right: 2, top: 4, bottom: 8, horizontal: 3, vertical: 12, all: 15 } as const;
/** Where the child comes to rest at which scrolling ends. */
export const ScrollSnap = { none: 0, start: 1, end: 2, center: 3 } as const;
export const ScrollbarMode = { off: 0, on: 1, active: 2, auto: 3 } as const;

/** Flags of a keyframe: by how many points the path of its object is bent. */
export const KeyframeBends = { one: 128, two: 256 } as const;

export const CIRCLE = 0x7fff;
/** The dots per inch that LVGL assumes, from which widgets take their first size. */
export const DPI = 130;

/** Lengths that follow from something else: a share of the parent, or the content. */
const SPECIAL = 2 ** 29;
const MOST_PERCENT = SPECIAL / 2 - 1;
export const CONTENT = SPECIAL | (SPECIAL - 1);
export const LONGEST = SPECIAL - 1;
export const percent = (value: number) => SPECIAL | (value < 0 ? MOST_PERCENT - value : value);
export const isPercent = (length: number) => length >= SPECIAL && length !== CONTENT;
export const percentOf = (length: number) => (length - SPECIAL > MOST_PERCENT ? MOST_PERCENT - (length - SPECIAL) : length - SPECIAL);

/** Resolves a length against the one that it is a share of. */
export const resolveLength = (length: number, whole: number) => (isPercent(length) ? Math.trunc((percentOf(length) * whole) / 100) : length);
