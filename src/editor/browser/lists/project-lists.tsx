import { observer } from 'mobx-react-lite';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { useEditorSession } from '../session/editor-session.ts';
import type { SelectedObjectName } from '../session/navigation/navigation-store.ts';
import { registerPanel } from '../panels/panel-registry.ts';
import { ListNavigation } from './list-navigation.tsx';

/** A panel with one list of the project. */
function registerList(id: string, label: string, selectedObject: SelectedObjectName, listOf: (project: Project) => QelObject[] | undefined): void {
    const Panel = observer(() => {
        const { store } = useEditorSession();
        return <ListNavigation id={id} label={label} navigationObject={listOf(store.project!)} selectedObject={selectedObject} />;
    });
    registerPanel(id, Panel);
}

registerList('pages', 'Pages', 'selectedUserPageObject', project => project.userPages);
registerList('widgets', 'User Widgets', 'selectedUserWidgetObject', project => project.userWidgets);
registerList('actions', 'User Actions', 'selectedActionObject', project => project.actions);
registerList('fonts', 'Fonts', 'selectedFontObject', project => project.fonts);
registerList('lvgl-groups', 'Groups', 'selectedLvglGroupObject', project => project.lvglGroups?.groups);
