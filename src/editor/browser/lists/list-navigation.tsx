/*
 * Draws one list of project objects as a panel with sorting, search, Add and Delete. `ListView`
 * keeps the sort direction and the search text, `useListTree` wraps the objects in a `TreeAdapter`
 * that reads both from it, and `ProjectTree` draws that adapter. The navigation store holds the
 * selected object and is told which adapter is mounted. Clicks end in `openEditor` unless the
 * caller passes handlers of its own.
 */
import { observer } from 'mobx-react-lite';
import { type ReactNode, useEffect, useMemo } from 'react';
import { canAdd } from '../../../project/common/model/children.ts';
import type { QelNode } from '../../../project/common/model/object-tree.ts';
import type { QelObject } from '../../../project/common/model/qel-object.ts';
import { addItem, getAddItemName } from '../../../project/common/store/items.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import { nothingCalled } from '../../../ui/browser/empty-state/empty-state.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import { ViewText } from '../../../ui/browser/view-state.ts';
import { type EditorSession, useEditorSession } from '../session/editor-session.ts';
import { getEditorComponent } from '../session/editors/editor-registry.ts';
import type { SelectedObjectName } from '../session/navigation/navigation-store.ts';
import { Panel } from '../panels/panel.tsx';
import { ProjectTree, type ProjectTreeProps } from '../trees/project-tree.tsx';
import { TreeAdapter, type TreeOptions } from '../trees/tree-adapter.ts';
import type { SortDirection } from '../trees/tree-rows.ts';
import { SortControl } from './sort-control.tsx';

/**
 * Without a `navigationObject` there is no tree and no Add or Delete; the sort control, the search
 * box and the additional buttons stay.
 */
export interface ListNavigationProps extends Pick<ProjectTreeProps, 'renderItem' | 'onFilesDrop'> {
    /** Names what is remembered of the list. */
    id: string;
    /** The name that assistive technology reads. */
    label: string;
    /** A sentence for while there is nothing: what it is good for, or how one begins. */
    empty: string;
    /** The list of project objects that is shown. */
    navigationObject: QelObject[] | undefined;
    /** Where the navigation store keeps the selected object. */
    selectedObject: SelectedObjectName;
    /** The objects hold others of their kind, which are shown below them. */
    isTree?: boolean | undefined;
    /** False: users look, open and copy only, as they do while the project runs. */
    editable?: boolean | undefined;
    /** False: the list is too short for a search box. */
    searchable?: boolean | undefined;
    /** In place of opening the object's editor, for a while or to stay. */
    onClickItem?: ((object: QelNode) => void) | undefined;
    onDoubleClickItem?: ((object: QelNode) => void) | undefined;
    /** Stand before Add and Delete. */
    additionalButtons?: ReactNode;
    doNotUsePropertyGrid?: boolean | undefined;
}

/** One list of a project, such as its pages: sorted, searched, added to, renamed and deleted from. */
export const ListNavigation = observer(function ListNavigation(props: ListNavigationProps) {
    const { id, label, empty, navigationObject, additionalButtons, renderItem, onFilesDrop, searchable = true, isTree = false } = props;
    const { navigationStore } = useEditorSession();
    const view = useMemo(() => new ListView(id, isTree ? 'Tree' : 'List', searchable), [id, isTree, searchable]);
    const tree = useListTree(props, view);
    // False without a tree, so what depends on it can take both `tree` and `navigationObject` as
    // given.
    const isEditable = tree?.isEditable ?? false;
    // When the tree is replaced, as when the project starts to run, the old one is unmounted
    // before the new one is mounted.
    useEffect(() => {
        if (!tree) return;
        navigationStore.mountPanel(tree);
        return () => navigationStore.unmountPanel(tree);
    }, [tree, navigationStore]);
    const itemName = navigationObject && getAddItemName(navigationObject);
    // Takes the button rather than the event, whose `currentTarget` no longer holds after the wait
    // for `addItem`. If nothing was added, selection and focus stay as they are.
    const add = async (button: HTMLElement) => {
        const added = await addItem(navigationObject!);
        if (!added) return;
        tree!.selectItem(added);
        navigationStore.setSelectedPanel(tree);
        // Uses the tree's own click handler, so `onClickItem` applies to new items too. If the
        // item has no editor, the tree gets the focus, and the keyboard can go on from there.
        if (getEditorComponent(added)) tree!.options.onClick?.(added);
        else button.closest('.panel')!.querySelector<HTMLElement>('[role=tree]')!.focus();
    };
    // An empty tree has two texts: if the list does hold objects, the search has hidden them, and
    // the text comes with a way to clear it; otherwise `empty` is shown.
    return (
        <Panel
            title={
                <>
                    <SortControl direction={view.sortDirection} onDirectionChanged={direction => (view.sortDirection = direction)} />
                    {searchable && (
                        <SearchInput searchText={view.searchText} onChange={event => (view.searchText = event.currentTarget.value)} onClear={() => (view.searchText = '')} />
                    )}
                </>
            }
            buttons={
                <>
                    {additionalButtons}
                    {isEditable && (
                        <>
                            <IconAction icon="material:add" iconSize={16} title={`Add ${itemName ?? 'Item'}...`} enabled={canAdd(navigationObject!)} onClick={({ currentTarget }) => void add(currentTarget)} />
                            <IconAction icon="material:delete" iconSize={16} title="Delete Selected Item" enabled={tree!.canDelete()} onClick={() => tree!.deleteSelection()} />
                        </>
                    )}
                </>
            }
        >
            {tree && (
                <ProjectTree
                    label={label}
                    tree={tree}
                    empty={navigationObject!.length > 0 ? nothingCalled(view.searchText, () => (view.searchText = '')) : empty}
                    renderItem={renderItem}
                    onFilesDrop={onFilesDrop}
                />
            )}
        </Panel>
    );
});

