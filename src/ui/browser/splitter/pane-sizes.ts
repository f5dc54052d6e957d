/** One child of a splitter. Lengths are along the splitter's axis. */
export interface Pane {
    /** Keeps its pixels; the others share in percent what the fixed ones leave. */
    fixed: boolean;
    /** Keeps its length and takes no part in sharing and dragging. */
    collapsed: boolean;
    /** What the pane asks for: pixels, or percent of the space for shares. */
    ideal: number;
    size: number;
    offset: number;
}

const LEAST_DRAGGED = 50;

const lengthOf = (entry: string): number => parseFloat(entry) || 0;
const isCollapsed = (entry: string): boolean => entry.includes('!');

/**
 * Reads the panes from a sizes text such as "240px|100%". The stored text holds the lengths that the user left; what is
 * collapsed only the given text decides. A pane that was collapsed when the text was stored opens at the mean length.
 */
export function readPanes(given: string, stored: string | undefined): Pane[] {
    const wanted = given.split('|');
    const left = stored ? stored.split('|') : wanted;
    const chosen = left.length === wanted.length ? left : wanted;
    const open = chosen.filter((entry, index) => !isCollapsed(entry) && !isCollapsed(wanted[index])).map(lengthOf);
    const mean = open.length > 0 ? Math.round(open.reduce((sum, length) => sum + length, 0) / open.length) : 0;
    return chosen.map((entry, index) => {
        const collapsed = isCollapsed(wanted[index]);
        let ideal = lengthOf(entry);
        if (collapsed) ideal = lengthOf(wanted[index]);
        else if (isCollapsed(entry)) ideal = mean > 0 ? mean : lengthOf(wanted[index]);
        return { fixed: !entry.includes('%'), collapsed, ideal, size: ideal, offset: 0 };
    });
}

export const panesText = (panes: readonly Pane[]): string =>
    panes.map(pane => `${pane.ideal}${pane.fixed ? (pane.collapsed ? 'px!' : 'px') : '%'}`).join('|');

/** Whether a thumb stands between this pane and the next. A collapsed pane at either end has none. */
export function hasThumb(panes: readonly Pane[], index: number): boolean {
    const isOpen = (pane: Pane) => !pane.collapsed;
    if (index >= panes.length - 1) return false;
    if (isOpen(panes[index])) return panes.slice(index + 1).some(isOpen);
    return isOpen(panes[index + 1]) && panes.slice(0, index).some(isOpen);
}

const sum = (panes: readonly Pane[], value: (pane: Pane) => number): number =>
    panes.reduce((total, pane) => total + value(pane), 0);

/** Gives every pane its whole pixels of the length. Pixels left over go to the first share. */
export function layOutPanes(panes: Pane[], length: number, thumbSize: number): void {
    const open = panes.filter(pane => !pane.collapsed);
    const fixed = open.filter(pane => pane.fixed);
    const shares = open.filter(pane => !pane.fixed);
    const thumbs = panes.filter((_, index) => hasThumb(panes, index)).length;

    let rest = length - thumbs * thumbSize - sum(panes, pane => (pane.collapsed ? pane.size : 0));
    const asked = sum(fixed, pane => pane.ideal);
    const scale = asked <= rest ? 1 : Math.max(0, rest) / Math.max(1, asked);
    for (const pane of fixed) pane.size = Math.floor(pane.ideal * scale);
    rest -= sum(fixed, pane => pane.size);
    const shared = Math.max(0, rest);
    for (const pane of shares) pane.size = Math.floor((pane.ideal * shared) / 100);
    rest -= sum(shares, pane => pane.size);
    const first = shares[0] ?? fixed[0];
    if (first && rest > 0) first.size += rest;

    let offset = 0;
    panes.forEach((pane, index) => {
        pane.offset = offset;
        offset += pane.size + (hasThumb(panes, index) ? thumbSize : 0);
    });
}

/** Moves the thumb after a pane to a position, as far as the panes on both sides keep their least length. */
export function dragThumb(panes: Pane[], thumb: number, position: number): boolean {
    let before = thumb;
    while (before > 0 && panes[before].collapsed) before--;
    // Between them lie collapsed panes and other thumbs.
    const end = ({ offset, size }: Pane) => offset + size;
    position -= end(panes[thumb]) - end(panes[before]);
    const after = panes.findIndex((pane, index) => index > before && !pane.collapsed);
    if (after !== -1) {
        const both = panes[before].size + panes[after].size;
        if (both < 2 * LEAST_DRAGGED) return false;
        const size = Math.min(Math.max(position - panes[before].offset, LEAST_DRAGGED), both - LEAST_DRAGGED);
        panes[before].size = size;
        panes[after].size = both - size;
    }
    const shared = sum(panes, pane => (pane.fixed ? 0 : pane.size));
    for (const pane of panes) {
        if (pane.fixed) pane.ideal = pane.size;
        else if (shared > 0) pane.ideal = (100 * pane.size) / shared;
    }
    return true;
}
