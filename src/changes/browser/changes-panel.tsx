/*
 * Lists the revisions of the project and steers which two the changes editor compares. The choices
 * live in the ChangesState that the editor reads as well: a click on a row stores the selected
 * hash and shows the editor without params, so it follows the list. The context menu stores the
 * other side of the comparison. Comparing with a file instead passes two fixed hashes as params
 * and leaves the selection alone.
 */
import { observer } from 'mobx-react-lite';
import { type MouseEvent, useEffect } from 'react';
import { formatCalendarDate } from '../../base/common/dates.ts';
import { useEditorSession } from '../../editor/browser/session/editor-session.ts';
import { PROJECT_FILE_FILTERS } from '../../project/common/project/settings/file-checks.ts';
import { IconAction } from '../../ui/browser/action/actions.tsx';
import { classNames } from '../../ui/browser/class-names.ts';
import { showOpenDialog } from '../../ui/browser/file-dialog/show-file-dialog.tsx';
import { List } from '../../ui/browser/list/list.tsx';
import { Loader } from '../../ui/browser/loader/loader.tsx';
import { isFromKeyboard, showContextMenu } from '../../ui/browser/menu/context-menu.tsx';
import type { Changes, ChangesState } from '../common/changes.ts';
import { getHashFromFilePath, getShortHash, isCommit, MEMORY_HASH, type Revision } from '../common/revisions.ts';
import type { ComparedHashes } from './changes-editor.tsx';
import { refreshRevisions } from './refresh-revisions.ts';
import './changes-panel.css';

/** What has happened to the project: the revisions, of which the user compares two. */
export const ChangesTab = observer(function ChangesTab() {
    const { changes } = useEditorSession().store.project!;
    // A project may have no changes object, and then the tab stays empty.
    return changes ? <Revisions changes={changes} /> : null;
});

const Revisions = observer(function Revisions({ changes }: { changes: Changes }) {
    const { store, navigationStore } = useEditorSession();
    const { _state: state } = changes;
    // The editor makes the same call when it mounts, so the list gets read whichever of the two
    // opens first. The Refresh button leaves out the second argument.
    useEffect(() => void refreshRevisions(changes, false), [changes]);
    const compareWithFile = async () => {
        const { filePaths } = await showOpenDialog({ defaultPath: store.getAbsoluteProjectFolderPath(), filters: PROJECT_FILE_FILTERS });
        const [filePath] = filePaths;
        // Without a chosen file the list is empty, and nothing has been changed up to here.
        if (filePath === undefined) return;
        // The file is the side before, so what only the other side contains counts as added.
        const hashes: ComparedHashes = { hashBefore: getHashFromFilePath(filePath), hashAfter: MEMORY_HASH };
        state.readAgain();
        // ChangesEditor reads these params as its fixed pair, which keeps it from following the
        // list.
        navigationStore.showObjects([changes], { params: { ...hashes } });
    };
    // The hash is stored before the editor is shown, so the editor finds the new pair from the
    // start.
    const select = ({ hash }: Revision) => {
        state.selectRevision(hash);
        navigationStore.showObjects([changes]);
    };
    // One context menu handler on the wrapper serves all rows, which it tells apart by their
    // data-revision attribute. Each node carries its revision, so the callbacks of the list get it
    // back without a search by hash.
    return (
        <div className="panel">
            <header className="panel-head">
                <IconAction icon="material:refresh" iconSize={18} title="Refresh" onClick={() => void refreshRevisions(changes)} />
                <IconAction icon="material:compare" iconSize={18} title="Compare with other project" onClick={() => void compareWithFile()} />
            </header>
            {state.revisionsRefreshing ? (
                <Loader centered />
            ) : (
                <div className="revisions" onContextMenu={event => showMenu(event, state)}>
                    <List
                        label="Revisions"
                        nodes={state.revisions.map(revision => ({ id: revision.hash, text: revision.message, selected: revision.hash === state.selectedRevisionHash, revision }))}
                        renderNode={({ revision }) => <RevisionRow revision={revision} state={state} />}
                        selectNode={({ revision }) => select(revision)}
                    />
                </div>
            )}
        </div>
    );
});

/** The row under the pointer stays unselected: it's to be the other side of the comparison. */
function showMenu(event: MouseEvent, state: ChangesState): void {
    // The target may be a span deep inside a row, so closest climbs to the element with the hash;
    // beside the rows it finds none.
    const row = (event.target as Element).closest<HTMLElement>('[data-revision]')?.dataset.revision;
    // A menu opened by keyboard has no row under a pointer, so it goes by the selected revision.
    const hash = isFromKeyboard(event) ? state.selectedRevisionHash : row;
    if (hash === undefined) return;
    // Makes the entry a switch: on the revision already chosen it clears the choice by passing
    // undefined.
    const isCompared = hash === state.revisionForCompareHash;
    showContextMenu(event, [{ text: isCompared ? 'Deselect' : 'Select for Compare', onClick: () => state.selectForCompare(isCompared ? undefined : hash) }]);
}

const RevisionRow = observer(function RevisionRow({ revision, state }: { revision: Revision; state: ChangesState }) {
    const { revisionBefore, revisionAfter } = state.comparePair;
    // Compares by identity, so the pair has to hold the same objects as the list. If both sides
    // are one revision, the row says "after".
    const side = revision === revisionAfter ? 'after' : revision === revisionBefore ? 'before' : undefined;
    // The highlight marks the revision chosen in the menu, while the word comes from the pair
    // being compared. Hash, author and date appear only for commits.
    return (
        <div className={classNames('revision', revision.hash === state.revisionForCompareHash && 'revision-compared')} data-revision={revision.hash}>
            <div className="revision-message">
                <span className="row-text" title={revision.message}>
                    {revision.message}
                </span>
                {side && <span className="revision-side">{side}</span>}
            </div>
            {isCommit(revision) && (
                <div className="revision-details row-text">{[getShortHash(revision.hash), revision.author_name, formatCalendarDate(new Date(revision.date))].join(' • ')}</div>
            )}
        </div>
    );
});
