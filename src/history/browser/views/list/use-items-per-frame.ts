import { reaction } from 'mobx';
import { useMemo, useSyncExternalStore } from 'react';
import { isPreviewZoomed } from '../../items/history-item-preview.tsx';
import type { History } from '../../model/history.ts';
import type { HistoryItem } from '../../model/history-item.ts';

interface Frame {
    items: readonly HistoryItem[];
    /** There are newer ones that aren't loaded. */
    hasNewer: boolean;
}

/** Drawing takes this part of the time at most, when rows come without a pause. */
const SHARE = 0.1;
/** So much drawing is done at once before, in milliseconds: whoever talks by hand waits for no frame. */
const AT_ONCE = 300;
/** Nobody waits longer for what is new, however slow the computer is, in milliseconds. */
const LONGEST_PAUSE = 250;

/** Calls back with a frame, and leaves time to whoever makes the rows, such as a script. */
function makePace(): (draw: () => void) => void {
    let left = AT_ONCE;
    let last = performance.now();
    const drawNow = (draw: () => void) =>
        requestAnimationFrame(() => {
            const start = performance.now();
            draw();
            // Style, layout and paint follow in the same frame.
            setTimeout(() => (left -= performance.now() - start));
        });
    return draw => {
        const now = performance.now();
        left = Math.min(AT_ONCE, Math.max(left, -SHARE * LONGEST_PAUSE) + SHARE * (now - last));
        last = now;
        if (left > 0) drawNow(draw);
        else setTimeout(() => drawNow(draw), -left / SHARE);
    };
}

/** The loaded items as of the last frame. Rows may come by the thousand in a second; they are drawn once per frame, or less often. */
export function useItemsPerFrame(history: History): Frame {
    const source = useMemo(() => {
        const read = (): Frame => ({ items: history.items.slice(), hasNewer: history.navigator.hasNewer });
        let frame = read();
        const pace = makePace();
        /** What the reader has scrolled to is drawn at once. */
        const isStreaming = () => !frame.hasNewer && history.items.at(-1) !== frame.items.at(-1);
        const follow = (redraw: () => void) =>
            reaction(
                () => (isPreviewZoomed() ? frame : read()),
                next => {
                    frame = next;
                    redraw();
                },
                { scheduler: draw => (isStreaming() ? pace(draw) : void requestAnimationFrame(draw)), fireImmediately: true }
            );
        return { follow, read: () => frame };
    }, [history]);
    return useSyncExternalStore(source.follow, source.read);
}
