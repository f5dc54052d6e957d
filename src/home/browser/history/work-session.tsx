import { observer } from 'mobx-react-lite';
import { useEffect } from 'react';
import { historySessions } from '../../../history/browser/model/history-sessions.ts';
import { SessionInfo } from '../../../history/browser/views/sessions/session-info.tsx';
import { InstrumentTab } from '../../../instrument-tab/browser/instrument-tab.tsx';
import type { Tabs } from '../../../ui/browser/tabs/tabs.ts';
import { homeTabStore } from '../home-tab/home-tab-store.ts';
import { homeHistoryNavigation } from './home-history-navigation.ts';

const OWNER = { navigationStore: homeHistoryNavigation };

/** The session stands beside the tabs wherever the user works with instruments. */
export const WorkSession = observer(function WorkSession({ tabs: { activeTab } }: { tabs: Tabs }) {
    // Another tab begins with the sessions that there are, not with deleted ones.
    useEffect(() => historySessions.setShowDeleted(false), [activeTab]);
    const isWithInstruments = activeTab?.id === 'home' ? homeTabStore.activePage?.id === 'instruments' : activeTab instanceof InstrumentTab;
    return isWithInstruments ? <SessionInfo appStore={OWNER} /> : null;
});
