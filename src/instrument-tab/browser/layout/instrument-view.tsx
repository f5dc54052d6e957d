/*
 * Lays out an instrument's tab: a connection error if there is one, the app bar, and below them
 * the menu beside the page bodies. The navigation store is the one source for the pages and the
 * selected page; the bar, the menu and the bodies all get the same selection from here. A choice
 * in the menu goes back to that store, and the new selection then comes down through a redraw.
 */
import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { AlertDanger } from '../../../ui/browser/alert/alert.tsx';
import { Body, HorizontalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentAppStore } from '../instrument-app-store.ts';
import type { InstrumentPage } from '../navigation/pages.ts';
import { AppBar } from './app-bar.tsx';
import { Navigation } from './navigation.tsx';
import { useFirstFocus } from './use-first-focus.ts';
import './instrument-view.css';

/** All of an instrument's tab: its connection above, its pages below. */
export const InstrumentView = observer(function InstrumentView({ appStore, isActive }: { appStore: InstrumentAppStore; isActive: boolean }) {
    const { navigationStore, instrument } = appStore;
    const view = useRef<HTMLDivElement>(null);
    const selected = navigationStore.mainNavigationSelectedItem;
    // The connection state and the page id are passed as values because the hook sets the focus
    // again when one of them, or `isActive`, changes.
    useFirstFocus(view, isActive, instrument.connection.state, selected?.id);
    const items = navigationStore.navigationItems;
    return (
        <div ref={view} className="vertical-layout">
            <ConnectionError appStore={appStore} />
            <AppBar appStore={appStore} page={selected} />
            <HorizontalHeaderWithBody>
                <Navigation items={items} selected={selected} onChoose={item => void navigationStore.changeMainNavigationSelectedItem(item)} />
                <PageBodies items={items} selected={selected} />
            </HorizontalHeaderWithBody>
        </div>
    );
});

const ConnectionError = observer(function ConnectionError({ appStore }: { appStore: InstrumentAppStore }) {
    const { connection } = appStore.instrument;
    if (!connection.error) return null;
    return (
        <AlertDanger className="instrument-view-error" onDismiss={() => void tellFailure(() => connection.dismissError())}>
            {connection.error}
        </AlertDanger>
    );
});

/** A page that was shown once keeps its views while it is hidden; one that was never shown costs nothing. */
const PageBodies = observer(function PageBodies({ items, selected }: { items: readonly InstrumentPage[]; selected: InstrumentPage | undefined }) {
    // The set lives as long as this component and is changed while drawing. It needs no state of
    // its own, since it grows only when `selected` changes, which causes a redraw anyway.
    const shown = useRef(new Set<string>()).current;
    // Added before the filter below, or a page chosen for the first time would be missing from
    // this very draw. After going from page A to page B the set holds both: A is drawn hidden, B
    // visible, and a page C not at all.
    if (selected) shown.add(selected.id);
    return items
        .filter(({ id }) => shown.has(id))
        .map(item => (
            <Body key={item.id} visible={item.id === selected?.id} className="instrument-page">
                {item.renderContent()}
            </Body>
        ));
});
