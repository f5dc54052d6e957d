import { observer } from 'mobx-react-lite';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { SelectedObjectName } from '../session/navigation/navigation-store.ts';
import { type PanelTab, registerPanel } from '../session/layout/panel-registry.ts';
import { ListNavigation } from './list-navigation.tsx';

interface ListOf extends PanelTab {
    list: (project: Project) => QelObject[] | undefined;
    selectedObject: SelectedObjectName;
}

/** A panel with one list of the project. */
function registerList(component: string, { list, selectedObject, ...tab }: ListOf): void {
    const Panel = observer(() => {
        const { store } = useEditorSession();
        return <ListNavigation id={component} label={tab.name} navigationObject={list(store.project!)} selectedObject={selectedObject} />;
    });
    registerPanel(component, Panel, tab);
}

registerList('pages', { id: 'PAGES', name: 'Pages', icon: 'svg:pages', list: project => project.userPages, selectedObject: 'selectedUserPageObject' });
registerList('widgets', {
    id: 'WIDGETS',
    name: 'User Widgets',
    icon: 'svg:user_widgets',
    list: project => project.userWidgets,
    selectedObject: 'selectedUserWidgetObject'
});
registerList('actions', { id: 'ACTIONS', name: 'User Actions', icon: 'material:code', list: project => project.actions, selectedObject: 'selectedActionObject' });
registerList('fonts', {
    name: 'Fonts',
    icon: 'material:font_download',
    place: 'right',
    isWanted: project => project.fonts,
    list: project => project.fonts,
    selectedObject: 'selectedFontObject'
});
registerList('lvgl-groups', {
    name: 'Groups',
    icon: 'material:view_compact',
    place: 'right',
    isWanted: project => project.lvglGroups,
    list: project => project.lvglGroups?.groups,
    selectedObject: 'selectedLvglGroupObject'
});
