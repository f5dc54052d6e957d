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
    /** The last key is still down. */
    readonly isKeyHeld?: boolean;
}

/** All displays know the keys that write no character by LVGL's numbers. */
export { Key as DisplayKey } from '../../../lvgl/common/constants/keys.ts';
