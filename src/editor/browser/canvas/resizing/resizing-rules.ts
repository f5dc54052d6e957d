/*
 * Computes on the pin and fix bits without changing its arguments. The toggles for a single bit
 * and for both fixes don't check whether the result is allowed; callers ask canPin or canFix
 * first.
 */
import { FIX_HEIGHT, FIX_WIDTH, PIN_TO_BOTTOM, PIN_TO_LEFT, PIN_TO_RIGHT, PIN_TO_TOP, type Resizing } from '../../../../pages/common/drawing/resize-widget.ts';

/* Which rules of resizing go together. A side can't have a fixed length and both of its ends pinned. */

const ALL_PINS = 15;
const BOTH_FIXES = 3;
const HORIZONTAL = PIN_TO_LEFT | PIN_TO_RIGHT;
const VERTICAL = PIN_TO_TOP | PIN_TO_BOTTOM;

export function canPin({ pinToEdge = 0, fixSize = 0 }: Resizing, pin: number): boolean {
    const isHorizontal = (pin & HORIZONTAL) !== 0;
    // For the left pin this is the right one. Pinning is refused if that is set and the width is
    // fixed.
    const opposite = (isHorizontal ? HORIZONTAL : VERTICAL) & ~pin;
    return (pinToEdge & opposite) === 0 || (fixSize & (isHorizontal ? FIX_WIDTH : FIX_HEIGHT)) === 0;
}

export function canFix({ pinToEdge = 0 }: Resizing, fix: number): boolean {
    const pins = fix === FIX_WIDTH ? HORIZONTAL : VERTICAL;
    return (pinToEdge & pins) !== pins;
}

export const togglePin = ({ pinToEdge = 0, fixSize = 0 }: Resizing, pin: number): Resizing => ({ pinToEdge: pinToEdge ^ pin, fixSize });
export const toggleFix = ({ pinToEdge = 0, fixSize = 0 }: Resizing, fix: number): Resizing => ({ pinToEdge, fixSize: fixSize ^ fix });

/**
 * Pinning all edges drops both fixes, which would contradict it; unpinning leaves the fixes as
 * they are.
 */
export const toggleAllPins = ({ pinToEdge = 0, fixSize = 0 }: Resizing): Resizing =>
    pinToEdge === ALL_PINS ? { pinToEdge: 0, fixSize } : { pinToEdge: ALL_PINS, fixSize: 0 };

export const toggleBothFixes = ({ pinToEdge = 0, fixSize = 0 }: Resizing): Resizing => ({ pinToEdge, fixSize: fixSize === BOTH_FIXES ? 0 : BOTH_FIXES });
