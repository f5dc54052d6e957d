import { observer } from 'mobx-react-lite';
import { type MouseEvent, useEffect, useRef } from 'react';
import { hasVisibleFocus } from '../../ui/browser/docking/panel-focus.ts';
import { TabsView } from '../../ui/browser/tab-row/tabs-view.tsx';
import type { ITab } from '../../ui/browser/tabs/tab.ts';
import type { Tabs } from '../../ui/browser/tabs/tabs.ts';
import { container as toasts } from '../../ui/browser/toast/toast.tsx';
import { ContentView } from './content-view.tsx';
import { WorkSession } from './history/work-session.tsx';

/** What had the focus last in each tab. */
const lastFocused = new WeakMap<ITab, HTMLElement>();

function goOnIn(tab: ITab): void {
    const last = lastFocused.get(tab);
    if (last?.isConnected) last.focus({ preventScroll: true });
    // The tab takes the focus as soon as it has something to show.
    else (document.activeElement as HTMLElement | null)?.blur();
}

/** Whoever points at a tab wants to work in it. Keys that go through the titles stay there. */
function onTitleClick({ target, detail }: MouseEvent, { activeTab }: Tabs): void {
    if (detail > 0 && activeTab && (target as Element).closest('button, [role=tab]')?.role === 'tab') goOnIn(activeTab);
}

/** What a home window shows beside its menu, the row of tabs, and below it: the active tab's content. */
export const App = observer(function App({ tabs }: { tabs: Tabs }) {
    return (
        <>
            <header className="app-header" onClick={event => onTitleClick(event, tabs)}>
                <TabsView tabs={tabs.tabs} moveTab={(from, to) => tabs.moveTab(from, to)} />
                <WorkSession tabs={tabs} />
            </header>
            <TabContents tabs={tabs} />
            {toasts}
        </>
    );
});

let lastKey = 0;

/**
 * A tab that was shown once keeps its views while it is hidden, also when its project is saved under another name; one
 * that was never active costs nothing. The order here is that in which they were shown: an element that is moved with its
 * tab forgets how far it was scrolled.
 */
const TabContents = observer(function TabContents({ tabs: { tabs, activeTab } }: { tabs: Tabs }) {
    const shown = useRef(new Map<ITab, number>()).current;
    if (activeTab && !shown.has(activeTab)) shown.set(activeTab, ++lastKey);
    for (const tab of shown.keys()) if (!tabs.includes(tab)) shown.delete(tab);
    useEffect(() => {
        // The title of the tab that was left may still have the focus.
        if (activeTab && (!hasVisibleFocus() || document.activeElement!.matches('[role=tab][aria-selected=false]'))) goOnIn(activeTab);
    }, [activeTab]);
    return [...shown].map(([tab, key]) => (
        <main key={key} className="app-tab" hidden={tab !== activeTab} aria-label={tab.titleStr} onFocus={event => lastFocused.set(tab, event.target)}>
            <ContentView title={tab.titleStr} content={tab} />
        </main>
    ));
});
