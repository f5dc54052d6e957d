/*
 * Offers the actions above the sessions list, in one set for present sessions and another for
 * deleted ones, switched by the model's `showDeleted`. Both sets act on the session selected in
 * the shared model, which the list changes, so no session is passed in. Creating and renaming go
 * through the name dialog, and both kinds of deletion ask first.
 */
import { observer } from 'mobx-react-lite';
import { IconAction, TextAction } from '../../../../ui/browser/action/actions.tsx';
import { confirmForGood, confirmPromise } from '../../../../ui/browser/dialog/message-box.tsx';
import { Toolbar } from '../../../../ui/browser/header/header.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import { SESSION_FREE_ID } from '../../../common/history-sessions-store.ts';
import { historySessions } from '../../model/history-sessions.ts';
import { showEditSessionNameDialog } from './edit-session-name.ts';

export const SessionTools = observer(function SessionTools() {
    return <Toolbar className="session-tools">{historySessions.showDeleted ? <DeletedSessionTools /> : <PresentSessionTools />}</Toolbar>;
});

const PresentSessionTools = observer(function PresentSessionTools() {
    const { selectedSession: session, deletedSessions } = historySessions;
    // Free mode can't be renamed or deleted, so both buttons are disabled while it is selected.
    const isNamed = session.id !== SESSION_FREE_ID;
    // The dialog calls back only with a name that was entered, and tells a failure of the callback
    // itself, so neither this nor `rename` wraps it in `tellFailure`.
    const create = () => void showEditSessionNameDialog(undefined, name => historySessions.createNewSession(name));
    const rename = () => void showEditSessionNameDialog(session, name => historySessions.updateSessionName(session, name));
    // Declining leaves the session as it is. The button wraps the whole function in `tellFailure`,
    // so a failed deletion is told.
    const remove = async () => {
        if (await confirmPromise('Are you sure?')) await historySessions.deleteSession(session);
    };
    return (
        <>
            <IconAction icon="material:add" title="Create a new session" onClick={create} />
            <IconAction icon="material:edit" title="Edit session name" enabled={isNamed} onClick={rename} />
            <IconAction icon="material:delete" title="Delete session" enabled={isNamed} onClick={() => void tellFailure(remove)} />
            {deletedSessions.length > 0 && (
                <TextAction
                    icon="material:delete"
                    text={`Deleted Sessions (${deletedSessions.length})`}
                    title="Show deleted sessions"
                    onClick={() => historySessions.setShowDeleted(true)}
                />
            )}
        </>
    );
});

const DeletedSessionTools = observer(function DeletedSessionTools() {
    // Looked up among the deleted sessions because the selected one may not be deleted. It is
    // undefined then and both buttons are disabled, which is what the `session!` in their handlers
    // relies on.
    const session = historySessions.deletedSessions.find(({ id }) => id === historySessions.selectedSession.id);
    const restore = () => void tellFailure(() => historySessions.restoreSession(session!));
    const remove = async () => {
        const detail = 'This will irrevocably delete the selected session and all history items belonging to the session.';
        if (await confirmForGood(`"${session!.name}"`, detail)) await historySessions.deleteForeverSession(session!);
    };
    return (
        <>
            <IconAction icon="material:restore" title="Restore selected session" enabled={session !== undefined} onClick={restore} />
            <IconAction icon="material:delete_forever" title="Delete forever session" enabled={session !== undefined} onClick={() => void remove()} />
            <TextAction icon="material:arrow_back" text="Back" title="Go back to the sessions list" onClick={() => historySessions.setShowDeleted(false)} />
        </>
    );
});
