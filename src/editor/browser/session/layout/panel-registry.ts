import type { IJsonTabNode } from 'flexlayout-react';
import type { ComponentType } from 'react';
import type { Project } from '../../../../project/common/project/project.ts';

/** The tab of a panel. Users move it, but don't close it. */
export interface PanelTab {
    name: string;
    /** Stands in stored layouts; the name of the component where none is given. */
    id?: string;
    icon?: string;
    /**
     * Where a layout gets the tab when it lacks it: at the end of the border on that side, or beside the tab of that id. So a new
     * panel appears in projects that were opened before. Without a place, the tab stands only where `default-layouts.ts` names it.
     */
    place?: 'left' | 'right' | 'bottom' | (string & {});
    /** The layouts that get it; only that of the editor where none are given. */
    layouts?: readonly RootLayout[];
    /** For a panel about something that a project may lack: its tab comes and goes with that. */
    isWanted?: (project: Project) => unknown;
}

export type RootLayout = 'rootEditor' | 'rootEditorForZIDI' | 'rootRuntime' | 'rootDockerSimulator';

export interface Panel extends PanelTab {
    id: string;
    component: string;
    View: ComponentType;
}

const panels = new Map<string, Panel>();

/**
 * Adds a panel to the editor. Its tab names it by the component, such as "pages" or "propertiesPanel"; the names stand in stored
 * layouts. The view finds its project by `useEditorSession`.
 */
export function registerPanel(component: string, View: ComponentType, tab: PanelTab): void {
    panels.set(component, { id: component, ...tab, component, View });
}

/** Nothing for the panel of a feature that isn't there: its tab stays empty. */
export const findPanel = (component: string | undefined): Panel | undefined => panels.get(component ?? '');

/** The panels that a layout gets when it lacks them, in the order in which they were registered. */
export const getPlacedPanels = (layout: RootLayout): Panel[] =>
    [...panels.values()].filter(({ place, layouts = ['rootEditor'] }) => place !== undefined && layouts.includes(layout));

export function getPanelTab(id: string): (IJsonTabNode & { id: string }) | undefined {
    const panel = [...panels.values()].find(panel => panel.id === id);
    return panel && { type: 'tab', name: panel.name, id, component: panel.component, enableClose: false, ...(panel.icon && { icon: panel.icon }) };
}
