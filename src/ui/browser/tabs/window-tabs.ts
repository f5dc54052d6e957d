import type { Tabs } from './tabs.ts';

let current: Tabs | undefined;

/** The window's tab set. Views of any area open tabs through it. */
export function getTabs(): Tabs {
    if (!current) throw new Error('The tabs of this window are not loaded yet');
    return current;
}

export function setTabs(tabs: Tabs): void {
    current = tabs;
}
