/**
 * Whether an element stands where the user works: its tab set is the selected one of the docking layout, or its tab has
 * the focus. What is in no docking layout always does.
 */
export function isInActiveTab(element: Element): boolean {
    const tab = element.closest<HTMLElement>('.flexlayout__tab');
    if (!tab) return true;
    const tabSet = tab.dataset.layoutPath?.replace(/\/[^/]*$/, '');
    const selected = `.flexlayout__tabset-selected[data-layout-path="${tabSet}/tabstrip"]`;
    return tab.contains(document.activeElement) || Boolean(tab.closest('.flexlayout__layout')?.querySelector(selected));
}
