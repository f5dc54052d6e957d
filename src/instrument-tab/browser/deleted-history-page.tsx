/*
 * Registers a hidden page for deleted history items as soon as the module is loaded. Its content
 * and its toolbar buttons get the same `appStore`, so both belong to the same instrument.
 */
import { DeletedHistoryItemsTools, DeletedHistoryItemsView } from '../../history/browser/views/deleted-history.tsx';
import { PAGE_IDS } from './navigation/navigation-store.ts';
import { registerInstrumentPages } from './navigation/pages.ts';

registerInstrumentPages({
    order: 40,
    pagesOf: appStore => [
        {
            id: PAGE_IDS.deletedHistoryItems,
            icon: 'material:delete',
            title: 'Deleted Items',
            position: 'hidden',
            renderContent: () => <DeletedHistoryItemsView appStore={appStore} persistId="instrument/window/deleted-history-items" />,
            renderToolbarButtons: () => <DeletedHistoryItemsTools appStore={appStore} />
        }
    ]
});
