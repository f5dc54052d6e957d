/*
 * Joins shortcuts to instruments by group name, so that each can be listed with its owner; those
 * of extensions are left out.
 */
import { stringCompare } from '../../../base/common/text.ts';
import { instruments } from '../../../instrument/browser/instruments.ts';
import { shortcuts } from '../../../shortcuts/browser/shortcuts.ts';
import { getInstrumentGroup, isExtensionGroup } from '../../../shortcuts/common/shortcut.ts';

/** The shortcuts that the user has made, with what each belongs to. */
export function listShortcuts(): { id: string; name: string; owner: string }[] {
    // Keyed by the group name that belongs to an instrument's id. A shortcut whose group isn't
    // found here is listed under the group itself.
    const ownerOf = new Map([...instruments.values()].map(({ id, name }) => [getInstrumentGroup(id), `instrument "${name}"`]));
    return [...shortcuts.values()]
        .filter(({ groupName }) => !isExtensionGroup(groupName))
        .sort((a, b) => stringCompare(a.name, b.name))
        .map(({ id, name, groupName }) => ({ id, name, owner: ownerOf.get(groupName) ?? `group "${groupName}"` }));
}
