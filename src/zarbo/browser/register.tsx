/*
 * Adds the start page and its Refresh button to the tabs of instruments that are Zarbo. The
 * registration runs when the module is imported, but a ZarboInstrument is made on first need, when
 * the page or the button is rendered. Both get it through the same lookup, so they share one state
 * for each app store.
 */
import { observer } from 'mobx-react-lite';
import type { InstrumentAppStore } from '../../instrument-tab/browser/instrument-app-store.ts';
import { PAGE_IDS } from '../../instrument-tab/browser/navigation/navigation-store.ts';
import { registerInstrumentPages } from '../../instrument-tab/browser/navigation/pages.ts';
import { ButtonAction } from '../../ui/browser/action/actions.tsx';
import { StartPage } from './page/start-page.tsx';
import { ZarboInstrument } from './zarbo-instrument.ts';

/**
 * Keyed weakly, so an entry here doesn't by itself keep the store of a closed tab in memory.
 */
const opened = new WeakMap<InstrumentAppStore, ZarboInstrument>();

/** One for each open tab, until it closes. */
function getZarboInstrument(appStore: InstrumentAppStore): ZarboInstrument {
    let zarboInstrument = opened.get(appStore);
    if (!zarboInstrument) {
        const created = new ZarboInstrument(appStore);
        opened.set(appStore, (zarboInstrument = created));
        // Ties the lifetime to the tab: the app store owns the cleanup, so callers must not
        // terminate the shared object themselves.
        appStore.own(() => created.terminate());
    }
    return zarboInstrument;
}

/**
 * Refresh is disabled while the instrument is busy, so it can't be started from here on top of
 * other work.
 */
const RefreshButton = observer(function RefreshButton({ appStore }: { appStore: InstrumentAppStore }) {
    if (!appStore.instrument.isConnected) return null;
    const zarboInstrument = getZarboInstrument(appStore);
    return <ButtonAction text="Refresh" title="Refresh" icon="material:refresh" enabled={!zarboInstrument.busy} onClick={() => void zarboInstrument.refresh()} />;
});

registerInstrumentPages({
    order: 10,
    // Other kinds of instruments get an empty array and so no page from here.
    pagesOf: appStore =>
        appStore.instrument.isZarbo
            ? [
                  {
                      id: PAGE_IDS.startPage,
                      icon: 'material:dashboard',
                      title: 'Start Page',
                      renderContent: () => <StartPage appStore={appStore} zarboInstrument={getZarboInstrument(appStore)} />,
                      renderToolbarButtons: () => <RefreshButton appStore={appStore} />
                  }
              ]
            : []
});
