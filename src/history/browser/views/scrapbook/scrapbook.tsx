/*
 * Shows kept history items as a grid of thumbnails and takes in new ones by drag and drop. The
 * grid and the tools above it are separate observers that meet in the scrapbook store: the tools
 * write the thumbnail size, and the grid is drawn again from it. A drag carries only an item's id,
 * which useDrop hands to the store together with the item it was dropped on. The frames are the
 * same as in the history list; ownerOf makes them act on the scrapbook's selection instead.
 */
import { observer } from 'mobx-react-lite';
import { type DragEvent, type MouseEvent, useMemo, useRef, useState } from 'react';
import { shownInWindow } from '../../../../platform/browser/messages/window-address.ts';
import { EmptyState } from '../../../../ui/browser/empty-state/empty-state.tsx';
import { Checkbox } from '../../../../ui/browser/property/check-controls.tsx';
import type { HistoryItem } from '../../model/history-item.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { itemsBetween } from '../../model/loaded-items.ts';
import { getScrapbookStore, type ScrapbookStore } from '../../model/scrapbook-store.ts';
import { CLIPBOARD_DATA_TYPE, HistoryItemFrame, type HistoryItemsOwner } from '../list/history-item-frame.tsx';
import { useListCommands } from '../list/use-list-commands.ts';
import './scrapbook.css';

/** Home windows alone have it: others would write over what is kept there. */
export const Scrapbook = ({ appStore }: { appStore: HistoryAppStore }) =>
    shownInWindow ? <EmptyState text="The scrapbook is in the home window." /> : <ScrapbookContent appStore={appStore} />;

/** Keeps history items at hand that were dragged here, as thumbnails. */
const ScrapbookContent = observer(function ScrapbookContent({ appStore }: { appStore: HistoryAppStore }) {
    const store = getScrapbookStore();
    const items = store.items(appStore);
    const grid = useRef<HTMLDivElement>(null);
    // Kept between drawings, as HistoryItemsOwner demands; otherwise moving the size slider would
    // draw each frame anew.
    const owner = useMemo(() => ownerOf(appStore, store), [appStore, store]);
    const { mark, ...drop } = useDrop(items, store);
    // Without isMain, the menu commands reach the scrapbook only while the focus is inside the
    // grid. With nothing focused they are left to a list that is the main one.
    useListCommands(grid, {
        deleteItems: () => store.deleteSelectedHistoryItems(),
        selectAll: () => store.selection.selectItems(store.items(appStore))
    });
    const clearSelection = ({ target }: MouseEvent) => {
        if (!(target as Element).closest('[data-history-item]')) store.selection.selectItems([]);
    };
    // A size of 120 gives columns of 146 pixels, as many as fit, and passes 120px to the style
    // sheet as --thumbnail. The cast below is there because React's style type doesn't know custom
    // properties.
    const size = store.thumbnailSize.value;
    return (
        <div className="vertical-layout">
            <ScrapbookTools appStore={appStore} />
            <div
                ref={grid}
                role="grid"
                aria-label="Scrapbook"
                aria-multiselectable
                tabIndex={0}
                className="scrapbook"
                style={{ gridTemplateColumns: `repeat(auto-fill, ${size + 26}px)`, '--thumbnail': `${size}px` } as object}
                onClick={clearSelection}
                {...drop}
            >
                {items.map(item => (
                    <HistoryItemFrame key={item.id} item={item} owner={owner} />
                ))}
                {items.length === 0 && <EmptyState text="Drag history items here to keep them at hand." />}
                {mark && <div className="scrapbook-mark" style={mark} />}
            </div>
        </div>
    );
});

const ScrapbookTools = observer(function ScrapbookTools({ appStore }: { appStore: HistoryAppStore }) {
    // The slider stores valueAsNumber because the grid adds to the size: the text "120" plus 26
    // would become "12026".
    const { thumbnailSize, showAll } = getScrapbookStore();
    return (
        <div className="scrapbook-tools">
            {appStore.instrument.id !== '0' && (
                <Checkbox checked={showAll.value} onChange={isOn => (showAll.value = isOn)}>
                    Show all instruments
                </Checkbox>
            )}
            <label>
                Thumbnail size
                <input type="range" min={48} max={480} value={thumbnailSize.value} onChange={event => (thumbnailSize.value = event.target.valueAsNumber)} />
            </label>
        </div>
    );
});

/** Where something would be dropped is marked. */
function useDrop(items: readonly HistoryItem[], store: ScrapbookStore) {
    const [mark, setMark] = useState<{ left: number; top: number; height: number }>();
    // The target may be anything inside a thumbnail, so the frame around it is looked up; the
    // result is null over a gap or an empty grid.
    const frameUnder = ({ target }: DragEvent) => (target as Element).closest<HTMLElement>('[data-history-item]');
    return {
        mark,
        onDragOver: (event: DragEvent<HTMLElement>) => {
            // During a drag the browser reveals only the types of the data, not the id, so this is
            // all that can be tested here.
            if (!event.dataTransfer.types.includes(CLIPBOARD_DATA_TYPE)) return;
            // Without this the browser would not allow a drop. The effect below has to be "copy",
            // the only one that the frame permits when the drag starts.
            event.preventDefault();
            event.dataTransfer.dropEffect = 'copy';
            const next = frameUnder(event);
            const frame = next ?? [...event.currentTarget.querySelectorAll<HTMLElement>('[data-history-item]')].at(-1);
            // Over an item the mark stands at its left edge, otherwise at the right edge of the
            // last one: a last frame at 300 with a width of 146 puts it at 446. An empty grid has
            // no frame to measure and gets a fixed place.
            setMark(frame ? { left: frame.offsetLeft + (next ? 0 : frame.offsetWidth), top: frame.offsetTop, height: frame.offsetHeight } : { left: 10, top: 10, height: 100 });
        },
        // Also comes when the pointer passes from one child to another; the next dragover then
        // sets the mark again.
        onDragLeave: () => setMark(undefined),
        onDrop: (event: DragEvent) => {
            setMark(undefined);
            const id = event.dataTransfer.getData(CLIPBOARD_DATA_TYPE);
            if (!id) return;
            event.preventDefault();
            const next = frameUnder(event)?.dataset.historyItem;
            // Dropped beside the items, next is undefined and so is the item found, the case in
            // which the mark stood after the last one.
            void store.insertBeforeItem(items.find(item => item.id === next), id);
        }
    };
}

function ownerOf(appStore: HistoryAppStore, store: ScrapbookStore): HistoryItemsOwner {
    const selectUpTo = (last: HistoryItem) => {
        // The range starts at the first selected item. With nothing selected it starts and ends at
        // the clicked one, and if itemsBetween yields nothing, the clicked item alone is selected.
        const [first = last] = store.selection.items;
        const between = itemsBetween(store.items(appStore), first, last);
        store.selection.selectItems(between.length ? between : [last]);
    };
    // With the view type 'thumbs', frames ignore a request for history items: they stay selectable
    // and show no box for picking.
    return {
        appStore,
        selection: store.selection,
        viewType: 'thumbs',
        selectUpTo,
        // Built each time a menu opens, unlike that of the history list, since the first entry
        // depends on what the history shows at that moment.
        menuFor: item => [
            // The history may show another instrument, session or kind of items.
            ...(appStore.history?.options.store === item.store && appStore.history.filterActivityLogEntry(item)
                ? [{ text: 'Show in History', onClick: () => void appStore.history!.showItem(store.selection.items[0] ?? item) }]
                : []),
            { text: 'Delete', onClick: () => store.deleteSelectedHistoryItems() }
        ]
    };
}
