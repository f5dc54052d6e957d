import type { Rectangle, WindowPlacement, WishedPlacement } from '../desktop/desktop-window.ts';
import type { SavedWindowState } from '../settings/settings-file.ts';

/** Where the places of windows are kept, by the address of their page. */
export interface SavedWindowStates {
    getWindowState(url: string): SavedWindowState | undefined;
    setWindowState(url: string, state: SavedWindowState): void;
}

const USUAL_SIZE = { width: 1200, height: 900 };
/** Some systems put a title bar above the place of a window: there has to be room for it. */
const TITLE_BAR = 30;

/**
 * Where a window opens: where it was, as long as the display that it was on is still there. Without knowledge of the
 * displays the saved place is taken for granted.
 */
export function restorePlacement(saved: SavedWindowState | undefined, displays: readonly Rectangle[] = []): WishedPlacement {
    const mode = saved?.isFullScreen ? 'fullscreen' : saved?.isMaximized ? 'maximized' : 'normal';
    if (!isPlaced(saved) || (displays.length > 0 && !isSame(findDisplay(saved.bounds, displays), saved.displayBounds))) return { bounds: usualSize(displays[0]), mode };
    const share = saved.isMaximized ? 1 : 0.5;
    const { x, y, width, height } = saved.bounds;
    return { bounds: { x, y, width: Math.max(width, USUAL_SIZE.width * share), height: Math.max(height, USUAL_SIZE.height * share) }, mode };
}

/** The state to keep. `normalBounds` are those of the window when it last was neither maximized, minimized nor full screen. */
export function stateToSave(placement: WindowPlacement, normalBounds: Rectangle, displays: readonly Rectangle[]): SavedWindowState {
    return {
        bounds: normalBounds,
        isMaximized: placement.mode === 'maximized',
        isFullScreen: placement.mode === 'fullscreen',
        displayBounds: findDisplay(placement.bounds, displays) ?? placement.bounds
    };
}

/** Keeps a further window of the same address from covering the first one. At the end of the display it begins anew. */
export function moveAside({ x, y, width, height }: WishedPlacement['bounds'], displays: readonly Rectangle[] = []): WishedPlacement['bounds'] {
    if (x === undefined || y === undefined) return { width, height };
    const display = findDisplay({ x, y, width, height }, displays);
    const next = (place: number, size: number, start = 0, room = Infinity) => {
        const fits = place + TITLE_BAR + size <= start + room;
        return fits || place <= start + TITLE_BAR ? place + TITLE_BAR : start + TITLE_BAR;
    };
    return { x: next(x, width, display?.x, display?.width), y: next(y, height, display?.y, display?.height), width, height };
}

/** The display that shows most of a window, or else the nearest one. */
export function findDisplay(bounds: Rectangle, displays: readonly Rectangle[]): Rectangle | undefined {
    const closeness = (display: Rectangle) => {
        const width = Math.min(bounds.x + bounds.width, display.x + display.width) - Math.max(bounds.x, display.x);
        const height = Math.min(bounds.y + bounds.height, display.y + display.height) - Math.max(bounds.y, display.y);
        return width > 0 && height > 0 ? width * height : Math.min(width, 0) + Math.min(height, 0);
    };
    return displays.toSorted((a, b) => closeness(b) - closeness(a))[0];
}

/** No larger than the display has room. */
function usualSize({ width, height }: Pick<Rectangle, 'width' | 'height'> = { width: Infinity, height: Infinity }) {
    return { width: Math.min(USUAL_SIZE.width, width), height: Math.min(USUAL_SIZE.height, height - TITLE_BAR) };
}

export const centre = ({ width, height }: WishedPlacement['bounds'], display: Rectangle): Rectangle => ({
    x: display.x + Math.round((display.width - width) / 2),
    y: display.y + Math.max(TITLE_BAR, Math.round((display.height - height) / 2)),
    width,
    height
});

/** The settings file is the user's: what stands there may be anything. */
function isPlaced(saved: SavedWindowState | undefined): saved is SavedWindowState {
    return isRectangle(saved?.bounds) && isRectangle(saved?.displayBounds);
}

const isRectangle = (value: Rectangle | undefined) => [value?.x, value?.y, value?.width, value?.height].every(Number.isInteger);

const isSame = (a: Rectangle | undefined, b: Rectangle) => a?.x === b.x && a.y === b.y && a.width === b.width && a.height === b.height;
