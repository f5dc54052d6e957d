import { isSameShortcutFromDifferentExtension } from '../common/is-same-shortcut-from-different-extension.ts';
import { type IShortcut, isExtensionGroup } from '../common/shortcut.ts';
import { showExtensionShortcuts } from './list-state.ts';
import type { IGroupsStore, IShortcutsStore } from './stores.ts';

/**
 * The shortcuts that stand in one row each: where there are groups, copies that several versions of an extension bring
 * stand in a row together.
 */
export function getShortcutRuns({ shortcuts }: IShortcutsStore, groupsStore: IGroupsStore | undefined): IShortcut[][] {
    const isShown = ({ groupName }: IShortcut) => !groupsStore || showExtensionShortcuts.value || !isExtensionGroup(groupName);
    const runs: IShortcut[][] = [];
    for (const shortcut of sortByName([...shortcuts.values()].filter(isShown))) {
        const run = runs.at(-1);
        if (groupsStore && run && isSameShortcutFromDifferentExtension(run[0]!, shortcut)) run.push(shortcut);
        else runs.push([shortcut]);
    }
    return runs;
}

function sortByName(shortcuts: IShortcut[]): IShortcut[] {
    const named = shortcuts.map(shortcut => ({ shortcut, key: shortcut.name.toLowerCase() }));
    return named.sort((a, b) => (a.key < b.key ? -1 : a.key > b.key ? 1 : 0)).map(({ shortcut }) => shortcut);
}
