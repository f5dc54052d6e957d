/*
 * Puts together the page that shows either the shared shortcuts or their groups. One observable
 * flag picks both the toolbar and the body, so the two always belong to the same list. The toolbar
 * buttons get the flag itself and can thus switch the page.
 */
import { observer } from 'mobx-react-lite';
import { Body, ToolbarHeader, VerticalHeaderWithBody } from '../../ui/browser/header/header.tsx';
import { Groups, GroupsToolbarButtons } from './groups-list.tsx';
import { pageGroupsStore as groupsStore, pageShortcutsStore as shortcutsStore, shortcutsOrGroups } from './page-stores.ts';
import { Shortcuts, ShortcutsToolbarButtons } from './shortcuts-list.tsx';
import './shortcuts.css';

/** The page for the shortcuts that instruments share. */
export const ShortcutsAndGroups = observer(function ShortcutsAndGroups() {
    const stores = { shortcutsStore, groupsStore };
    // Reading the box during render is what makes the observer render again when a toolbar button
    // sets it.
    const isShortcuts = shortcutsOrGroups.get();
    return (
        <VerticalHeaderWithBody>
            <ToolbarHeader className="shortcuts-header">
                {isShortcuts ? (
                    <ShortcutsToolbarButtons {...stores} shortcutsOrGroups={shortcutsOrGroups} />
                ) : (
                    <GroupsToolbarButtons groupsStore={groupsStore} shortcutsOrGroups={shortcutsOrGroups} />
                )}
            </ToolbarHeader>
            <Body tabIndex={0}>{isShortcuts ? <Shortcuts {...stores} /> : <Groups {...stores} />}</Body>
        </VerticalHeaderWithBody>
    );
});
