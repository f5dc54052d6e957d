import { observer } from 'mobx-react-lite';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { SelectedObjectName } from '../session/navigation/navigation-store.ts';
import { type PanelTab, registerPanel } from '../session/layout/panel-registry.ts';
import { ListNavigation } from './list-navigation.tsx';

interface ListOf extends PanelTab {
    /** What the list is good for, or how one begins. */
    empty: string | ((project: Project) => string);
    list: (project: Project) => QelObject[] | undefined;
    selectedObject: SelectedObjectName;
}

/** A panel with one list of the project. */
function registerList(component: string, { empty, list, selectedObject, ...tab }: ListOf): void {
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
            />
        );
    });
    registerPanel(component, Panel, tab);
}

registerList('pages', {
    id: 'PAGES',
    name: 'Pages',
    icon: 'svg:pages',
    empty: 'Add a page to put widgets on it.',
    list: project => project.userPages,
    selectedObject: 'selectedUserPageObject'
});
registerList('widgets', {
    id: 'WIDGETS',
    name: 'User Widgets',
    icon: 'svg:user_widgets',
    empty: 'Widgets that you put together once and use on many pages.',
    list: project => project.userWidgets,
    selectedObject: 'selectedUserWidgetObject'
});
registerList('actions', {
    id: 'ACTIONS',
    name: 'User Actions',
    icon: 'material:code',
    empty: ({ projectTypeTraits }) =>
        projectTypeTraits.hasFlowSupport ? 'Flows with a name, which others can call.' : 'C functions that you write in the firmware, for the events of widgets.',
    list: project => project.actions,
    selectedObject: 'selectedActionObject'
});
registerList('fonts', {
    name: 'Fonts',
    icon: 'material:font_download',
    empty: 'Add a font to use it in styles.',
    place: 'right',
    isWanted: project => project.fonts,
    list: project => project.fonts,
    selectedObject: 'selectedFontObject'
});
