/*
 * Offers a dialog field that holds the name of one of the project's actions. Loading the module
 * registers the field, and the dialog then passes it the current values and `onChange`. The button
 * runs `newAction`, which asks the class of the action list for a new item and puts it into the
 * store; the field then takes over its name.
 */
import { observer } from 'mobx-react-lite';
import { useContext } from 'react';
import { registerDialogField } from '../../../project/browser/connect-project-dialogs.tsx';
import { ProjectContext } from '../../../project/browser/project-context.ts';
import { getClassInfo } from '../../../project/common/model/object-tree.ts';
import type { ProjectStore } from '../../../project/common/store/project-store.ts';
import { IconAction } from '../../../ui/browser/action/actions.tsx';
import type { FieldComponentProps } from '../../../ui/browser/generic-dialog/field-component.tsx';
import { SelectField } from '../../../ui/browser/property/fields.tsx';
import type { Action } from '../../common/pages/action.ts';
import { USER_ACTION_FIELD } from '../../common/widgets/new-event-handler.ts';

/** Chooses a user action of the project, or makes a new one. */
const UserActionField = observer(({ fieldProperties: { name }, values, onChange }: FieldComponentProps) => {
    const store = useContext(ProjectContext);
    // A field without a value selects the empty option.
    const value = (values[name] as string | undefined) ?? '';
    const add = async () => {
        const action = await newAction(store);
        // The field keeps the name, not the `objID`, just as the options do. Without a new action
        // the earlier choice stays.
        if (action) onChange(action.name);
    };
    return (
        <div className="input-group">
            <SelectField value={value} onChange={onChange}>
                <option value="" />
                {store.project!.actions.map(action => (
                    <option key={action.objID} value={action.name}>
                        {action.name}
                    </option>
                ))}
            </SelectField>
            <IconAction icon="material:add" title="New Action" onClick={() => void add()} />
        </div>
    );
});

/** Nothing when the user has cancelled. */
async function newAction(store: ProjectStore): Promise<Action | undefined> {
    const { actions } = store.project!;
    try {
        // A class without `newItem` gives undefined here, and nothing is added to the store.
        const action = await getClassInfo(actions).newItem?.(actions);
        return action && store.addObject(actions, action as Action);
    } catch {
        // A rejected `newItem` ends here as undefined, so `add` needs no handling of its own.
        return undefined;
    }
}

registerDialogField(USER_ACTION_FIELD, UserActionField);
