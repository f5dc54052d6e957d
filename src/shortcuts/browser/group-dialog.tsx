import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { makeValidator } from '../../base/common/make-validator.ts';
import { validators } from '../../base/common/validators.ts';
import { Dialog } from '../../ui/browser/dialog/dialog.tsx';
import { TextInputProperty } from '../../ui/browser/property/input-property.tsx';
import { PropertyList } from '../../ui/browser/property/property-list.tsx';
import type { ShortcutGroup } from '../common/shortcut.ts';
import type { IGroupsStore } from './stores.ts';

interface GroupDialogProps {
    groupsStore: IGroupsStore;
    group: ShortcutGroup;
    /** Gets the edited record. If it fails, the dialog stays open and shows why. */
    callback: (group: ShortcutGroup) => unknown;
}

export const GroupDialog = observer(function GroupDialog({ groupsStore, group, callback }: GroupDialogProps) {
    const [name, setName] = useState(group.name);
    const [validation] = useState(() => {
        const others = () => [...groupsStore.groups.values()].filter(({ id }) => id !== group.id);
        return makeValidator({
            name: [validators.required, (values, field) => validators.unique({}, others(), 'Group with the same name already exists.')(values, field)]
        });
    });
    const ok = async () => {
        if (!(await validation.checkValidity({ name }))) return false;
        await callback({ ...group, name });
        return true;
    };
    return (
        <Dialog onOk={ok}>
            <PropertyList>
                <TextInputProperty name="Name" value={name} onChange={setName} errors={validation.errors.name} />
            </PropertyList>
        </Dialog>
    );
});
