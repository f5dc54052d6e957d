import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { TabsView } from '../../ui/browser/tab-row/tabs-view.tsx';
import type { Tabs } from '../../ui/browser/tabs/tabs.ts';
import { container as toasts } from '../../ui/browser/toast/toast.tsx';
import { ContentView } from './content-view.tsx';
import { WorkSession } from './history/work-session.tsx';

/** What a home window shows beside its menu, the row of tabs, and below it: the active tab's content. */
export const App = observer(function App({ tabs }: { tabs: Tabs }) {
    return (
        <>
            <header className="app-header">
                <TabsView tabs={tabs.tabs} moveTab={(from, to) => tabs.moveTab(from, to)} />
                <WorkSession tabs={tabs} />
            </header>
            <TabContents tabs={tabs} />
            {toasts}
        </>
    );
});

/**
 * A tab that was shown once keeps its views while it is hidden; one that was never active costs nothing. The order here
 * stays when tabs are moved, because an element that is moved forgets how far it was scrolled.
 */
const TabContents = observer(function TabContents({ tabs }: { tabs: Tabs }) {
    const shown = useRef(new Set<string>()).current;
    if (tabs.activeTab) shown.add(tabs.activeTab.id);
    const inSteadyOrder = tabs.tabs.toSorted((a, b) => (a.id < b.id ? -1 : 1));
    return inSteadyOrder.map(tab => (
        <main key={tab.id} className="app-tab" hidden={tab !== tabs.activeTab} aria-label={tab.titleStr}>
            {shown.has(tab.id) && <ContentView title={tab.titleStr} content={tab} />}
        </main>
    ));
});
