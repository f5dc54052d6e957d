/*
 * Shows a dialog that starts to compact a database as soon as it appears, and compares the sizes
 * before and after. The run moves through two states: the result, which only a success sets, and
 * the end, which also comes after a failure and lets the dialog be closed.
 */
import { useEffect, useState } from 'react';
import { formatBytes } from '../../../base/common/sizes.ts';
import { instrumentDatabases } from '../../../platform/browser/database/instrument-databases.ts';
import type { CompactionResult, DatabaseInfo } from '../../../platform/common/database/databases.ts';
import { Dialog } from '../../../ui/browser/dialog/dialog.tsx';
import { showDialog } from '../../../ui/browser/dialog/show-dialog.tsx';
import { Loader } from '../../../ui/browser/loader/loader.tsx';
import { error as showError } from '../../../ui/browser/toast/toast.tsx';
import { describeReduction } from './describe-reduction.ts';

export function showCompactDatabaseDialog(database: DatabaseInfo): void {
    showDialog(<CompactDatabaseDialog database={database} />);
}

/** Compacts a database while it is open; it can be closed when that has ended. */
function CompactDatabaseDialog({ database }: { database: DatabaseInfo }) {
    // Keeps the size from the first drawing, whatever later ones pass in. Once there is a result,
    // its own `sizeBefore` is shown instead.
    const [sizeBefore] = useState(database.databaseSize);
    const [result, setResult] = useState<CompactionResult>();
    const [hasEnded, setEnded] = useState(false);
    // A failure becomes a toast and leaves the result unset: the loader goes, "Size after" stays
    // empty, and there is no row for the reduction. `finally` comes after both outcomes, or a
    // failed run would leave a dialog that can't be closed.
    useEffect(() => {
        instrumentDatabases
            .compactDatabase(database.filePath)
            .then(setResult, error => showError((error as Error).message))
            .finally(() => setEnded(true));
    }, [database.filePath]);

    return (
        <Dialog modal size="small" title="Compacting Database" cancelButtonText="Close" cancelDisabled={!hasEnded} backdrop="static">
            <table className="settings-compaction">
                <tbody>
                    <Row name="Size before">{formatBytes(result?.sizeBefore ?? sizeBefore)}</Row>
                    <Row name="Size after">{result ? formatBytes(result.sizeAfter) : !hasEnded && <Loader size={20} />}</Row>
                    {result && <Row name="Size reduced by">{describeReduction(result)}</Row>}
                </tbody>
            </table>
        </Dialog>
    );
}

const Row = ({ name, children }: { name: string; children: React.ReactNode }) => (
    <tr>
        <th scope="row">{name}</th>
        <td>{children}</td>
    </tr>
);
