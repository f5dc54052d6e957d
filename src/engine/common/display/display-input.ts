export interface PointerSample {
    x: number;
    y: number;
    pressed: boolean;
}

/** What the user has done with a display since its last frame. */
export interface DisplayInput {
    readonly pointerEvents: readonly PointerSample[];
    /** Absent when nothing has happened to the wheel. */
    readonly wheel?: { readonly deltaY: number; readonly pressed: boolean };
    /** Codes of keys, or of characters. */
    readonly keysPressed: readonly number[];
}

/** How a display knows the keys that write no character. */
export const DisplayKey = { home: 2, end: 3, backspace: 8, next: 9, enter: 10, previous: 11, up: 17, down: 18, right: 19, left: 20, escape: 27, delete: 127 };
