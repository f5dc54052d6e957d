/*
 * Lays out the start page in two columns and decides which sections are there at all. Before the
 * first refresh a loader or a hint fills the page; afterwards the sections stay in place and show
 * their own loaders during later refreshes. Data comes from one ZarboInstrument that the sections
 * share, while the app store serves navigation, history and shortcuts. The left column can outlive
 * the connection, but the right one, with scripts and lists, needs it.
 */
import { observer } from 'mobx-react-lite';
import { useCallback } from 'react';
import type { HistoryItem } from '../../../history/browser/model/history-item.ts';
import type { InstrumentAppStore } from '../../../instrument-tab/browser/instrument-app-store.ts';
import { PAGE_IDS } from '../../../instrument-tab/browser/navigation/navigation-store.ts';
import { ItemContent } from '../../../history/browser/views/list/item-content.tsx';
import { executeShortcut } from '../../../instrument-tab/browser/scripts/execute-shortcut.ts';
import { hasToolbarShortcuts, ShortcutsToolbar } from '../../../instrument-tab/browser/terminal/shortcuts-toolbar.tsx';
import type { IShortcut } from '../../../shortcuts/common/shortcut.ts';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { ErrorBoundary } from '../../../ui/browser/error-boundary.tsx';
import { hasSlots, type ZarboInstrument } from '../zarbo-instrument.ts';
import { FirmwareVersionSection } from './firmware-section.tsx';
import { ListsSection } from './lists-section.tsx';
import { ModulesSection } from './modules-section.tsx';
import { ScriptsSection } from './scripts-section.tsx';
import { Section, SectionLoader } from './section.tsx';
import './start-page.css';

interface StartPageProps {
    appStore: InstrumentAppStore;
    zarboInstrument: ZarboInstrument;
}

/** The whole instrument at a glance, and what should be done with it. While it isn't connected, what was last known. */
export const StartPage = observer(function StartPage({ appStore, zarboInstrument }: StartPageProps) {
    const { instrument, timeOfLastRefresh, latestHistoryItem, mcu, refreshInProgress } = zarboInstrument;
    const { isConnected } = instrument;
    // A time of the last refresh means there is something to show, connected or not. When
    // connected but neither refreshed nor refreshing, the hint to connect would be wrong, so its
    // text is left empty.
    if (!timeOfLastRefresh) return refreshInProgress ? <SectionLoader /> : <EmptyState text={isConnected ? '' : 'Connect the instrument to see its modules, scripts and lists.'} />;
    // What comes while the user looks elsewhere needn't be drawn here too.
    const isShown = appStore.navigationStore.mainNavigationSelectedItem?.id === PAGE_IDS.startPage;
    // The firmware section needs a known version, and the modules need one that hasSlots accepts,
    // so both are absent until the version has been read. Shortcuts depend on the connection, as
    // they are executed on the instrument.
    return (
        <div className="start-page">
            <div className="start-page-column">
                {isConnected && hasToolbarShortcuts(appStore) && <ShortcutsSection appStore={appStore} />}
                {latestHistoryItem && isShown && <LatestHistoryItemSection appStore={appStore} item={latestHistoryItem} />}
                {mcu.firmwareVersion && <FirmwareVersionSection zarboInstrument={zarboInstrument} />}
                {mcu.firmwareVersion && hasSlots(mcu.firmwareVersion) && <ModulesSection zarboInstrument={zarboInstrument} />}
            </div>
            {isConnected && (
                <div className="start-page-column">
                    <ScriptsSection zarboInstrument={zarboInstrument} />
                    <ListsSection zarboInstrument={zarboInstrument} editList={id => void appStore.navigationStore.changeSelectedListId(id)} />
                </div>
            )}
        </div>
    );
});

/**
 * Memoized so that the toolbar gets the same function on each render until the app store changes.
 */
const ShortcutsSection = observer(function ShortcutsSection({ appStore }: { appStore: InstrumentAppStore }) {
    const execute = useCallback((shortcut: IShortcut) => void executeShortcut(appStore, shortcut), [appStore]);
    return (
        <Section title="Shortcuts">
            <ShortcutsToolbar appStore={appStore} executeShortcut={execute} className="start-shortcuts" />
        </Section>
    );
});

/**
 * The key gives each history item a boundary of its own. Without it, an error from drawing one
 * item could leave the fallback standing after a newer item has come.
 */
const LatestHistoryItemSection = ({ appStore, item }: { appStore: InstrumentAppStore; item: HistoryItem }) => (
    <Section title="Latest history event">
        <ErrorBoundary key={item.id} fallback={() => `Error while rendering history item ${item.id}!`}>
            <LatestItems appStore={appStore} item={item} />
        </ErrorBoundary>
    </Section>
);

/** An answer, such as "1", says nothing without its question. */
const LatestItems = observer(function LatestItems({ appStore, item }: { appStore: InstrumentAppStore; item: HistoryItem }) {
    // A missing history becomes an empty array, in which indexOf gives -1 and the lookup of index
    // -2 yields undefined, so the item is drawn alone. An answer at index 0 ends the same way.
    const items = appStore.history?.items ?? [];
    // Looks just one item back: an answer at index 5 is shown with item 4 if that is a request,
    // and alone if something else came between them.
    const before = item.type === 'instrument/answer' ? items[items.indexOf(item) - 1] : undefined;
    return (
        <>
            {before?.type === 'instrument/request' && <ItemContent appStore={appStore} item={before} viewType="chat" />}
            <ItemContent appStore={appStore} item={item} viewType="chat" />
        </>
    );
});
