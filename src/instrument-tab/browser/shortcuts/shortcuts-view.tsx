import { observable } from 'mobx';
import { observer } from 'mobx-react-lite';
import { Groups, GroupsToolbarButtons } from '../../../shortcuts/browser/groups-list.tsx';
import { Shortcuts, ShortcutsToolbarButtons } from '../../../shortcuts/browser/shortcuts-list.tsx';
import type { GroupsStore } from './groups-store.ts';
import type { ShortcutsStore } from './shortcuts-store.ts';

interface InstrumentShortcutsProps {
    shortcutsStore: ShortcutsStore;
    groupsStore: GroupsStore;
}

/** Which of the two lists all instrument tabs of this window show. */
const shortcutsOrGroups = observable.box(true);

/** The body of an instrument tab's item "Shortcuts". */
export const InstrumentShortcuts = observer(function InstrumentShortcuts({ shortcutsStore, groupsStore }: InstrumentShortcutsProps) {
    const List = shortcutsOrGroups.get() ? Shortcuts : Groups;
    return <List shortcutsStore={shortcutsStore} groupsStore={groupsStore} />;
});

/** The buttons that the connection bar shows for it. */
export const InstrumentShortcutsTools = observer(function InstrumentShortcutsTools({ shortcutsStore, groupsStore }: InstrumentShortcutsProps) {
    if (!shortcutsOrGroups.get()) return <GroupsToolbarButtons groupsStore={groupsStore} shortcutsOrGroups={shortcutsOrGroups} />;
    return <ShortcutsToolbarButtons shortcutsStore={shortcutsStore} groupsStore={groupsStore} shortcutsOrGroups={shortcutsOrGroups} />;
});
