/*
 * Draws the trash as a dialog with one row for each deleted instrument, where the user restores it
 * or deletes it for good. The rows come from the shared map `deletedInstruments`, and the dialog
 * stays open just as long as that map has entries. Both ways of deleting, one row or all, go
 * through `deletePermanently`, which asks first and looks at the map again afterwards. Restoring
 * also selects the instrument in the store that was handed in, so the page behind the dialog shows
 * it.
 */
import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { formatDateTimeLong } from '../../../base/common/dates.ts';
import { Button } from '../../../ui/browser/action/button.tsx';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { confirmForGood } from '../../../ui/browser/dialog/message-box.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { tellFailure } from '../../../ui/browser/toast/tell-failure.ts';
import type { InstrumentObject } from '../instrument-object.ts';
import { deletedInstruments, readCreationDate } from './deleted-instruments.ts';
import { InstrumentPicture } from './instrument-card.tsx';
import type { InstrumentsStore } from './instruments-store.ts';

async function deletePermanently(instruments: readonly InstrumentObject[]): Promise<void> {
    // For two instruments named Scope and Supply the question names `"Scope", "Supply"`.
    const names = instruments.map(({ name }) => `"${name}"`).join(', ');
    if (!(await confirmForGood(names, 'It will also delete all the history.'))) return;
    // Another window may have restored some meanwhile.
    const stillDeleted = instruments.filter(({ id }) => deletedInstruments.has(id));
    // The deletions start together, and the first that fails rejects the whole, while the others
    // still run on. With nothing left after the filter, `Promise.all` of an empty list does
    // nothing.
    await tellFailure(() => Promise.all(stillDeleted.map(instrument => instrument.deletePermanently())));
}

/** The trash. It closes when it is empty. */
const DeletedInstrumentsDialog = observer(function DeletedInstrumentsDialog({ store }: { store: InstrumentsStore }) {
    const instruments = [...deletedInstruments.values()];
    const deleteAll = {
        id: 'delete-all',
        type: 'danger' as const,
        text: 'Delete All Permanently',
        // Takes the list as it was last drawn; what has left the trash since is sorted out after
        // the question.
        onClick: () => void deletePermanently(instruments)
    };
    return (
        <Dialog open={instruments.length > 0} additionalButtons={[deleteAll]} className="deleted-instruments">
            <ul>
                {instruments.map(instrument => (
                    <DeletedInstrument key={instrument.id} instrument={instrument} store={store} />
                ))}
            </ul>
        </Dialog>
    );
});

const DeletedInstrument = observer(function DeletedInstrument({ instrument, store }: { instrument: InstrumentObject; store: InstrumentsStore }) {
    const [created, setCreated] = useState<string>('');
    useEffect(() => {
        // The `catch` stands before the `then`, so a failed read ends like an unknown date: the
        // row says "unknown" instead of staying blank. It is blank only until the answer comes.
        void readCreationDate(instrument.id)
            .catch(() => undefined)
            .then(date => setCreated(date ? formatDateTimeLong(date) : 'unknown'));
    }, [instrument]);
    const restore = () =>
        tellFailure(async () => {
            // Selecting waits for the restoring: if that fails, the selection on the page stays as
            // it was.
            await instrument.restore();
            store.select(instrument.id);
        });
    return (
        <li>
            <InstrumentPicture instrument={instrument} size={64} />
            <div>
                <strong>{instrument.name}</strong>
                <div>
                    Creation date: <bdi>{created}</bdi>
                </div>
                <div className="deleted-instrument-buttons">
                    <Button title="Restore" onClick={() => void restore()}>
                        Restore
                    </Button>
                    <Button
                        color="danger"
                        title="Delete instrument permanently including all the history"
                        onClick={() => void deletePermanently([instrument])}
                    >
                        Delete Permanently
                    </Button>
                </div>
            </div>
        </li>
    );
});

export const showDeletedInstrumentsDialog = (store: InstrumentsStore): void => void showDialog(<DeletedInstrumentsDialog store={store} />);