/** How the user looks at a list, in every project. */
class ListView {
    private readonly sort: ViewText;
    private readonly search: ViewText;

    constructor(
        id: string,
        kind: 'List' | 'Tree',
        private readonly isSearchable: boolean
    ) {
        // The kind is part of the key, so a list and a tree with the same id are remembered apart.
        // For the id 'scpi-enums' a list uses 'ListNavigationSortDirectionscpi-enums'.
        this.sort = new ViewText(`${kind}NavigationSortDirection${id}`);
        this.search = new ViewText(`${kind}NavigationSearchText${id}`);
    }

    get sortDirection(): SortDirection {
        // What is remembered is plain text, so anything but the two known directions counts as
        // unsorted.
        const { value } = this.sort;
        return value === 'asc' || value === 'desc' ? value : 'none';
    }

    set sortDirection(direction: SortDirection) {
        this.sort.value = direction;
    }

    /** As it is typed. Blanks around it count for nothing when rows are looked for. */
    get searchText(): string {
        // A list without a search box ignores remembered text, which would hide rows with no box
        // to clear it.
        return this.isSearchable ? this.search.value : '';
    }

    set searchText(text: string) {
        this.search.value = text;
    }
}

function useListTree(props: ListNavigationProps, view: ListView): TreeAdapter | undefined {
    const session = useEditorSession();
    const { navigationObject: root, selectedObject, isTree = false, editable = true, doNotUsePropertyGrid } = props;
    // A running project can't be edited, whatever `editable` says.
    const isEditable = editable && !session.store.runtime;
    // The tree is made anew only when a dependency changes. The click handlers aren't among them:
    // the tree keeps those of the render that made it.
    return useMemo(() => {
        if (!root) return undefined;
        // A flat list ends at level 0, so it shows nothing below its objects; only a tree has
        // branches to close.
        const options = {
            root,
            ...(isTree ? { collapsable: true, closedBranches: rememberClosed(session) } : { maxLevel: 0 }),
            selectedObject: session.navigationStore.selectedObjects[selectedObject],
            isEditable,
            doNotUsePropertyGrid: doNotUsePropertyGrid ?? false,
            onClick: props.onClickItem ?? (object => openEditor(session, object, false)),
            onDoubleClick: props.onDoubleClickItem ?? (object => openEditor(session, object, true)),
            // Getters let the adapter see each new direction and search text. Plain values would
            // stay as they were when the tree was made, since changes inside `view` don't make
            // another.
            get sortDirection() {
                return view.sortDirection;
            },
            get searchText() {
                return view.searchText;
            }
        };
        return new TreeAdapter(options);
    }, [session, view, root, selectedObject, isTree, isEditable, doNotUsePropertyGrid]);
}

/**
 * Closed branches are remembered for each object. One with nothing remembered counts as open.
 */
const rememberClosed = ({ uiState }: EditorSession): TreeOptions['closedBranches'] => ({
    has: object => uiState.getObjectUIState(object, 'tree-state')?.closed === true,
    set: (object, closed) => uiState.updateObjectUIState(object, 'tree-state', { closed })
});

/**
 * The descriptor names the object to open and the place within it, so that object can be another
 * than the one clicked. Without a descriptor nothing happens.
 */
function openEditor({ editorsStore }: EditorSession, object: QelNode, isPermanent: boolean): void {
    const descriptor = getEditorComponent(object);
    if (descriptor) editorsStore.openEditor(descriptor.object, descriptor.subObject, descriptor.params, isPermanent);
}
