/*
 * Adds the page "Shortcuts" to those of an instrument tab; its content and its toolbar buttons get
 * the same two stores, so that both act on the same instrument.
 */
import { registerInstrumentPages } from '../navigation/pages.ts';
import { InstrumentShortcuts, InstrumentShortcutsTools } from './shortcuts-view.tsx';

registerInstrumentPages({
    order: 60,
    pagesOf: ({ shortcutsStore, groupsStore }) => [
        {
            id: 'shortcutsAndGroups',
            icon: 'material:playlist_play',
            title: 'Shortcuts',
            renderContent: () => <InstrumentShortcuts shortcutsStore={shortcutsStore} groupsStore={groupsStore} />,
            renderToolbarButtons: () => <InstrumentShortcutsTools shortcutsStore={shortcutsStore} groupsStore={groupsStore} />
        }
    ]
});
