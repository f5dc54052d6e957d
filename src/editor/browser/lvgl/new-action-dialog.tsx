/*
 * Lets the user pick an LVGL action by search text, group and name, and gives it to whoever awaits
 * the promise. The state holds only what was typed and clicked; the groups, the list and the
 * chosen action are worked out from it at each render, so they can't contradict each other. The
 * group is also kept in the module, beyond the life of the dialog.
 */
import { useContext, useState } from 'react';
import { getActionDisplayName, getOfferedActions, type LVGLActionDefinition, provideLvglActionDialog } from '../../../lvgl-widgets/common/actions/lvgl-action-type.ts';
import type { Project } from '../../../project/common/project/project.ts';
import { Dialog, SubmitDialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { type Empty, nothingCalled } from '../../../ui/browser/empty-state/empty-state.tsx';
import { List } from '../../../ui/browser/list/list.tsx';
import { SearchInput } from '../../../ui/browser/property/search-input.tsx';
import './new-action-dialog.css';

/** Kept for the next time: one often adds several of a kind. */
let lastGroup: string | undefined;

provideLvglActionDialog(
    project =>
        new Promise(resolve => {
            // A failure of the dialog ends the promise as a cancel does, so the caller isn't left
            // waiting.
            showDialog(<NewAction project={project} onEnd={resolve} />, { onFailure: () => resolve(undefined) });
        })
);

interface Props {
    project: Project;
    /**
     * Gets undefined when the dialog is cancelled.
     */
    onEnd(action: LVGLActionDefinition | undefined): void;
}

function NewAction({ project, onEnd }: Props) {
    const [searchText, setSearchText] = useState('');
    const [group, setGroup] = useState(lastGroup);
    const [name, setName] = useState<string>();
    const words = searchText.trim().toLowerCase();
    const found = getOfferedActions(project).filter(action => getActionDisplayName(action).toLowerCase().includes(words));
    const groups = [...new Set(found.map(action => action.group))];
    // If the search leaves nothing in the wanted group, the first group with a hit is shown. The
    // wanted one stays in the state and comes back once the search allows it.
    const shownGroup = groups.find(each => each === group) ?? groups[0];
    const listed = found.filter(action => action.group === shownGroup);
    // Falls back to the first action listed, so OK works without a click. With no hits there is no
    // group, the list is empty and chosen is undefined, which disables OK.
    const chosen = listed.find(action => action.name === name) ?? listed[0];
    // A new search forgets the clicked action, and the first hit becomes the chosen one.
    const search = (text: string) => {
        setSearchText(text);
        setName(undefined);
    };
    const choose = () => {
        // Stores the group shown, which can be a fallback that nobody clicked.
        lastGroup = shownGroup;
        onEnd(chosen);
        return true;
    };
    return (
        <Dialog modal title="Add a New LVGL Action" size="medium" backdrop="static" onOk={choose} okEnabled={() => chosen !== undefined} onCancel={() => onEnd(undefined)}>
            <div className="new-lvgl-action">
                <SearchInput searchText={searchText} onChange={event => search(event.currentTarget.value)} onClear={() => search('')} />
                <div>
                    <List
                        label="Groups"
                        nodes={groups.map(id => ({ id, label: id, selected: id === shownGroup }))}
                        selectNode={({ id }) => setGroup((lastGroup = id))}
                    />
                    <Actions listed={listed} chosen={chosen} onChoose={setName} empty={nothingCalled(searchText, () => search(''))} />
                </div>
                <p>{chosen?.helpText}</p>
            </div>
        </Dialog>
    );
}

interface ActionsProps {
    listed: LVGLActionDefinition[];
    chosen: LVGLActionDefinition | undefined;
    onChoose(name: string): void;
    empty: Empty;
}

function Actions({ listed, chosen, onChoose, empty }: ActionsProps) {
    // A component of its own for this line: the context is read from above, and NewAction stands
    // above the Dialog that it renders, not inside it.
    const submit = useContext(SubmitDialog);
    return (
        <List
            label="Actions"
            nodes={listed.map(action => ({ id: action.name, label: getActionDisplayName(action), selected: action === chosen }))}
            selectNode={({ id }) => onChoose(id)}
            onDoubleClick={submit}
            empty={empty}
        />
    );
}
