/*
 * Shows shortcuts as a table, with the toolbar buttons that belong to it. Shortcuts are first
 * grouped into runs, and each run becomes one row built from its first shortcut. Whether the store
 * has addShortcut decides if the list can be edited: without it there are no actions, no selection
 * and no button for adding. Edits and deletions go back to the store, and the selection is kept in
 * state shared by lists of this kind.
 */
import { observer } from 'mobx-react-lite';
import { getExtensionTitle } from '../../platform/common/extensions/extension-descriptor.ts';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { Button } from '../../ui/browser/action/button.tsx';
import { confirmPromise } from '../../ui/browser/dialog/message-box.tsx';
import { Icon } from '../../ui/browser/icon/icon.tsx';
import { Checkbox } from '../../ui/browser/property/check-controls.tsx';
import { Table, type TableColumn, type TableRow } from '../../ui/browser/table/table.tsx';
import { tellFailure } from '../../ui/browser/toast/tell-failure.ts';
import { getActionTypeLabel, getShortcutChanges, type IShortcut } from '../common/shortcut.ts';
import { DEFAULT_TOOLBAR_BUTTON_COLOR } from '../common/toolbar-button-colors.ts';
import { findExtension, getGroupText } from './extension-of-shortcut.ts';
import { Keybinding } from './keybinding.tsx';
import { selectedShortcut, showExtensionShortcuts, type ShortcutsOrGroups } from './list-state.ts';
import { showShortcutDialog } from './shortcut-dialog.tsx';
import { getShortcutRuns } from './shortcut-rows.ts';
import type { IGroupsStore, IShortcutsStore } from './stores.ts';
import './shortcuts.css';

interface ShortcutsProps {
    shortcutsStore: IShortcutsStore;
    groupsStore?: IGroupsStore | undefined;
}

/** A list of shortcuts. They can be changed where the store can add some. */
export const Shortcuts = observer(function Shortcuts({ shortcutsStore, groupsStore }: ShortcutsProps) {
    // Built anew at each render, so changes in the observable shortcuts, the selection or the
    // extension filter show up at once.
    const rows = getShortcutRuns(shortcutsStore, groupsStore).map(run => createRow(run, shortcutsStore, groupsStore));
    return (
        <Table
            label="Shortcuts"
            className="shortcuts"
            columns={getColumns(shortcutsStore, groupsStore)}
            rows={rows}
            empty="There are no shortcuts yet. One sends commands or runs a script at the press of a key or button."
            persistId="shortcuts/shortcuts"
            defaultSortColumn="name"
            addedRow={selectedShortcut.addedId}
        />
    );
});

/**
 * The names must match the keys that createRow fills, since they connect a column with its cells.
 * The group column needs a groupsStore, and the actions column a store that can add.
 */
function getColumns({ addShortcut }: IShortcutsStore, groupsStore: IGroupsStore | undefined): TableColumn[] {
    const sorted = (name: string, title = '') => ({ name, title, sortEnabled: true });
    return [
        sorted('color'),
        sorted('name', 'Name'),
        ...(groupsStore ? [sorted('group', showExtensionShortcuts.value ? 'Group / Extension' : 'Group')] : []),
        sorted('keybinding', 'Keybinding'),
        sorted('action', 'Action'),
        sorted('confirmation', 'Confirmation'),
        sorted('toolbar', 'Show in Shortcuts bar'),
        sorted('toolbarPosition', 'Shortcuts bar position'),
        ...(addShortcut ? [{ name: 'actions', title: '' }] : [])
    ];
}

