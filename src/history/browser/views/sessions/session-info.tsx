/*
 * Shows the name of the active session, or no name in free mode, next to a button that navigates
 * to the sessions list.
 */
import { observer } from 'mobx-react-lite';
import { IconAction } from '../../../../ui/browser/action/actions.tsx';
import { SESSION_FREE_ID } from '../../../common/history-sessions-store.ts';
import type { HistoryNavigation } from '../../model/history-owner.ts';
import { historySessions } from '../../model/history-sessions.ts';
import './session-list.css';

/** Tells in which session the user works, and leads to all of them. */
export const SessionInfo = observer(function SessionInfo({ appStore }: { appStore: { readonly navigationStore: HistoryNavigation } }) {
    // Free mode is a session too, with a fixed id, so there is always an id to compare and just
    // the text is left out for it.
    const { id, name } = historySessions.activeSession;
    return (
        <div className="session-info">
            {id !== SESSION_FREE_ID && (
                <>
                    In session: <b title={name}>{name}</b>
                </>
            )}
            <IconAction icon="material:list" title="View sessions list" onClick={() => appStore.navigationStore.navigateToSessionsList()} />
        </div>
    );
});
