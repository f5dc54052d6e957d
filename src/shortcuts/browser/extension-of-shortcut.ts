/*
 * Leads from a shortcut back to the extension that defined it, by way of its group name, which
 * consists of a fixed prefix and the extension's key. The lookup of the definition and the text
 * for lists both build on that.
 */
import { extensions } from '../../platform/browser/extensions/extensions.ts';
import { type ExtensionDescriptor, getExtensionTitle } from '../../platform/common/extensions/extension-descriptor.ts';
import { getExtensionShortcuts } from '../common/extension-shortcuts.ts';
import {
    FROM_EXTENSION_GROUP_NAME,
    type IShortcut,
    isExtensionGroup,
    isInstrumentGroup,
    SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX
} from '../common/shortcut.ts';
import type { IGroupsStore } from './stores.ts';

/** The installed extension that a shortcut comes from. */
export function findExtension({ groupName }: Pick<IShortcut, 'groupName'>): ExtensionDescriptor | undefined {
    // What follows the prefix is the key in the map of extensions.
    return isExtensionGroup(groupName) ? extensions.get(groupName.slice(SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX.length)) : undefined;
}

/** The shortcut as its extension defines it. */
export function findDefinition(shortcut: IShortcut): IShortcut | undefined {
    const extension = findExtension(shortcut);
    // The copy has an id of its own, so originalId is compared. Undefined also means that the
    // extension no longer defines it.
    return extension && getExtensionShortcuts(extension).find(({ id }) => id === shortcut.originalId);
}

/** What lists show as the group of a shortcut. */
export function getGroupText({ groupName }: IShortcut, groupsStore: IGroupsStore | undefined): string {
    if (isInstrumentGroup(groupName)) return '';
    if (!isExtensionGroup(groupName)) return groupName;
    // Where groups can be enabled, all extensions share one name.
    if (groupsStore?.isGroupEnabled) return FROM_EXTENSION_GROUP_NAME;
    const extension = findExtension({ groupName });
    // Without the extension there is no title, so the raw group name is shown.
    return extension ? getExtensionTitle(extension) : groupName;
}
