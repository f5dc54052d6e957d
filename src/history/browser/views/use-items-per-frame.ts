import { reaction } from 'mobx';
import { useMemo, useSyncExternalStore } from 'react';
import { isPreviewZoomed } from '../items/history-item-preview.tsx';
import type { History } from '../model/history.ts';
import type { HistoryItem } from '../model/history-item.ts';

interface Frame {
    items: readonly HistoryItem[];
    /** There are newer ones that aren't loaded. */
    hasNewer: boolean;
}

/** The loaded items as of the last frame. Rows may come by the thousand in a second; they are drawn once per frame. */
export function useItemsPerFrame(history: History): Frame {
    const source = useMemo(() => {
        const read = (): Frame => ({ items: history.items.slice(), hasNewer: history.navigator.hasNewer });
        let frame = read();
        const follow = (redraw: () => void) =>
            reaction(
                () => (isPreviewZoomed() ? frame : read()),
                next => {
                    frame = next;
                    redraw();
                },
                { scheduler: requestAnimationFrame, fireImmediately: true }
            );
        return { follow, read: () => frame };
    }, [history]);
    return useSyncExternalStore(source.follow, source.read);
}
