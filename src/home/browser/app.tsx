import { observer } from 'mobx-react-lite';
import { useRef } from 'react';
import { Button } from '../../ui/browser/action/button.tsx';
import { AlertDanger } from '../../ui/browser/alert/alert.tsx';
import { ErrorBoundary } from '../../ui/browser/error-boundary.tsx';
import { TabsView } from '../../ui/browser/tab-row/tabs-view.tsx';
import type { ITab } from '../../ui/browser/tabs/tab.ts';
import type { Tabs } from '../../ui/browser/tabs/tabs.ts';
import { container as toasts } from '../../ui/browser/toast/toast.tsx';
import { WorkSession } from './history/work-session.tsx';

/** What a home window shows below its menu: the row of tabs, and the active tab's content. */
export const App = observer(function App({ tabs }: { tabs: Tabs }) {
    return (
        <>
            <header className="app-header">
                <div className="app-tabs">
                    <TabsView tabs={tabs.tabs} moveTab={(from, to) => tabs.moveTab(from, to)} />
                    <WorkSession tabs={tabs} />
                </div>
            </header>
            <TabContents tabs={tabs} />
            {toasts}
        </>
    );
});

/** A tab that was shown once keeps its views while it is hidden; one that was never active costs nothing. */
const TabContents = observer(function TabContents({ tabs }: { tabs: Tabs }) {
    const shown = useRef(new Set<string>()).current;
    if (tabs.activeTab) shown.add(tabs.activeTab.id);
    return tabs.tabs.map(tab => (
        <main key={tab.id} className="app-tab" hidden={tab !== tabs.activeTab} aria-label={tab.titleStr}>
            {shown.has(tab.id) && <ErrorBoundary fallback={(error, retry) => <TabFailure tab={tab} error={error} retry={retry} />}>{tab.render()}</ErrorBoundary>}
        </main>
    ));
});

const TabFailure = ({ tab, error, retry }: { tab: ITab; error: Error; retry: () => void }) => (
    <div className="app-tab-failure">
        <AlertDanger>
            <p>
                “{tab.titleStr}” can't be shown: {error.message}
            </p>
            <Button onClick={retry}>Try Again</Button>
        </AlertDanger>
    </div>
);
