/*
 * Draws the history of some or all instruments, and what was deleted from it, with their tools
 * above. Both sections get their data from a HomeAppStore. Without instruments they share one
 * owner, which lives as long as the page; for given instruments the section holds an owner of its
 * own, loads it once mounted and terminates it when it is replaced or the section goes.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { DeletedHistoryItemsTools, DeletedHistoryItemsView } from '../../../history/browser/views/deleted-history.tsx';
import { HistoryTools } from '../../../history/browser/views/tools/history-tools.tsx';
import { HistoryView } from '../../../history/browser/views/history-view.tsx';
import { ToolbarHeader, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { getAppStore } from './home-app-store.ts';
import './history-section.css';

interface HistorySectionProps {
    /** The instruments; without them, all. */
    oids?: string[];
    /** The list alone. */
    simple?: boolean;
}

/** The history of several instruments. */
export const HistorySection = observer(function HistorySection({ oids, simple }: HistorySectionProps) {
    const appStore = useHomeAppStore(oids);
    return (
        <VerticalHeaderWithBody>
            {!simple && (
                <ToolbarHeader className="history-section-tools">
                    <HistoryTools appStore={appStore} />
                </ToolbarHeader>
            )}
            <HistoryView appStore={appStore} persistId="home/history" showSideBar simple={simple} />
        </VerticalHeaderWithBody>
    );
});

/** Takes another owner when the instruments change, and lets go of one that it alone uses. */
function useHomeAppStore(oids: string[] | undefined) {
    // Compares the ids by content, since the array may be a new one at each render: ['3', '7']
    // gives '3,7'. Undefined and an empty array both give '', and getAppStore returns the shared
    // owner for both.
    const key = oids?.join() ?? '';
    const [held, hold] = useState(() => ({ key, appStore: getAppStore(oids) }));
    // Setting state while rendering makes React render again before it draws the children, so they
    // don't get the owner of the former instruments. The keys are equal then, which ends the
    // repetition.
    if (held.key !== key) hold({ key, appStore: getAppStore(oids) });
    const { appStore } = held;
    // The history is made with loadAtStart off, so it is loaded here. The cleanup still has the
    // owner of its own render and so terminates the former one. The shared owner is spared:
    // getAppStore makes it once and would go on returning it after its end.
    useEffect(() => {
        appStore.history.load();
        return () => {
            if (appStore !== getAppStore()) appStore.onTerminate();
        };
    }, [appStore]);
    return appStore;
}

/** What was deleted from the history of all instruments. */
export function DeletedHistoryItemsSection() {
    // React calls the function without arguments, which gives the shared owner.
    const [appStore] = useState(getAppStore);
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader className="history-section-tools">
                <DeletedHistoryItemsTools appStore={appStore} />
            </ToolbarHeader>
            <DeletedHistoryItemsView appStore={appStore} persistId="home/deleted-history-items" />
        </VerticalHeaderWithBody>
    );
}
