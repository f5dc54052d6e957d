/*
 * One list view serves three tabs: the pages, the user widgets and the actions of the open
 * project. Each registration passes its own function that picks the objects. The view turns them
 * into list nodes, marks the one in the active editor and hands a click to the navigation store.
 */
import { observer } from 'mobx-react-lite';
import { getLabel, getObjectIcon } from '../../../project/common/model/labels.ts';
import { getId } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { List } from '../../../ui/browser/list/list.tsx';
import { useEditorSession } from '../editor-session.ts';
import { registerPanel } from './panel-registry.ts';

interface Props {
    label: string;
    /**
     * Called while the observer renders, so the observable lists it reads are tracked.
     */
    listOf(project: Project): readonly QelObject[];
}

/** The pages of a project, or other things of one kind: a click opens what has an editor. */
const ObjectList = observer(function ObjectList({ label, listOf }: Props) {
    const { store, navigationStore, editorsStore } = useEditorSession();
    const objects = listOf(store.project!);
    // Undefined without an active editor, and then no row is marked. Rows are compared by
    // identity, not by id.
    const active = editorsStore.activeEditor?.object;
    return (
        <List
            label={label}
            nodes={objects.map(object => ({ id: getId(object), data: object, label: getLabel(object), icon: getObjectIcon(object), selected: object === active }))}
            selectNode={({ data }) => navigationStore.showObjects([data])}
        />
    );
});

registerPanel('pages', () => <ObjectList label="Pages" listOf={project => project.userPages} />);
registerPanel('widgets', () => <ObjectList label="User Widgets" listOf={project => project.userWidgets} />);
registerPanel('actions', () => <ObjectList label="User Actions" listOf={project => project.actions} />);
