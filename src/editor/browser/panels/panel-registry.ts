import type { ComponentType } from 'react';

const panels = new Map<string, ComponentType>();

/**
 * Shows a view in every tab of the editor's layouts that names this component, such as "pages" or "propertiesPanel". The names
 * stand in stored layouts. The view finds its project by `useEditorSession`.
 */
export function registerPanel(component: string, view: ComponentType): void {
    panels.set(component, view);
}

/** Nothing for the panel of a feature that isn't there: its tab stays empty. */
export const findPanel = (component: string | undefined): ComponentType | undefined => panels.get(component ?? '');
