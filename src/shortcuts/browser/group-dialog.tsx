/*
 * Lets the user enter the name of a new or existing group and hands the edited record to the
 * callback. The typed text lives in the dialog's state and is trimmed and checked only on OK, so
 * the given group is never changed itself.
 */
import { observer } from 'mobx-react-lite';
import { useState } from 'react';
import { makeValidator } from '../../base/common/make-validator.ts';
import { validators } from '../../base/common/validators.ts';
import { Dialog } from '../../ui/browser/dialog/dialog.tsx';
import { TextInputProperty } from '../../ui/browser/property/input-property.tsx';
import { PropertyList } from '../../ui/browser/property/property-list.tsx';
import {
    SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX,
    SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX,
    type ShortcutGroup
} from '../common/shortcut.ts';
import type { IGroupsStore } from './stores.ts';

interface GroupDialogProps {
    groupsStore: IGroupsStore;
    group: ShortcutGroup;
    /** Gets the edited record. If it fails, the dialog stays open and shows why. */
    callback: (group: ShortcutGroup) => unknown;
}

/** Shortcuts of extensions and of single instruments are told by these. */
function refusePrefix(name: string): string | null {
    // The name arrives trimmed from ok, so a leading space can't hide a prefix.
    const prefix = [SHORTCUTS_GROUP_NAME_FOR_EXTENSION_PREFIX, SHORTCUTS_GROUP_NAME_FOR_INSTRUMENT_PREFIX].find(prefix => name.startsWith(prefix));
    return prefix ? `The name can't begin with "${prefix}".` : null;
}

export const GroupDialog = observer(function GroupDialog({ groupsStore, group, callback }: GroupDialogProps) {
    const [name, setName] = useState(group.name);
    // Made once per dialog, since the validator keeps the errors that are shown between renders.
    const [validation] = useState(() => {
        // Read anew at each check, so groups added meanwhile count. The group itself is left out
        // by its id, or saving it under its old name would fail. Both sides are trimmed: " Scope "
        // collides with a stored "Scope ".
        const others = () => [...groupsStore.groups.values()].filter(({ id }) => id !== group.id).map(other => ({ name: other.name.trim() }));
        return makeValidator({
            name: [
                validators.required,
                ({ name }) => refusePrefix(name),
                (values, field) => validators.unique({}, others(), 'Group with the same name already exists.')(values, field)
            ]
        });
    });
    const ok = async () => {
        const trimmed = name.trim();
        // An invalid name never reaches the callback.
        if (!(await validation.checkValidity({ name: trimmed }))) return false;
        // The id and all other fields are passed on unchanged. Awaiting lets a failure reach the
        // dialog.
        await callback({ ...group, name: trimmed });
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
