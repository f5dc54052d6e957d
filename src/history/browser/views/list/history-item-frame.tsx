import { observer } from 'mobx-react-lite';
import { type DragEvent, type MouseEvent, useRef } from 'react';
import { classNames } from '../../../../ui/browser/class-names.ts';
import { ErrorBoundary } from '../../../../ui/browser/error-boundary.tsx';
import { isCommandHeld } from '../../../../ui/browser/keys-and-buttons.ts';
import { type ContextMenuEntry, showContextMenu } from '../../../../ui/browser/menu/context-menu.tsx';
import { activityLogStore } from '../../../common/activity-log-store.ts';
import type { HistoryItem, HistoryItemView } from '../../model/history-item.ts';
import type { HistoryAppStore } from '../../model/history-owner.ts';
import { useFoundMarks } from '../search/use-found-marks.ts';
import { ItemContent } from './item-content.tsx';
import './history-item-frame.css';

/** What is dragged is an item's id in the activity log. */
export const CLIPBOARD_DATA_TYPE = 'application/brivon-history-item';

/** What the owner of a list of items offers for them. It must stay the same object between drawings. */
export interface HistoryItemsOwner {
    readonly appStore: HistoryAppStore;
    readonly selection: { readonly items: readonly HistoryItem[]; selectItems(items: readonly HistoryItem[]): void };
    readonly viewType: HistoryItemView;
    /** Selects all from the first selected item to this one. */
    readonly selectUpTo: (item: HistoryItem) => void;
    /** For the selected items, of which this one was pointed at. */
    readonly menuFor: (item: HistoryItem) => ContextMenuEntry[];
}

interface HistoryItemFrameProps {
    item: HistoryItem;
    owner: HistoryItemsOwner;
    /** Place in a list that draws only some of its rows. */
    index?: number;
    id?: string;
    /** The keys of the list go from here. */
    isCurrent?: boolean;
}

/** Any item in a list: it can be selected, dragged, picked when the owner asks for items, and has a menu. */
export const HistoryItemFrame = observer(function HistoryItemFrame({ item, owner, index, id, isCurrent }: HistoryItemFrameProps) {
    const { appStore, viewType } = owner;
    const frame = useRef<HTMLDivElement>(null);
    useFoundMarks(frame, viewType === 'chat' ? item.foundText : '');
    // What is asked for are items of the history, not of the scrapbook.
    const request = viewType === 'chat' ? appStore.selectHistoryItemsSpecification : undefined;
    if (request?.historyItemType === 'chart' && !item.canBePartOfMultiChart) return <div data-row={index} />;
    const isSelected = !request && item.selected;
    return (
        <div
            ref={frame}
            role="row"
            id={id}
            data-row={index}
            data-history-item={item.id}
            aria-selected={isSelected}
            className={classNames(
                'history-item',
                `history-item-${viewType}`,
                item.temporary && 'history-item-temporary',
                isCurrent && 'history-item-current',
                request && 'history-item-offered'
            )}
            title={item.temporary ? 'Not recorded: it goes when newer ones have come. Select it to store it permanently.' : undefined}
            draggable={!request && item.store === activityLogStore}
            onMouseDown={event => event.shiftKey && !request && !isLink(event) && selectNoText(event)}
            onClick={event => !request && select(event, item, owner)}
            onContextMenu={event => !request && openMenu(event, item, owner)}
            onDragStart={event => startDrag(event, item)}
        >
            {request && <PickBox appStore={appStore} id={item.id} />}
            <div role="gridcell" className="history-item-content" inert={request !== undefined}>
                <ErrorBoundary fallback={() => <div className="history-item-error">Error while rendering history item {item.id}!</div>}>
                    <ItemContent item={item} appStore={appStore} viewType={viewType} />
                </ErrorBoundary>
            </div>
        </div>
    );
});

const PickBox = observer(function PickBox({ appStore, id }: { appStore: HistoryAppStore; id: string }) {
    return (
        <input
            type="checkbox"
            aria-label="Choose this item"
            checked={appStore.isHistoryItemSelected(id)}
            onChange={event => appStore.selectHistoryItem(id, event.target.checked)}
        />
    );
});

/** The browser would select all text up to here. The keys go to the list all the same. */
function selectNoText(event: MouseEvent): void {
    event.preventDefault();
    event.currentTarget.closest<HTMLElement>('[role=grid]')?.focus({ preventScroll: true });
}

const isLink = ({ target }: MouseEvent) => (target as Element).closest('a') !== null;

/** What an item shows over the whole window is no part of the list, though its events come through it. */
const isInside = ({ target, currentTarget }: MouseEvent) => currentTarget.contains(target as Node);

/** The pointer was drawn over a text of the item: that is what the user wants, not the item. */
function isTextSelected({ currentTarget, shiftKey }: MouseEvent): boolean {
    const selection = shiftKey ? null : getSelection();
    return selection?.isCollapsed === false && currentTarget.contains(selection.anchorNode);
}

function select(event: MouseEvent, item: HistoryItem, { selection, selectUpTo }: HistoryItemsOwner): void {
    if (isLink(event) || !isInside(event)) return;
    if (isTextSelected(event)) return;
    const { items } = selection;
    if (isCommandHeld(event)) selection.selectItems(items.includes(item) ? items.filter(other => other !== item) : [...items, item]);
    else if (event.shiftKey) selectUpTo(item);
    else selection.selectItems([item]);
}

function openMenu(event: MouseEvent, item: HistoryItem, { selection, menuFor }: HistoryItemsOwner): void {
    if (!isInside(event)) return;
    if (!selection.items.includes(item)) selection.selectItems([item]);
    showContextMenu(event, menuFor(item));
}

function startDrag(event: DragEvent, item: HistoryItem): void {
    if (event.target instanceof HTMLMediaElement) return;
    event.dataTransfer.effectAllowed = 'copy';
    event.dataTransfer.setData(CLIPBOARD_DATA_TYPE, item.id);
}