/** What is done to a row is done to its first shortcut; the store knows what becomes of the copies. */
function createRow(run: IShortcut[], shortcutsStore: IShortcutsStore, groupsStore: IGroupsStore | undefined): TableRow {
    // A run is never empty, because getShortcutRuns starts each one with a shortcut.
    const shortcut = run[0]!;
    const { id, name, keybinding, action, requiresConfirmation, showInToolbar, toolbarButtonPosition } = shortcut;
    // A color that is stored for a hidden button is not shown.
    const color = showInToolbar ? (shortcut.toolbarButtonColor ?? DEFAULT_TOOLBAR_BUTTON_COLOR) : 'transparent';
    // Titles are collected only for rows that stand for several copies. A single shortcut gets its
    // text from getGroupText.
    const extensionTitles = run.length > 1 ? getExtensionTitles(run) : undefined;
    // Only what differs between the shortcut and the edited record goes to the store. This matters
    // for copies: a store that passes the changes on to them does not overwrite fields the user
    // left alone.
    const edit = () => showShortcutDialog(shortcutsStore, groupsStore, shortcut, edited => shortcutsStore.updateShortcut?.(getShortcutChanges(shortcut, edited)));
    const row = {
        id,
        className: `shortcut-${id}`,
        guard: { id: `shortcuts/shortcut ${id} ${name}`, name: 'This shortcut' },
        color,
        colorComponent: <span className="shortcut-color" style={{ backgroundColor: color }} />,
        name,
        group: extensionTitles?.join(',') ?? getGroupText(shortcut, groupsStore),
        ...(extensionTitles && { groupComponent: extensionTitles.map(title => <div key={title}>{title}</div>) }),
        keybinding: keybinding || '',
        keybindingComponent: <Keybinding keybinding={keybinding} />,
        action: getActionTypeLabel(action.type),
        confirmation: Number(requiresConfirmation),
        confirmationComponent: requiresConfirmation && <Check />,
        toolbar: Number(showInToolbar),
        toolbarComponent: showInToolbar && <Check />,
        toolbarPosition: toolbarButtonPosition
    };
    // A list that cannot be edited ends here, with neither click handlers nor the mark of the
    // selection.
    if (!shortcutsStore.addShortcut) return row;
    const selected = id === selectedShortcut.id;
    return {
        ...row,
        className: selected ? `${row.className} selected` : row.className,
        selected,
        onClick: () => selectedShortcut.select(id),
        onDoubleClick: edit,
        actionsComponent: (
            <>
                <IconAction icon="material:edit" iconSize={18} title="Edit shortcut" onClick={edit} />
                <IconAction icon="material:delete" iconSize={18} title="Delete shortcut" onClick={() => askToDelete(shortcut, shortcutsStore)} />
            </>
        )
    } as TableRow;
}

/**
 * Shortcuts whose extension is not found are skipped, and equal titles are listed once. Three
 * copies with the titles "A", none and "A" give just "A".
 */
const getExtensionTitles = (run: IShortcut[]): string[] => [
    ...new Set(run.flatMap(shortcut => findExtension(shortcut) ?? []).map(getExtensionTitle))
];

const Check = () => <Icon icon="material:check" size={18} title="Yes" />;

/**
 * Nothing is deleted unless the user confirms. The deletion runs inside tellFailure, so that a
 * failure can be told to the user.
 */
async function askToDelete(shortcut: IShortcut, store: IShortcutsStore): Promise<void> {
    if (await confirmPromise('Are you sure?')) await tellFailure(() => store.deleteShortcut?.(shortcut));
}

interface ToolbarProps extends ShortcutsProps {
    shortcutsOrGroups?: ShortcutsOrGroups | undefined;
}

/** The controls for the header of a list of shortcuts. */
export const ShortcutsToolbarButtons = observer(function ShortcutsToolbarButtons({ shortcutsStore, groupsStore, shortcutsOrGroups }: ToolbarProps) {
    // The new row can be selected only after the store has returned its id, hence the wait.
    // selectAdded also sets addedId, which the table gets as the row to show. The exclamation mark
    // relies on the button below, which is rendered only if addShortcut exists.
    const add = () =>
        showShortcutDialog(shortcutsStore, groupsStore, createNewShortcut(shortcutsStore), async shortcut =>
            selectedShortcut.selectAdded(await shortcutsStore.addShortcut!(shortcut))
        );
    return (
        <>
            {groupsStore && (
                <Checkbox checked={showExtensionShortcuts.value} onChange={isShown => (showExtensionShortcuts.value = isShown)}>
                    Show ZIDI shortcuts
                </Checkbox>
            )}
            {shortcutsStore.addShortcut && (
                <Button color="primary" title="Add shortcut" onClick={add}>
                    Add Shortcut
                </Button>
            )}
            {shortcutsOrGroups && (
                <Button title="Show groups" onClick={() => shortcutsOrGroups.set(false)}>
                    Show Groups
                </Button>
            )}
        </>
    );
});

/**
 * The empty id is a placeholder, as the real one comes from addShortcut. The action type is the
 * first that the dialog offers for the same isScpiInstrument. Name and code start empty and are
 * required, so OK does not accept the record as it is. The button is on from the start, with
 * position 1 and the default color.
 */
const createNewShortcut = ({ isScpiInstrument }: IShortcutsStore): IShortcut => ({
    id: '',
    name: '',
    action: { type: isScpiInstrument ? 'scpi-commands' : 'commands', data: '' },
    keybinding: '',
    groupName: '',
    showInToolbar: true,
    toolbarButtonPosition: 1,
    toolbarButtonColor: DEFAULT_TOOLBAR_BUTTON_COLOR,
    requiresConfirmation: false
});
