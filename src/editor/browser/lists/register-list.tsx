/*
 * Turns the description of a list into a panel. What the list itself needs goes into a component
 * made here, and the remaining fields go to the panel registry as its tab. The component asks the
 * session for the project whenever it renders, so one registration serves whichever project is
 * open.
 */
import { observer } from 'mobx-react-lite';
import type { ReactNode } from 'react';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { SelectedObjectName } from '../session/navigation/navigation-store.ts';
import { type PanelTab, registerPanel } from '../session/layout/panel-registry.ts';
import { ListNavigation, type ListNavigationProps } from './list-navigation.tsx';

interface ListOf extends PanelTab, Pick<ListNavigationProps, 'renderItem'> {
    /** What the list is good for, or how one begins. */
    empty: string | ((project: Project) => string);
    /**
     * Undefined stands for a project that lacks the collection.
     */
    list: (project: Project) => QelObject[] | undefined;
    selectedObject: SelectedObjectName;
    /** Stand before Add and Delete. */
    additionalButtons?: ReactNode;
}

/** Adds a panel with one list of the project. */
export function registerList(component: string, { empty, list, selectedObject, additionalButtons, renderItem, ...tab }: ListOf): void {
    // Made once for each registration: a component created during rendering would be a new type
    // each time and lose its state. Since list and empty are called inside the observer, changes
    // of what they read draw the panel again.
    const Panel = observer(() => {
        const { store } = useEditorSession();
        const project = store.project!;
        return (
            <ListNavigation
                id={component}
                label={tab.name}
                empty={typeof empty === 'string' ? empty : empty(project)}
                navigationObject={list(project)}
                selectedObject={selectedObject}
                additionalButtons={additionalButtons}
                renderItem={renderItem}
            />
        );
    });
    registerPanel(component, Panel, tab);
}
