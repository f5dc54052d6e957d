import type { Tabs } from './tabs.ts';

let current: Tabs | undefined;

/** The window's tab set. Views of any area open tabs through it. */
export function getTabs(): Tabs {
    if (!current) throw new Error('The tabs of this window are not loaded yet');
    return current;
}

/** Closes the tab of something that is to go. False: it has changes that the user wants to keep. */
export async function closeTabOf(id: string): Promise<boolean> {
    const tab = current?.findTab(id);
    return tab === undefined || current!.closeTab(tab);
}

export function setTabs(tabs: Tabs): void {
    current = tabs;
}
