/*
 * Registers the terminal and the page of deleted history items as soon as the module is loaded, so
 * it has to be imported for its effect. The pages are made per app store, and each passes that
 * store on to its content and its toolbar buttons.
 */
import { DeletedHistoryItemsTools, DeletedHistoryItemsView } from '../../../history/browser/views/deleted-history.tsx';
import { HistoryTools } from '../../../history/browser/views/tools/history-tools.tsx';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { PAGE_IDS } from '../navigation/navigation-store.ts';
import { type InstrumentPage, registerInstrumentPages } from '../navigation/pages.ts';
import { Terminal } from './terminal.tsx';

const terminalPage = (appStore: InstrumentAppStore): InstrumentPage => ({
    id: PAGE_IDS.terminal,
    icon: 'material:navigate_next',
    title: 'Terminal',
    renderContent: () => <Terminal appStore={appStore} showShortcuts showHelp showSideBar />,
    renderToolbarButtons: () => <HistoryTools appStore={appStore} />
});

const trashPage = (appStore: InstrumentAppStore): InstrumentPage => ({
    id: PAGE_IDS.deletedHistoryItems,
    icon: 'material:delete',
    title: 'Deleted Items',
    position: 'hidden',
    renderContent: () => <DeletedHistoryItemsView appStore={appStore} persistId="instrument/window/deleted-history-items" />,
    renderToolbarButtons: () => <DeletedHistoryItemsTools appStore={appStore} />
});

// `pagesOf` is a function because no app store exists at this point; both pages are built when one
// is handed in.
registerInstrumentPages({ order: 30, pagesOf: appStore => [terminalPage(appStore), trashPage(appStore)] });
