/*
 * Reads the breakpoint state from the project's UI store when it is called and turns it into menu
 * entries, whose click handlers pass the component back to that store.
 */
import type { MenuEntry } from '../../../ui/common/menu-entry.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import { hasFlowSupport } from '../../../project/common/project/project-types.ts';
import { getProjectStore } from '../../../project/common/store/get-project-store.ts';
import type { Component } from './component.ts';

/** Puts what can be done with the component's breakpoint at the front of a menu. */
export function addBreakpointMenuItems(component: Component, menuItems: MenuEntry[]): void {
    const uiState = getProjectStore(component).uiStateStore;
    // Only an explicit false excludes a class; one that leaves isFlowExecutableComponent undefined
    // still gets the entries.
    if (!uiState || getClassInfo(component).isFlowExecutableComponent === false || !hasFlowSupport(component)) return;
    const entries: MenuEntry[] = [];
    if (!uiState.isBreakpointAddedForComponent(component))
        entries.push({ text: 'Add Breakpoint', onClick: () => uiState.addBreakpoint(component) });
    else {
        entries.push({ text: 'Remove Breakpoint', onClick: () => uiState.removeBreakpoint(component) });
        if (uiState.isBreakpointEnabledForComponent(component))
            entries.push({ text: 'Disable Breakpoint', onClick: () => uiState.disableBreakpoint(component) });
        else entries.push({ text: 'Enable Breakpoint', onClick: () => uiState.enableBreakpoint(component) });
    }
    // An empty menu gets no separator, as nothing would follow it.
    if (menuItems.length) entries.push('separator');
    // Changes the caller's array in place and keeps the order: Remove, Disable, separator, then
    // the earlier items.
    menuItems.unshift(...entries);
}
