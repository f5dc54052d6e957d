/*
 * Makes the shortcuts known to the rest of the user interface when the module is loaded. It
 * registers a closable tab for the page of shortcuts and groups, and a section that lists the
 * shortcuts an extension brings.
 */
import { registerExtensionSection } from '../../platform/browser/extensions/extension-sections.ts';
import { ClosableTab } from '../../ui/browser/tabs/base-tab.ts';
import { registerTabDefinition } from '../../ui/browser/tabs/tab-registry.ts';
import { getExtensionShortcuts } from '../common/extension-shortcuts.ts';
import { ShortcutsAndGroups } from './shortcuts-and-groups.tsx';
import { Shortcuts } from './shortcuts-list.tsx';

class ShortcutsAndGroupsTab extends ClosableTab {
    readonly id = 'shortcutsAndGroups';
    readonly title = 'Shortcuts and Groups';

    override get icon() {
        return 'material:playlist_play';
    }

    override get category() {
        return 'instrument' as const;
    }

    render() {
        return <ShortcutsAndGroups />;
    }
}

registerTabDefinition({
    id: 'shortcutsAndGroups',
    title: 'Shortcuts and Groups',
    icon: 'material:playlist_play',
    category: 'instrument',
    create: () => new ShortcutsAndGroupsTab()
});

registerExtensionSection({
    title: 'Shortcuts',
    order: 20,
    isOffered: extension => getExtensionShortcuts(extension).length > 0,
    // The store made here has no addShortcut and no groupsStore is passed, so the list comes
    // without edit actions, selection and group column. The map is keyed by id: of two shortcuts
    // with one id, the later would stay.
    render: extension => (
        <Shortcuts
            shortcutsStore={{
                shortcuts: new Map(getExtensionShortcuts(extension).map(shortcut => [shortcut.id, shortcut])),
                isScpiInstrument: extension.commandsProtocol === 'SCPI'
            }}
        />
    )
});
