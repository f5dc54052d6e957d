import { reaction } from 'mobx';
import { useMemo, useSyncExternalStore } from 'react';
import { isPreviewZoomed } from '../items/history-item-preview.tsx';
import type { History } from '../model/history.ts';
import type { HistoryItem } from '../model/history-item.ts';

/** The loaded items as of the last frame. Rows may come by the thousand in a second; they are drawn once per frame. */
export function useItemsPerFrame(history: History): readonly HistoryItem[] {
    const source = useMemo(() => {
        let items: readonly HistoryItem[] = history.items.slice();
        const follow = (redraw: () => void) =>
            reaction(
                () => (isPreviewZoomed() ? items : history.items.slice()),
                next => {
                    items = next;
                    redraw();
                },
                { scheduler: requestAnimationFrame, fireImmediately: true }
            );
        return { follow, read: () => items };
    }, [history]);
    return useSyncExternalStore(source.follow, source.read);
}
