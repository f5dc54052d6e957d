/*
 * Opens a dialog with one required, unique name field and hands the entered name to the callback,
 * whose failure goes to `tellFailure`.
 */
import { validators } from '../../../../base/common/validators.ts';
import { showGenericDialog } from '../../../../ui/browser/generic-dialog/show-generic-dialog.tsx';
import { tellFailure } from '../../../../ui/browser/toast/tell-failure.ts';
import type { HistorySession } from '../../../common/history-sessions-store.ts';
import { historySessions } from '../../model/history-sessions.ts';

/** Asks for the name of a session or, without one, of a new session. */
export async function showEditSessionNameDialog(session: HistorySession | undefined, callback: (name: string) => unknown): Promise<void> {
    // The session itself is left out, so keeping its own name isn't a duplicate. For a new session
    // the id is undefined and the others all stay.
    const others = historySessions.sessions.filter(({ id }) => id !== session?.id);
    const name = {
        name: 'name',
        type: 'string' as const,
        validators: [validators.required, validators.unique({}, others, 'A session with this name already exists.')]
    };
    // A rejected dialog counts as no result, so the callback doesn't run then.
    const result = await showGenericDialog({
        dialogDefinition: { title: session ? 'Edit Session Name' : 'New Session', fields: [name] },
        values: { name: session?.name ?? '' }
    }).catch(() => undefined);
    if (result) await tellFailure(() => callback(result.values.name));
}
