/*
 * Shows the groups of shortcuts as a table and offers adding, editing, deleting and, where the
 * store supports it, enabling them. The same components serve different stores: what a store
 * lacks, such as isGroupEnabled, is left out of the table. Groups and shortcuts are tied together
 * by the group's name, while selection goes by id through the shared selectedGroup. Changes go to
 * the groups store, either through GroupDialog or directly from the controls of a row.
 */
import { observer } from 'mobx-react-lite';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { Button } from '../../ui/browser/action/button.tsx';
import { confirmPromise } from '../../ui/browser/dialog/message-box.tsx';
import { showDialog } from '../../ui/browser/dialog/show-dialog.tsx';
import { Table, type TableColumn, type TableRow } from '../../ui/browser/table/table.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { isExtensionGroup, type ShortcutGroup } from '../common/shortcut.ts';
import { GroupDialog } from './group-dialog.tsx';
import { selectedGroup, type ShortcutsOrGroups } from './list-state.ts';
import { shortcuts } from './shortcuts.ts';
import type { IGroupsStore, IShortcutsStore } from './stores.ts';
import './shortcuts.css';

interface GroupsProps {
    shortcutsStore: IShortcutsStore;
    groupsStore: IGroupsStore;
}

/** A list of the groups, with the number of shortcuts that the given store has of each. */
export const Groups = observer(function Groups({ shortcutsStore, groupsStore }: GroupsProps) {
    // Names are kept once per shortcut, not once per group, so that filtering them gives a count:
    // A, B, A makes 2 for A.
    const names = [...shortcutsStore.shortcuts.values()].map(({ groupName }) => groupName);
    // A group without shortcuts still gets a row, with the number 0.
    const rows = [...groupsStore.groups.values()].map(group =>
        createRow(group, names.filter(name => name === group.name).length, groupsStore)
    );
    return (
        <Table
            label="Groups"
            className="shortcut-groups"
            columns={getColumns(groupsStore)}
            rows={[createExtensionsRow(names.filter(isExtensionGroup).length), ...rows]}
            persistId="shortcuts/groups"
            defaultSortColumn="name"
            addedRow={selectedGroup.addedId}
        />
    );
});

/**
 * The names refer to fields of the rows that createRow and createExtensionsRow build, so both
 * sides have to be renamed together. The first column exists only for a store that can tell
 * whether a group is enabled.
 */
const getColumns = ({ isGroupEnabled }: IGroupsStore): TableColumn[] => [
    ...(isGroupEnabled ? [{ name: 'isGroupEnabled', title: '', sortEnabled: true }] : []),
    { name: 'name', title: 'Name', sortEnabled: true },
    { name: 'numShortcuts', title: '# Shortcuts', sortEnabled: true },
    { name: 'actions', title: '' }
];

/** The part of a row that all of them have. */
function createSelectableRow(id: string, name: string, numShortcuts: number) {
    // The row of the extensions takes part in this with its fixed id, though no group of the store
    // stands behind it.
    const selected = id === selectedGroup.id;
    return {
        id,
        className: selected ? `group-${id} selected` : `group-${id}`,
        selected,
        name,
        numShortcuts,
        // A click changes only the shared selection, which other views can read too.
        onClick: () => selectedGroup.select(id)
    };
}

/** Stands for the shortcuts of all extensions. */
const createExtensionsRow = (numShortcuts: number): TableRow =>
    ({
        ...createSelectableRow('__extensions__', '<ZIDI shortcuts>', numShortcuts),
        isGroupEnabled: 1,
        isGroupEnabledComponent: <input type="checkbox" checked disabled readOnly aria-label="Enabled" />
    }) as TableRow;

/**
 * Next to the element for the enabled state, the row carries the state as 0 or 1, a plain value
 * for the sortable column. The row of the extensions has 1 there.
 */
function createRow(group: ShortcutGroup, numShortcuts: number, groupsStore: IGroupsStore): TableRow {
    // Without isGroupEnabled in the store this is false, but then the column isn't there either.
    const isEnabled = groupsStore.isGroupEnabled?.(group) ?? false;
    // The promise of the store goes back to the dialog, so a failed update can be shown there and
    // the typed name isn't lost.
    const edit = () => showDialog(<GroupDialog groupsStore={groupsStore} group={group} callback={edited => groupsStore.updateGroup(edited)} />);
    // No dialog is open here that could show an error, hence tellFailure. The checkbox follows the
    // store and not the click, so it keeps its old state if enabling fails.
    const enable = (enabled: boolean) => void tellFailure(() => groupsStore.enableGroup?.(group, enabled));
    return {
        ...createSelectableRow(group.id, group.name, numShortcuts),
        guard: { id: `shortcuts/group ${group.id} ${group.name}`, name: 'This group' },
        onDoubleClick: edit,
        isGroupEnabled: Number(isEnabled),
        isGroupEnabledComponent: (
            <input type="checkbox" checked={isEnabled} aria-label="Enabled" onChange={event => enable(event.target.checked)} />
        ),
        actionsComponent: (
            <>
                <IconAction icon="material:edit" iconSize={18} title="Edit group" onClick={edit} />
                <IconAction icon="material:delete" iconSize={18} title="Delete group" onClick={() => askToDelete(group, groupsStore)} />
            </>
        )
    } as TableRow;
}

/** The list of an instrument counts none in groups that aren't enabled there, and they would go all the same. */
async function askToDelete(group: ShortcutGroup, store: IGroupsStore): Promise<void> {
    // The match is by name, as shortcuts don't hold the id of their group.
    const hasShortcuts = [...shortcuts.values()].some(({ groupName }) => groupName === group.name);
    // An empty group is still asked about, only without the warning.
    const detail = hasShortcuts ? 'This will delete all the shortcuts belonging to this group!' : undefined;
    // Nothing is deleted unless the user confirms, and a failure of the store is reported.
    if (await confirmPromise('Are you sure?', detail)) await tellFailure(() => store.deleteGroup(group));
}

/**
 * In shortcutsOrGroups, true stands for the list of shortcuts.
 */
interface ToolbarProps {
    groupsStore: IGroupsStore;
    shortcutsOrGroups: ShortcutsOrGroups;
}

/** The controls for the header of a list of groups. */
export function GroupsToolbarButtons({ groupsStore, shortcutsOrGroups }: ToolbarProps) {
    const add = () => {
        // The new group is selected only after the store has added it, using what addGroup
        // answers, because the record from the dialog has no id yet. If adding fails, the
        // selection stays as it was and the error goes to the dialog.
        const callback = async (group: ShortcutGroup) => selectedGroup.selectAdded(await groupsStore.addGroup(group));
        showDialog(<GroupDialog groupsStore={groupsStore} group={{ id: '', name: '' }} callback={callback} />);
    };
    return (
        <>
            <Button color="success" title="Add group" onClick={add}>
                Add Group
            </Button>
            <Button title="Show shortcuts" onClick={() => shortcutsOrGroups.set(true)}>
                Show Shortcuts
            </Button>
        </>
    );
}
