import { HistoryTools } from '../../../history/browser/views/history-tools.tsx';
import { PAGE_IDS } from '../navigation/navigation-store.ts';
import { type InstrumentPage, registerInstrumentPages } from '../navigation/pages.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import { Terminal } from './terminal.tsx';

const terminalPage = (appStore: InstrumentAppStore): InstrumentPage => ({
    id: PAGE_IDS.terminal,
    icon: 'material:navigate_next',
    title: 'Terminal',
    renderContent: () => <Terminal appStore={appStore} showShortcuts showHelp showSideBar />,
    renderToolbarButtons: () => <HistoryTools appStore={appStore} />
});

registerInstrumentPages({ order: 30, pagesOf: appStore => [terminalPage(appStore)] });
