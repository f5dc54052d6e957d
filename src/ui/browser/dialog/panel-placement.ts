import { isNumber, readViewState, writeViewState } from '../view-state.ts';
import type { Size } from '../popover/place.ts';

export interface PanelPlacement {
    left: number;
    top: number;
    width: number;
    height: number;
}

const storageKey = (panelId: string) => `floating-panel/${panelId}`;

/** Stored is a list of one. */
export const savePlacement = (panelId: string, placement: PanelPlacement): void => writeViewState(storageKey(panelId), [placement]);

/** Where a panel opens: at its last place, as far as that is still inside the window, else centred. */
export function placePanel(panelId: string, wanted: { width: number; height?: number | undefined }, window: Size): PanelPlacement {
    const saved = readViewState(storageKey(panelId), Array.isArray, []) as Partial<PanelPlacement>[];
    const numbers = [saved[0]?.left, saved[0]?.top, saved[0]?.width, saved[0]?.height].map(value => parseFloat(String(value)));
    const [left, top, width, height] = numbers as [number, number, number, number];
    if (saved.length === 1 && numbers.every(isNumber)) {
        const inside = (start: number, size: number, limit: number) => Math.max(0, Math.min(start, limit - Math.min(size, limit)));
        return { left: inside(left, width, window.width), top: inside(top, height, window.height), width, height };
    }
    const most = { width: Math.round(window.width * 0.9), height: Math.round(window.height * 0.9) };
    const size = { width: Math.min(most.width, wanted.width), height: Math.min(most.height, wanted.height ?? most.height) };
    return {
        left: Math.round((window.width - size.width) / 2),
        top: Math.round((window.height - size.height) / 2),
        ...size
    };
}

/** As much as the header of a panel is high. */
const STEP = 36;

/** A panel that would hide another one opens a little below and beside it. */
export function stepAside(placement: PanelPlacement, others: readonly PanelPlacement[]): PanelPlacement {
    const isHidden = ({ left, top }: PanelPlacement) => Math.abs(left - placement.left) < STEP && Math.abs(top - placement.top) < STEP;
    if (!others.some(isHidden)) return placement;
    return stepAside({ ...placement, left: placement.left + STEP, top: placement.top + STEP }, others);
}
