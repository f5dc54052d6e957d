import { objectEqual } from '../../base/common/objects.ts';
import { type IShortcut, isExtensionGroup } from './shortcut.ts';

/**
 * Versions of an extension can be installed side by side, each with an id and copies of its own. Tells whether two
 * shortcuts are such copies of one; a shortcut is one of its own copies.
 */
export function isSameShortcutFromDifferentExtension(a: IShortcut, b: IShortcut): boolean {
    return isExtensionGroup(a.groupName) && isExtensionGroup(b.groupName) && objectEqual(getContent(a), getContent(b));
}

function getContent({ id, originalId, groupName, source, ...content }: IShortcut) {
    return Object.fromEntries(Object.entries(content).filter(([, value]) => value !== null));
}
