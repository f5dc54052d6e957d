/*
 * Shows an owner's deleted items in a list with a side dock, and the buttons that restore or purge
 * them. The view and its tools are separate components that share no state of their own: both take
 * `deletedItemsHistory` from the same `appStore`, and so agree on selection and count. Both draw
 * nothing while the owner has no such history. The dock, its panels, the search box and the jump
 * button are those of the ordinary history view, given this history instead.
 */
import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { useEffect, useRef, useState } from 'react';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Icon } from '../../../ui/browser/icon/icon.tsx';
import { layoutModels } from '../../../ui/browser/side-dock/layout-models.ts';
import { SideDock2, type SideDockComponent2 } from '../../../ui/browser/side-dock/side-dock.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { DeletedItemsHistory } from '../model/deleted-items-history.ts';
import type { HistoryAppStore } from '../model/history-owner.ts';
import { HistoryListComponent, type MountedHistoryList } from './list/history-list.tsx';
import { HistorySearchBox, JumpToPresent, renderPanel, useDockWidth, useHitsInFront } from './history-view.tsx';
import { useFindKey } from './search/use-find-key.ts';

interface DeletedHistoryItemsViewProps {
    appStore: HistoryAppStore;
    /** Begins the names under which the side dock keeps its state. */
    persistId: string;
}

/** The trash of an owner's history. */
export const DeletedHistoryItemsView = observer(function DeletedHistoryItemsView({ appStore, persistId }: DeletedHistoryItemsViewProps) {
    const { deletedItemsHistory } = appStore;
    // The hooks are in a component of its own, which is mounted only when there is a history, so
    // they can rely on having one.
    return deletedItemsHistory ? <MountedView appStore={appStore} persistId={persistId} history={deletedItemsHistory} /> : null;
});

const MountedView = observer(function MountedView({ appStore, persistId, history }: DeletedHistoryItemsViewProps & { history: DeletedItemsHistory }) {
    // One box for as long as the view is mounted. The list and the jump button both get it, so a
    // change made through one is seen by the other.
    const [jumpToPresentCondition] = useState(() => observable.box(false));
    const list = useRef<MountedHistoryList>(null);
    const dock = useRef<SideDockComponent2>(null);
    const body = useRef<HTMLDivElement>(null);
    useFindKey(body, dock);
    useHitsInFront(history, dock);
    useEffect(() => {
        // A getter, because the ref changes as the list mounts and unmounts: whoever asks gets the
        // list of that moment, or null.
        history.mountedView = {
            get history() {
                return list.current;
            }
        };
        // After unmounting, the history no longer refers to this view. The same happens to the old
        // history when another one takes its place.
        return () => void (history.mountedView = undefined);
    }, [history]);
    return (
        <SideDock2
            ref={dock}
            persistId={`${persistId}/side-dock`}
            width={useDockWidth()}
            layoutModel={layoutModels.getDeletedHistoryViewModel(history.search.searchActive)}
            factory={node => renderPanel(node, appStore, history)}
            header={<HistorySearchBox history={history} />}
        >
            <div ref={body} className="history-view-body">
                <HistoryListComponent ref={list} appStore={appStore} history={history} jumpToPresentCondition={jumpToPresentCondition} />
                <JumpToPresent history={history} condition={jumpToPresentCondition} />
            </div>
        </SideDock2>
    );
});

export const DeletedHistoryItemsTools = observer(function DeletedHistoryItemsTools({ appStore }: { appStore: HistoryAppStore }) {
    const { deletedItemsHistory: history, navigationStore } = appStore;
    if (!history) return null;
    // The count is of the whole trash, whatever is selected. The buttons before it depend on the
    // selection: with at least one item selected they restore or purge just the selection, and
    // with none the single button empties the trash.
    const { deletedCount } = history;
    return (
        <>
            {history.selection.items.length > 0 ? (
                <>
                    <IconAction
                        icon="material:restore"
                        title="Restore selected history items"
                        onClick={() => void tellFailure(() => history.restoreSelectedHistoryItems())}
                    />
                    <IconAction
                        icon="material:delete_forever"
                        color="var(--danger)"
                        title="Purge selected history items"
                        onClick={() => void tellFailure(() => history.deleteSelectedHistoryItems())}
                    />
                </>
            ) : (
                <Button size="small" color="danger" title="Purge all deleted history items" onClick={() => void tellFailure(() => history.emptyTrash())}>
                    <Icon icon="material:delete_forever" size={16} /> Empty Trash
                </Button>
            )}
            <span className="history-tools-count">
                {deletedCount} deleted {deletedCount === 1 ? 'item' : 'items'}
            </span>
            <Button size="small" title="Go back to the terminal" onClick={() => navigationStore.navigateToHistory()}>
                <Icon icon="material:arrow_back" size={16} /> Back
            </Button>
        </>
    );
});
