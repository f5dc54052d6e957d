/*
 * Adds the History tab to the window and draws it. What it shows follows from
 * homeHistoryNavigation.viewDeletedHistory, which other modules change through the navigation's
 * methods. The tab itself changes it in one case: a reaction leads back to the history when the
 * trash has become empty.
 */
import { reaction } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Body, VerticalHeaderWithBody } from '../../../ui/browser/header/header.tsx';
import { ClosableTab } from '../../../ui/browser/tabs/base-tab.ts';
import { registerTabDefinition } from '../../../ui/browser/tabs/tab-registry.ts';
import { DeletedHistoryItemsSection, HistorySection } from './history-section.tsx';
import { getAppStore } from './home-app-store.ts';
import { HISTORY_TAB_ID, homeHistoryNavigation } from './home-history-navigation.ts';

/**
 * Shared by the tab and its definition, so that the two can't differ.
 */
const TITLE = 'History';
const ICON = 'material:history';

class HistoryTab extends ClosableTab {
    /**
     * Navigation opens the tab by this id, so it has to equal that of the definition.
     */
    readonly id = HISTORY_TAB_ID;
    readonly title = TITLE;

    override get icon() {
        return ICON;
    }

    override get category() {
        return 'instrument' as const;
    }

    render() {
        return <HistoryTabContent />;
    }

    /** Leaves the trash once it's empty, also when that happened while another tab was active. */
    protected override activate(): () => void {
        // The count is read only while the trash is shown. When it falls from 1 to 0, the
        // condition turns true and navigateToHistory clears the flag; that makes it false again,
        // and the second run does nothing. The caller gets the function that stops the reaction.
        return reaction(
            () => homeHistoryNavigation.viewDeletedHistory && getAppStore().deletedItemsHistory.deletedCount === 0,
            isEmpty => isEmpty && homeHistoryNavigation.navigateToHistory(),
            { fireImmediately: true }
        );
    }
}

/** The history keeps its place while the trash is shown. */
const HistoryTabContent = observer(function HistoryTabContent() {
    const { viewDeletedHistory } = homeHistoryNavigation;
    // The trash, in contrast, is mounted anew each time it is shown.
    return (
        <VerticalHeaderWithBody>
            <Body visible={!viewDeletedHistory}>
                <HistorySection />
            </Body>
            {viewDeletedHistory && <DeletedHistoryItemsSection />}
        </VerticalHeaderWithBody>
    );
});

registerTabDefinition({ id: HISTORY_TAB_ID, title: TITLE, icon: ICON, category: 'instrument', create: () => new HistoryTab() });
