/*
 * Lets the user pick a database file, shows the description stored in it, and imports it on OK. A
 * caller that already knows the path can open the dialog directly, without the file picker.
 */
import { useEffect, useState } from 'react';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { showOpenDialog } from '../../../ui/browser/file-dialog/show-file-dialog.tsx';
import { readViewText } from '../../../ui/browser/view-state.ts';
import { describeFile } from '../../common/database-transfer.ts';
import { DATABASE_FILTERS } from '../settings/database-settings.ts';
import { importDatabase } from './run-transfer.ts';
import './transfer.css';

/** Asks for a file, and takes it in when the user has seen what it says of itself. */
export async function chooseImport(): Promise<void> {
    // The picker starts at the last opened database path. Without a chosen file no dialog follows,
    // and of several paths the first is used.
    const { filePaths } = await showOpenDialog({ filters: DATABASE_FILTERS, defaultPath: readViewText('lastDatabaseOpenPath') });
    if (filePaths[0] !== undefined) showImportDialog(filePaths[0]);
}

export const showImportDialog = (filePath: string): void => void showDialog(<ImportDialog filePath={filePath} />);

function ImportDialog({ filePath }: { filePath: string }) {
    /** Null: it can't be read. */
    const [description, setDescription] = useState<string | null>();
    // Read again when the path changes. Until the answer comes the description is undefined and
    // its paragraph empty; a rejection sets null, which shows the error instead.
    useEffect(() => {
        describeFile(filePath).then(setDescription, () => setDescription(null));
    }, [filePath]);
    return (
        <Dialog modal title="Import" className="transfer-dialog" onOk={() => void importDatabase(filePath)}>
            <span className="transfer-name">From file:</span>
            <p className="transfer-text">{filePath}</p>
            <span className="transfer-name">Description:</span>
            {description === null ? <p className="transfer-error">Failed to read description</p> : <p className="transfer-text">{description}</p>}
        </Dialog>
    );
}
