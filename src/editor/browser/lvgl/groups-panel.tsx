/*
 * Shows the groups of a project and, in a second pane, the widgets that the page in the active
 * editor has in the chosen group. The panes don't know each other: they are joined by the
 * selection selectedLvglGroupObject, which the list is given by name and the other pane reads.
 * Choosing a widget goes the other way, into the state of the active editor.
 */
import { observer } from 'mobx-react-lite';
import { getLvglGroupWidgets } from '../../../lvgl-widgets/common/groups/group-members.ts';
import { LVGLGroup } from '../../../lvgl-widgets/common/groups/lvgl-groups.ts';
import { Page } from '../../../pages/common/pages/page.ts';
import { isObjectExists } from '../../../project/common/model/children.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import { DockingLayoutContainer } from '../../../ui/browser/docking/docking-layout-container.tsx';
import { EmptyState } from '../../../ui/browser/empty-state/empty-state.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { ListNavigation } from '../lists/list-navigation.tsx';
import { useEditorSession } from '../session/editor-session.ts';
import { registerPanel } from '../session/layout/panel-registry.ts';
import { ItemLabel } from '../trees/project-tree.tsx';

/** The groups of a project, and what the page in the editor has in the chosen one. */
const GroupsTab = observer(function GroupsTab() {
    const { layoutModels } = useEditorSession();
    // The layout model names its panes; "groups" leads to the list, and any other name to the
    // widgets.
    return <DockingLayoutContainer model={layoutModels.lvglGroups} factory={node => (node.getComponent() === 'groups' ? <Groups /> : <Members />)} />;
});
registerPanel('lvgl-groups', GroupsTab, { name: 'Groups', icon: 'material:view_compact', place: 'right', isWanted: project => project.lvglGroups });

/**
 * A project without groups passes undefined here, as lvglGroups is optional.
 */
const Groups = observer(function Groups() {
    const { store } = useEditorSession();
    return (
        <ListNavigation
            id="lvgl-groups"
            label="Groups"
            empty="Add a group for widgets that are used by keys or an encoder."
            navigationObject={store.project!.lvglGroups?.groups}
            selectedObject="selectedLvglGroupObject"
        />
    );
});

/** In the order in which the focus goes through them. */
const Members = observer(function Members() {
    const { navigationStore, editorsStore } = useEditorSession();
    // The selection can outlast its group, so a deleted one has to be told from one that exists;
    // otherwise the pane would go on with its old name.
    const group = navigationStore.selectedObjects.selectedLvglGroupObject.get();
    // Without an active editor both are undefined, and the test for a page below leads to the
    // hint.
    const { object: page, state } = editorsStore.activeEditor ?? {};
    if (!(group instanceof LVGLGroup) || !isObjectExists(group)) return <EmptyState text="Select a group to see its widgets on the page." />;
    if (!(page instanceof Page)) return <EmptyState text="Open a page to see its widgets of this group." />;
    // What stands in a user widget is found there: on this page, that is chosen.
    const nodes = getLvglGroupWidgets(page, group.name).map(path => ({
        id: path.map(getId).join(),
        widget: path.at(-1)!,
        onPage: path[0]!,
        selected: state?.selectedObjects?.includes(path[0]!)
    }));
    // A path begins with an object of the page and ends with the widget. The label comes from its
    // end and the selection from its start. The id joins the ids of the whole path, so a widget
    // reached by two paths gives two different nodes.
    return (
        <List
            label="Widgets of the group"
            nodes={nodes}
            renderNode={({ widget }) => <ItemLabel object={widget} />}
            selectNode={({ onPage }) => state?.selectObjectsAndEnsureVisible?.([onPage])}
            empty="No widget of this page belongs to the group."
        />
    );
});
